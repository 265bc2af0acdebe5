#include "client/alliance/battle/PanelGangApprovalItem.h"

#include "client/chat/friends/RoleMenu.h"
#include "client/session/player/PlayerManager.h"
#include "client/ui/panels/SkeinTools.h"

#include <cmath>

PANEL(PanelGangApprovalItem, nodes(Name, BattleLevel, Rank, Distance, Head), clicks(OnItemBtYesClick, OnItemBtNoClick));

void PanelGangApprovalItem::Start()
{
    Panel->onClick.Add(this, &PanelGangApprovalItem::OnClickItem);
    SetStart();
}

void PanelGangApprovalItem::SetData(const Shared<MemberApply>& data, Decided callback)
{
    apply = data;
    decided = std::move(callback);
    SkeinPanel::SetData();
}

// From the player's capital, in the units that players read. Empty when one of the two places isn't known.
static std::string DistanceTo(const Vector2D& place)
{
    constexpr float Unit = 100;
    const auto capital = PlayerManager::Instance()->GetCapitalCityAttr();
    if (!capital || (place.x <= 0 && place.y <= 0)) return "";
    return std::to_string(
        std::lrint(std::hypot(place.x / Unit - capital->pos.x / Unit, place.y / Unit - capital->pos.y / Unit)));
}

void PanelGangApprovalItem::UpdateView()
{
    Name->SetText(apply->name());
    SkeinTools::LoadCharacterIcon(Head, apply->roleIcon(), apply->headFrame);
    BattleLevel->SetText(std::to_string(apply->roleLevel));
    Rank->SetText(apply->battleLevel < 1 ? "--" : std::to_string(apply->battleLevel));
    Distance->SetText(DistanceTo(apply->pos));
}

void PanelGangApprovalItem::OnClickItem(ui::Event&)
{
    RoleMenu::Choose(RoleMenu::Details, {.id = apply->id});
}

void PanelGangApprovalItem::Answer(ui::Event& event, bool isAgree)
{
    event.Stop();
    decided(apply->id, isAgree);
}
