/*
 * Plays a text, or a list of goods one by one, over a place in the world. Open hangs the panel
 * under an object made just for it, the callers then fill in the text or the goods, and Start
 * chooses which to play. Each transition ends in ShowNext, which goes on to the next item or
 * destroys that object.
 */
#include "client/battle/view/PanelHudText.h"

#include "client/battle/view/SceneUIScaleAndRotation.h"
#include "client/ui/goods/GoodsManager.h"
#include "client/ui/panels/SkeinManager.h"
#include "client/ui/panels/UIManager.h"
#include "config/tables/goods.h"

PANEL(PanelHudText, nodes(Icon, RewardText), transitions(t0));

// Each text has a place of its own, which goes with it.
Ref<PanelHudText> PanelHudText::Open(Ref<Object> place)
{
    const auto panel = UIManager::Instance()->AddSceneUI<PanelHudText>(place, ui::Host::Space::World);
    if (!panel) {
        place->Destroy();
        return {};
    }
    panel->Owner().Add<SceneUIScaleAndRotation>()->SetData(2, {{0, 10, -10}, {0, 20, -10}}, 1);
    return panel;
}

void PanelHudText::ShowGoods(Vector3 place, const Map<int32_t, int32_t>& goods)
{
    const Ref<Object> anchor = Object::Make("PanelHudText");
    anchor->SetPosition(place);
    const auto panel = Open(anchor);
    // The goods are filled in after Open has returned, and Start reads them, so Start must not run
    // before that.
    if (!panel) return;
    for (const auto& [id, number] : goods)
        panel->_goods.emplace_back(id, number);
}

void PanelHudText::ShowText(Ref<Object> over, const std::string& text)
{
    if (const auto panel = Open(Object::Make("PanelHudText", over))) panel->_text = text;
}

void PanelHudText::Start()
{
    Icon->SetVisible(_text.empty());
    RewardText->SetText(_text);
    _text.empty() ? ShowNext() : Play();
}

void PanelHudText::Play()
{
    Panel->GetTransition("t0")->Play([this] { ShowNext(); });
}

void PanelHudText::ShowNext()
{
    // A text has no goods, so it ends here after its first transition, with 0 of 0 shown. The
    // parent is the object made for this panel.
    if (_next == _goods.size()) return Owner().Parent()->Destroy();
    const auto [id, number] = _goods[_next++];
    const Goods* goods = GoodsManager::GetGoods(id);
    // Passes over unknown goods without a transition; _next has moved on already.
    if (!goods) return ShowNext();
    Icon->SetUrl(SkeinManager::GetLocalUrl(SkeinManager::Icons, goods->icon()));
    RewardText->SetText("+" + std::to_string(number));
    Play();
}
