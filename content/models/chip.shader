lit
order 2020
tint _Color #FFFFFF
