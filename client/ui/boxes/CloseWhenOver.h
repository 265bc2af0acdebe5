#pragma once

#include <functional>

// Does nothing any more, and goes: a question stays until it is answered.
inline void CloseWhenOver(const std::function<bool()>&) {}
