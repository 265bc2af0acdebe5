lit
over
grain 0.14 26
tint _Color #3a7391C8
