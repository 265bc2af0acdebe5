#pragma once

#include <cstdint>
#include <string>

// What the makers hear of failures. The kinds: 1 a gateway, 2 loading, 3 the login, 4 a connection, 5 a battle.
void SendErrorReport(int32_t type, const std::string& errMsg);
