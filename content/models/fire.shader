add
soft
tint _Color #FFFFFF
