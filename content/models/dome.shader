lit
over
order 3010
tint _Color #8CC8FF50
