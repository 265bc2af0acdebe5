#include "client/battle/objects/behaviours/BhSymbol.h"

void BhSymbol::HandleOnChanged()
{
    if (_actor.GangId() != _oldGangId) UpdateTintColor();
}

void BhSymbol::UpdateTintColor()
{
    _oldGangId = _actor.GangId();
    if (const auto presenter = _actor.CurrentPresenter()) presenter->SetTintColor(_actor.GetDiplomacy());
}

void BhSymbol::HandleOnSelect(bool selected)
{
    const auto presenter = _actor.CurrentPresenter();
    if (!presenter) return;
    presenter->CheckInvisable(_actor);
    presenter->DrawSelected(selected);
}

void BhSymbol::OnModelChanged()
{
    UpdateTintColor();
    HandleOnSelect(_actor.IsSelected());
}
