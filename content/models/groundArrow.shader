over
sides
front
order 2015
tint _Color #FFFFFF
picture _MainTex
