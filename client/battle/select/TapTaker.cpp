#include "client/battle/select/TapTaker.h"

#include "client/ui/panels/PopGuidePanelManager.h"

#include <utility>

std::weak_ptr<const TapTaker::Terms> TapTaker::current;

TapTaker::TapTaker(Terms given) : _terms(std::make_shared<const Terms>(std::move(given)))
{
    Replace(_terms);
}

void TapTaker::EndCurrent()
{
    Replace({});
}

void TapTaker::Replace(const std::shared_ptr<const Terms>& next)
{
    const auto last = Current();
    current = next;
    PopGuidePanelManager::Instance()->WaitForTap(next);
    if (last && last->replaced) last->replaced();
}
