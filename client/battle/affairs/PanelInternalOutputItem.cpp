/*
 * Shows a building with its output and a button that leads to it, or an empty place in a grid. The
 * callback doubles as the mark of a filled place, so SetData needs a real one. The text helpers
 * are static, so that other panels can write rates and positions in the same way.
 */
#include "client/battle/affairs/PanelInternalOutputItem.h"

#include "client/core/texts/Localization.h"
#include "client/ui/panels/UIManager.h"
#include "toolkit/design/Format.h"

#include <fmt/format.h>

PANEL(PanelInternalOutputItem, nodes(GNameText, GValueText, GJumpBtn), clicks(OnJumpClick), controllers(IsShow));

void PanelInternalOutputItem::SetData(const std::string& name, int32_t rate, const Vector2D& pos,
                                      std::function<void()> jumpCallback)
{
    _name = name;
    _rate = rate;
    _pos = pos;
    _jumpCallback = std::move(jumpCallback);
    SkeinPanel::SetData();
}

void PanelInternalOutputItem::SetEmpty()
{
    // The old name, rate and position stay behind, but UpdateView returns before reading them.
    _jumpCallback = nullptr;
    SkeinPanel::SetData();
}

std::string PanelInternalOutputItem::PositionText(const Vector2D& pos)
{
    const auto [x, y] = UIManager::LogicPosToUIPos(pos);
    return fmt::format("({},{})", x, y);
}

std::string PanelInternalOutputItem::RateText(int32_t rate)
{
    return ui::Format(Localization::Get("UNITINFO_RATE"), {rate});
}

void PanelInternalOutputItem::UpdateView()
{
    // The page is reversed: 0 for a filled place, 1 for an empty one.
    SetPage("IsShow", !_jumpCallback);
    if (!_jumpCallback) return;
    GNameText->SetText(_name);
    GValueText->SetText(RateText(_rate));
    GJumpBtn->SetText(PositionText(_pos));
}
