lit
order 1990
tint _Color #FFFFFF
