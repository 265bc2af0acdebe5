#include "client/battle/hud/selection/PanelSelectInfoMain.h"
#include "client/battle/objects/ActorManager.h"
#include "client/battle/select/DiplomacyManager.h"
#include "client/battle/select/PickInfo.h"
#include "client/core/ResourceLoader.h"
#include "client/ui/PanelPartGoods.h"
#include "client/ui/SkeinManager.h"
#include "config/tables/skin.h"
#include "config/tables/weapon.h"

#include <fmt/format.h>

#include <charconv>
#include <cmath>

// The page of a troop.

static constexpr const char* Unknown = "--";

// What is no number counts as 0.
static double NumberOf(const std::string& text)
{
    double number = 0;
    std::from_chars(text.data(), text.data() + text.size(), number);
    return number;
}

static std::string TextOf(const PostBoy& attribute)
{
    switch (attribute.type) {
    case PostBoy::Noraml:
        return attribute.value1();
    case PostBoy::CurWithTopLimit:
        return fmt::format("{}/{}", attribute.value1(), attribute.value2());
    default:
        return attribute.value3();
    }
}

// "<2.5H", "<15M", "0M"
static std::string SupplyText(double hours)
{
    if (hours > 1) return fmt::format("<{:.1f}H", hours);
    return fmt::format("{}{}M", hours > 0 ? "<" : "", std::ceil(hours * 60));
}

// As it looks on the map: players can give their troops another skin.
static std::string IconOf(const PickInfo& troop, const CombatWeaponInfo& weapon)
{
    const Ref<Actor> actor = ActorManager::Instance()->TryGetActor(troop._id);
    const TechSkinInfo* skin =
        actor && actor->SkinID() > 0
            ? ResourceLoader::GetConfig<TTechSkinInfo>().Get({.techId = weapon.id, .techSkinId = actor->SkinID()})
            : nullptr;
    return skin ? skin->icon() : weapon.artPrefix();
}

void PanelSelectInfoMain::DrawTroop(const PickInfo& troop, const CombatWeaponInfo& weapon)
{
    ToogleTheSingleRoot(Troop);
    const DiplomacyType relation = troop.GetDiplomacy();
    Panel->GetController("Contro_TroopOwner")->SetSelectedIndex(static_cast<int>(relation));
    ShowIcon(TroopIconLoader, IconOf(troop, weapon));
    TroopNameText->SetText(_shortCutInfoData->name());
    TroopOwner->SetText(OwnerText(relation));
    const bool isForeign = relation != DiplomacyType::Owner;
    const std::string frame = isForeign ? weapon.imageframe() : "";
    Panel->GetController("troopsFrame")->SetSelectedIndex(!frame.empty());
    if (!frame.empty()) ShowIcon(GBossIconLoader, frame);
    DrawDrop(isForeign);

    for (const auto& label : {TroopMorale, TroopSkill, TroopSupply, TroopBullet, TroopOil})
        label->SetText(Unknown);
    for (const auto& each : _shortCutInfoData->attrs) {
        if (each->key == ShortcutInfoRes::Moral) DrawMorale(*each);
        if (each->key == ShortcutInfoRes::killNum) TroopSkill->SetText(TextOf(*each));
        if (each->key == ShortcutInfoRes::Food) DrawSupply(*each, TroopSupply, "foodState", weapon.foodFactor);
        if (each->key == ShortcutInfoRes::Fuel) DrawSupply(*each, TroopOil, "oilState", weapon.fuelFactor);
        if (each->key == ShortcutInfoRes::Bullet) DrawSupply(*each, TroopBullet, "bulletState", weapon.bulletFactor);
    }
}

void PanelSelectInfoMain::DrawDrop(bool isForeign)
{
    const int32_t goods = _shortCutInfoData->specialDropGoodsId, number = _shortCutInfoData->specialDropGoodsNum;
    const bool isShown = isForeign && goods > 0 && number > 0;
    Panel->GetController("troopsProduceItem_show")->SetSelectedIndex(isShown);
    if (!isShown) return;
    SkeinManager::CreateGLoaderObject<PanelPartGoods>(GDropGoodsLoader)->SetData(goods, 0, true, 0, false);
    GDropNumText->SetText(std::to_string(number));
}

void PanelSelectInfoMain::DrawMorale(const PostBoy& morale)
{
    enum { Full, Part, None };
    const double now = NumberOf(morale.value1()), most = NumberOf(morale.value2());
    TroopMorale->SetText(most > 0 ? fmt::format("{}%", std::round(now / most * 100)) : Unknown);
    Panel->GetController("Contro_morale")->SetSelectedIndex(now <= 0 ? None : now >= 100 ? Full : Part);
}

void PanelSelectInfoMain::DrawSupply(const PostBoy& supply, const Ref<ui::Label>& label, const char* state, float use)
{
    const std::string hours = supply.value3();
    const bool isKnown = use != 0 && !hours.empty();
    label->SetText(isKnown ? SupplyText(NumberOf(hours)) : Unknown);
    Panel->GetController(state)->SetSelectedIndex(isKnown && NumberOf(hours) <= 0);
}
