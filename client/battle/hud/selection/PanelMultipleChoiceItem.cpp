/*
 * Shows a group of picks as one card and lets the player narrow the selection with it. SetData
 * copies the group, UpdateView draws what is fixed for it, and FollowActors redraws level and
 * strength every 5 frames. Taps and swipes change the selection in Selector, not the group of this
 * card.
 */
#include "client/battle/hud/selection/PanelMultipleChoiceItem.h"

#include "client/battle/detail/ObjectLook.h"
#include "client/battle/hud/selection/Strength.h"
#include "client/battle/select/Selector.h"
#include "client/core/ConfigSets.h"
#include "config/tables/weapon.h"

#include <algorithm>
#include <cmath>

PANEL(PanelMultipleChoiceItem, nodes(IconLoader, GBossIconLoader, NumberText, GLevelText, GHPBar),
      controllers(Is_SingleUnit, Contro_DiplomacyType, SkinMirage_Show, Slidding, troopsFrame));

// In the units of event.place; exactly 25 is still too short.
static constexpr float MinSwipeDistance = 25;

void PanelMultipleChoiceItem::Start()
{
    Panel->onClick.Add(this, &PanelMultipleChoiceItem::OnMultiItemClick);
    Panel->onTouchBegin.Add(this, [this](ui::Event& event) { _touched = event.place; });
    Panel->onSwipe.Add(this, &PanelMultipleChoiceItem::OnSwipe);
    SetStart();
}

void PanelMultipleChoiceItem::OnEnable()
{
    SkeinPanel::OnEnable();
    StartRoutine(FollowActors());
}

void PanelMultipleChoiceItem::SetData(const PickInfoGroup& group)
{
    _pickInfoGroup = group;
    SkeinPanel::SetData();
}

void PanelMultipleChoiceItem::UpdateView()
{
    const auto& [relation, weaponType, picks, isGroup] = _pickInfoGroup;
    const auto set = [this](const char* controller, int page) { SetPage(controller, page); };
    const auto* weapon = Config<TCombatWeaponInfo>().Get(weaponType);
    const std::string frame = weapon ? weapon->imageframe() : "";
    // The first pick stands for the whole group, which therefore must not be empty.
    if (weapon) IconLoader->SetUrl(ObjectLook::IconUrl(picks.front(), *weapon));
    if (!frame.empty()) GBossIconLoader->SetUrl(ObjectLook::IconUrl(frame));
    set("troopsFrame", !frame.empty());
    set("SkinMirage_Show", ObjectLook::IsSkinBorrowed(picks.front()._id));
    set("Contro_DiplomacyType", static_cast<int>(relation));
    set("Is_SingleUnit", !isGroup);
    set("Slidding", 0);
    NumberText->SetText(std::to_string(picks.size()));
    DrawState();
}

// As often as the card of a single unit.
Routine PanelMultipleChoiceItem::FollowActors()
{
    for (;;) {
        co_await Frames(5);
        DrawState();
    }
}

void PanelMultipleChoiceItem::DrawState()
{
    Strength all;
    for (const PickInfo& pick : _pickInfoGroup.pis) {
        // The level is the highest one, the points are summed: level 3 with 40 of 100 and level 5
        // with 50 of 60 give level 5 and 90 of 160.
        const auto each = Strength::Of(pick._id).value_or(Strength());
        all = {std::max(all.level, each.level), all.points + each.points, all.most + each.most};
    }
    GHPBar->SetVisible(all.most > 0);
    GLevelText->SetText(all.most > 0 ? std::to_string(all.level) : "--");
    GHPBar->SetMax(static_cast<double>(all.most));
    GHPBar->SetValue(static_cast<double>(all.points));
}

void PanelMultipleChoiceItem::OnMultiItemClick(ui::Event&)
{
    Selector::Instance()->SetMultiSelections(_pickInfoGroup.pis);
}

void PanelMultipleChoiceItem::OnSwipe(ui::Event& event)
{
    const bool isOver = event.phase == ui::Event::Phase::End;
    SetPage("Slidding", !isOver);
    // Only the horizontal way counts, in either direction: from x = 100 a swipe must end beyond
    // 125 or before 75.
    if (!isOver || std::abs(event.place.x - _touched.x) <= MinSwipeDistance) return;
    // This is a copy, so the selection stays as it is until the rest is handed back below.
    std::vector<PickInfo> rest = Selector::Instance()->Selections();
    std::erase_if(rest, [this](const PickInfo& pick) {
        return std::ranges::find(_pickInfoGroup.pis, pick._id, &PickInfo::_id) != _pickInfoGroup.pis.end();
    });
    // When the swiped group is all that is selected, it stays selected: a swipe can't empty the
    // selection.
    if (!rest.empty()) Selector::Instance()->SetMultiSelections(rest);
}
