over
order 2004
tint _Color #FFFFFF
picture _MainTex
