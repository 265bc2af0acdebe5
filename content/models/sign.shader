front
tint _Color #FFFFFF
