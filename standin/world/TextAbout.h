#pragma once

#include <string>

namespace standin {

// A text by its key, "##KEY", with a name in it, and perhaps a second one. Each client says it in its player's
// language.
std::string TextAbout(const std::string& name, const char* key, const std::string& second = "");

}
