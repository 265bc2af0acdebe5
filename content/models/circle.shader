over
nearer 3
order 2010
tint _Color #FFFFFF
picture _MainTex
