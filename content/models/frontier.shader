over
order 2003
tint _Color #FFFFFF
picture _MainTex
