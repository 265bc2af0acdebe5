#pragma once

#include <cstdint>

namespace standin {

class Role;

// Battle techs that the role knows.
int32_t CountResearched(Role& role);

}
