/*
 * Draws the page of a selected troop from the short answer and the weapon table. DrawTroop is
 * called by UpdateSingleUI, which has already tested that the answer is there; the helpers here
 * rely on that too. DrawSupply also serves DrawDetails, which later writes more exact times into
 * the same labels.
 */
#include "client/battle/detail/ObjectLook.h"
#include "client/battle/hud/selection/PanelSelectInfoMain.h"
#include "client/battle/objects/DiplomacyManager.h"
#include "client/battle/select/PickInfo.h"
#include "client/core/time/TimeText.h"
#include "config/tables/weapon.h"
#include "toolkit/design/Format.h"

#include <fmt/format.h>

#include <cmath>
#include <optional>

// The page of a troop.

// "<2.5H", "<15M", "0M"
static std::string SupplyText(double hours)
{
    // Above one hour there is one decimal: 2.5 gives "<2.5" and the hour sign. From one hour down
    // it counts minutes, rounded up: 0.24 hours are 14.4 minutes and give "<15". At 0 the "<" is
    // left out.
    if (hours > 1) return ui::Format("<{0:F1}", {hours}) + TimeUnit('H');
    return fmt::format("{}{}{}", hours > 0 ? "<" : "", std::ceil(hours * 60), TimeUnit('M'));
}

void PanelSelectInfoMain::DrawTroop(const PickInfo& troop, const CombatWeaponInfo& weapon)
{
    ToogleTheSingleRoot(Troop);
    const DiplomacyType relation = troop.GetDiplomacy();
    // The relation's value is the page number here, so the controller's pages follow the order of
    // DiplomacyType.
    SetPage("Contro_TroopOwner", static_cast<int>(relation));
    TroopIconLoader->SetUrl(ObjectLook::IconUrl(troop, weapon));
    SetPage("SkinMirage_Show", ObjectLook::IsSkinBorrowed(troop._id));
    TroopNameText->SetText(_shortCutInfoData->name());
    TroopOwner->SetText(OwnerText(relation, "Surrender"));
    const bool isForeign = relation != DiplomacyType::Owner;
    // The frame is for the troops of others; for the player's own the empty text switches it off.
    const std::string frame = isForeign ? weapon.imageframe() : "";
    SetPage("troopsFrame", !frame.empty());
    if (!frame.empty()) GBossIconLoader->SetUrl(ObjectLook::IconUrl(frame));
    DrawDrop(isForeign);

    // The answer may lack some attributes, and without this reset the values of the troop shown
    // before would remain.
    for (const auto& label : {TroopMorale, TroopSkill})
        label->SetText(Unknown);
    DrawSupply(TroopSupply, "foodState", {});
    DrawSupply(TroopOil, "oilState", {});
    DrawSupply(TroopBullet, "bulletState", {});
    // The lasting time comes in value3. An empty text or a factor of 0 gives no time, which shows
    // as "--" rather than as run out.
    const auto hours = [](const PostBoy& supply, float use) {
        const std::string lasts = supply.value3();
        return use != 0 && !lasts.empty() ? std::optional(ObjectLook::NumberOf(lasts)) : std::nullopt;
    };
    for (const auto& each : _shortCutInfoData->attrs) {
        if (each->key == ShortcutInfoRes::Moral) DrawMorale(*each);
        if (each->key == ShortcutInfoRes::killNum) TroopSkill->SetText(ObjectLook::TextOf(*each));
        if (each->key == ShortcutInfoRes::Food) DrawSupply(TroopSupply, "foodState", hours(*each, weapon.foodFactor));
        if (each->key == ShortcutInfoRes::Fuel) DrawSupply(TroopOil, "oilState", hours(*each, weapon.fuelFactor));
        if (each->key == ShortcutInfoRes::Bullet)
            DrawSupply(TroopBullet, "bulletState", hours(*each, weapon.bulletFactor));
    }
}

void PanelSelectInfoMain::DrawDrop(bool isForeign)
{
    const int32_t goods = _shortCutInfoData->specialDropGoodsId, number = _shortCutInfoData->specialDropGoodsNum;
    // The same labels serve all troops, so the page is switched off again when the goods or their
    // number are missing.
    const bool isShown = isForeign && goods > 0 && number > 0;
    SetPage("troopsProduceItem_show", isShown);
    if (!isShown) return;
    ShowGoods(GDropGoodsLoader, goods);
    GDropNumText->SetText(std::to_string(number));
}

void PanelSelectInfoMain::DrawMorale(const PostBoy& morale)
{
    TroopMorale->SetText(ObjectLook::ShareOf(morale));
    // At 100 or more the morale is Full with Up, at 40 it is Part with Level, and at 0 it is None
    // with Down.
    const double now = ObjectLook::NumberOf(morale.value1());
    enum { Full, Part, None };
    SetPage("Contro_morale", now <= 0 ? None : now >= 100 ? Full : Part);
    enum { Level, Up, Down };
    SetPage("Morale_UpDown", now <= 0 ? Down : now >= 100 ? Up : Level);
}

void PanelSelectInfoMain::DrawSupply(const Ref<ui::Label>& label, const char* state, std::optional<double> hours)
{
    label->SetText(hours ? SupplyText(*hours) : Unknown);
    // Page 1 marks a supply that has run out. An unknown time gives page 0, as does a supply that
    // still lasts.
    SetPage(state, hours && *hours <= 0);
}
