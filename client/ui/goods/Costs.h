#pragma once

#include "client/names.h"
#include "client/ui/boxes/ConsumeData.h"
#include "toolkit/widgets/List.h"

#include <vector>

// There is as much as it takes, of everything.
bool IsEnough(const std::vector<ConsumeData>& costs);

// As the entries of a list. What is lacking is red.
void ShowCosts(const Ref<ui::List>& list, const std::vector<ConsumeData>& costs);
