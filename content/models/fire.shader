add
soft
order 3005
tint _Color #FFFFFF
