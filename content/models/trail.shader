over
sides
tint _Color #FFFFFF
