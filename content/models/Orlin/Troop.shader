lit
grain 0.12 1.5
team _TintColor #FFFFFF
glow _Highlight #000000
