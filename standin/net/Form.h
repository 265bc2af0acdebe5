#pragma once

#include <map>
#include <string>

namespace standin {

// Without escapes: "%E8%A1%A5".
std::string Unescape(const std::string& text);
// The fields of a body that is a form.
std::map<std::string, std::string> ReadForm(const std::string& body);

}
