lit
over
grain 0.16 90
order 2001
tint _Color #3a7391C8
