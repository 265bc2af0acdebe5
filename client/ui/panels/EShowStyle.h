#pragma once

#include <cstdint>

// The buttons of a confirmation.
enum class EShowStyle : int32_t { e_buy, e_pay, e_confirm, e_confirmAndCancel };
