#include "client/battle/select/TapTaker.h"

#include <utility>

std::weak_ptr<const TapTaker::Terms> TapTaker::current;

TapTaker::TapTaker(Terms given) : _terms(std::make_shared<const Terms>(std::move(given)))
{
    const auto last = Current();
    current = _terms;
    if (last && last->replaced) last->replaced();
}
