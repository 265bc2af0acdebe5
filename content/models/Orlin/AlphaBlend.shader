over
team _TintColor #FFFFFF
tint _Color #FFFFFF
tint _Cover #FFFFFF90
picture _MainTex
