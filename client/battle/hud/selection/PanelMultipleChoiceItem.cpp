#include "client/battle/hud/selection/PanelMultipleChoiceItem.h"

#include "client/battle/objects/ActorManager.h"
#include "client/battle/select/Selector.h"
#include "client/core/ResourceLoader.h"
#include "client/ui/SkeinManager.h"
#include "config/tables/weapon.h"

#include <algorithm>
#include <cmath>

PANEL(PanelMultipleChoiceItem, nodes(IconLoader, NumberText, GHPBar), controllers(Is_SingleUnit, Contro_DiplomacyType));

static constexpr float MinSwipeDistance = 25;

void PanelMultipleChoiceItem::Start()
{
    Panel->onClick.Add(this, &PanelMultipleChoiceItem::OnMultiItemClick);
    Panel->onSwipe.Add(this, &PanelMultipleChoiceItem::OnSwipe);
    SetStart();
}

void PanelMultipleChoiceItem::SetData(const PickInfoGroup& group)
{
    _pickInfoGroup = group;
    SkeinPanel::SetData();
}

void PanelMultipleChoiceItem::UpdateView()
{
    const auto& [relation, weaponType, picks] = _pickInfoGroup;
    if (const auto* weapon = ResourceLoader::GetConfig<TCombatWeaponInfo>().Get(weaponType))
        IconLoader->SetUrl(SkeinManager::GetLocalUrl(SkeinManager::Icons, weapon->artPrefix()));
    Panel->GetController("Contro_DiplomacyType")->SetSelectedIndex(static_cast<int>(relation));
    Panel->GetController("Is_SingleUnit")->SetSelectedIndex(picks.size() == 1);
    NumberText->SetText(std::to_string(picks.size()));

    int64_t points = 0, most = 0;
    for (const PickInfo& pick : picks)
        if (const Ref<Actor> actor = ActorManager::Instance()->TryGetActor(pick._id)) {
            points += actor->Attr().objAttr.curHp;
            most += actor->Attr().objAttr.maxHp;
        }
    GHPBar->SetMax(static_cast<double>(most));
    GHPBar->SetValue(static_cast<double>(points));
}

void PanelMultipleChoiceItem::OnMultiItemClick(ui::Event&)
{
    Selector::Instance()->SetMultiSelections(_pickInfoGroup.pis);
}

void PanelMultipleChoiceItem::OnSwipe(ui::Event& event)
{
    if (event.phase == ui::Event::Phase::Begin) swiped = 0;
    swiped += event.moved.x;
    if (event.phase != ui::Event::Phase::End || std::abs(swiped) <= MinSwipeDistance) return;
    std::vector<PickInfo> rest = Selector::Instance()->Selections();
    std::erase_if(rest, [this](const PickInfo& pick) {
        return std::ranges::find(_pickInfoGroup.pis, pick._id, &PickInfo::_id) != _pickInfoGroup.pis.end();
    });
    if (!rest.empty()) Selector::Instance()->SetMultiSelections(rest);
}
