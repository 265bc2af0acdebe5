add
soft
order 2020
tint _Color #FFB060
