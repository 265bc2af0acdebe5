over
front
tint _Color #00000000
picture _MainTex
