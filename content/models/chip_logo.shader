over
order 2021
tint _Color #FFFFFF
picture _MainTex
