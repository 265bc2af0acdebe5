lit
over
tint _TintColor #FFFFFF80
light _Light 0
