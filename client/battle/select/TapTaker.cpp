#include "client/battle/select/TapTaker.h"

#include <utility>

std::weak_ptr<const TapTaker::Terms> TapTaker::current;

TapTaker::TapTaker(Terms given) : terms(std::make_shared<const Terms>(std::move(given)))
{
    const auto last = Current();
    current = terms;
    if (last && last->replaced) last->replaced();
}
