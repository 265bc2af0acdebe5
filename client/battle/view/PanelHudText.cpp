#include "client/battle/view/PanelHudText.h"

#include "client/battle/view/SceneUIScaleAndRotation.h"
#include "client/ui/GoodsManager.h"
#include "client/ui/SkeinManager.h"
#include "client/ui/UIManager.h"
#include "config/tables/goods.h"
#include "toolkit/Host.h"

PANEL(PanelHudText, nodes(Icon, RewardText), transitions(t0));

void PanelHudText::ShowGoods(Vector3 place, const Map<int32_t, int32_t>& goods)
{
    const Ref<Object> anchor = Object::Make("PanelHudText");
    anchor->SetPosition(place);
    const auto panel = UIManager::Instance()->AddSceneUI<PanelHudText>(anchor, ui::Host::Space::World);
    if (!panel) return anchor->Destroy();
    for (const auto& [id, number] : goods)
        panel->_goods.emplace_back(id, number);
    panel->Owner().Add<SceneUIScaleAndRotation>()->SetData(2, {{0, 10, -10}, {0, 20, -10}}, 1);
}

void PanelHudText::ShowNext()
{
    if (_next == _goods.size()) return Owner().Parent()->Destroy();
    const auto [id, number] = _goods[_next++];
    const Goods* goods = GoodsManager::GetGoods(id);
    if (!goods) return ShowNext();
    Icon->SetUrl(SkeinManager::GetLocalUrl(SkeinManager::Icons, goods->icon()));
    RewardText->SetText("+" + std::to_string(number));
    Panel->GetTransition("t0")->Play([this] { ShowNext(); });
}
