/*
 * Registers who gets the next tap through a weak pointer, so that the registration ends with its
 * owner, and tells the signs over the map at each change.
 */
#include "client/battle/select/TapTaker.h"

#include <utility>

std::weak_ptr<const TapTaker::Terms> TapTaker::current;

TapTaker::TapTaker(Terms given)
    : _terms(new Terms(std::move(given)), [](const Terms* ended) {
          delete ended;
          changed.Raise();
      })
{
    Replace(_terms);
}

void TapTaker::EndCurrent()
{
    Replace({});
}

void TapTaker::LetThrough(const Ref<ui::Node>& sign)
{
    const auto update = [node = sign.Get()] { node->SetTouchable(!Current()); };
    changed.Add(sign.Get(), update);
    update();
}

void TapTaker::Replace(const std::shared_ptr<const Terms>& next)
{
    // Held until the end, so the terms outlive their own callback.
    const auto last = Current();
    current = next;
    changed.Raise();
    if (last && last->replaced) last->replaced();
}
