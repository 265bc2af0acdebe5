#pragma once

#include "standin/world/Role.h"

#include <string>

namespace standin {

// A letter with a gift, as players read it: texts can be keys.
void WriteFromHeadquarters(Role& to, const std::string& title, const std::string& content, const Purse::Goods& goods);

}
