lit
over
tint _TintColor #FFFFFF
tint _Cover #FFFFFF90
