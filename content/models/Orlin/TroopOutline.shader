lit
grain 0.12 1.5
outline 2.5 #FFFFFF
team _TintColor #FFFFFF
colour _Outline #FFFFFF
