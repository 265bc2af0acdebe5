lit
grain 0.15 3
outline 2.5 #FFFFFF
team _TintColor #FFFFFF
glow _Highlight #000000
