#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <string_view>

namespace standin {

// Reckons "now-5d", "100+$n*10", "1.5h": sums of products, whose numbers may have a unit of time (d h m s). Throws
// std::invalid_argument when the text is no sum.
class Sum {
public:
    using Named = std::function<std::string(std::string_view name)>;

    // `named` gives what stands for now and behind a $.
    Sum(std::string_view text, const Named& named) : rest(text), named(named) {}

    template <class Number>
    Number Reckon();

private:
    template <class Number>
    Number Product();
    template <class Number>
    Number Factor();
    bool Take(char sign);

    std::string_view rest;
    const Named& named;
};

}
