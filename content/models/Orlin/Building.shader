lit
grain 0.15 3
team _TintColor #FFFFFF
