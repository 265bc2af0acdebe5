lit
over
grain 0.2 31
order 2002
tint _Color #FFFFFF
picture _MainTex
