lit
grain 0.22 57
