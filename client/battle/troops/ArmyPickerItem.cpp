/*
 * Draws one row of the army choice and hands a tap on it to the callback from SetData, which also
 * supplies the army and target that UpdateView reads.
 */
#include "client/battle/troops/ArmyPickerItem.h"

#include "client/battle/troops/TroopIcon.h"
#include "client/technology/TroopSkinManager.h"
#include "client/ui/panels/ShowIcon.h"
#include "client/ui/panels/UIManager.h"

#include <cmath>
#include <numbers>

void ArmyPickerItem::Start()
{
    Panel->onClick.Add(this, [this](ui::Event&) { _choose(); });
    SetStart();
}

void ArmyPickerItem::SetData(const Shared<GroupArmy>& army, const Vector2D& target, std::function<void()> choose)
{
    _army = army;
    _targetPos = target;
    _choose = std::move(choose);
    SkeinPanel::SetData();
}

void ArmyPickerItem::UpdateView()
{
    GNameText->SetText(_army->name());
    GLevelText->SetText(std::to_string(_army->level));
    ShowIcon(GIconLoader, TroopIcon(_army->weapType));
    SetPage("SkinMirage_Show", TroopSkinManager::Instance()->IsDiffEffectAndShow(_army->weapType));
    // Runs from the target to the army, so the arrow shows where the army stands: straight along y
    // gives 90 - 90 = 0, straight along x gives 90 - 0 = 90.
    const float x = _army->pos.x - _targetPos.x, y = _army->pos.y - _targetPos.y;
    GDistanceText->SetText(std::to_string(UIManager::LogicPosToUIPos(std::hypot(x, y))));
    // It points up by itself.
    GArrLoader->SetRotation(90 - std::atan2(y, x) * 180 / std::numbers::pi_v<float>);
}
