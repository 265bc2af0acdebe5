lit
grain 0.22 7
