over
order 2012
tint _Color #FFFFFF80
