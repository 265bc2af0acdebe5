/*
 * Decodes percent escapes and splits form bodies into fields, unescaping names and values only
 * after the split, so that an escaped "&" or "=" stays part of its text.
 */
#include "standin/net/Form.h"

#include <algorithm>
#include <sstream>

namespace standin {

std::string Unescape(const std::string& text)
{
    std::string plain;
    for (size_t i = 0; i < text.size(); ++i) {
        // A "%" with fewer than two characters after it stays as it is.
        const bool escaped = text[i] == '%' && i + 2 < text.size();
        plain += escaped ? static_cast<char>(std::strtol(text.substr(i + 1, 2).c_str(), nullptr, 16)) : text[i];
        if (escaped) i += 2;
    }
    return plain;
}

std::map<std::string, std::string> ReadForm(const std::string& body)
{
    std::map<std::string, std::string> fields;
    std::istringstream pairs(body);
    for (std::string pair; std::getline(pairs, pair, '&');) {
        const size_t equals = std::min(pair.find('='), pair.size());
        fields[Unescape(pair.substr(0, equals))] = Unescape(pair.substr(std::min(equals + 1, pair.size())));
    }
    return fields;
}

}
