over
order 2005
tint _TintColor #FFFFFF80
picture _MainTex
