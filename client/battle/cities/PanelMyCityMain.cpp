/*
 * Fills the detail window of a city or harbour from the data that DetailPanelBase holds.
 * Durability, level and times come from the common building record, production, stock and shield
 * from the centre record, and each part is drawn only if its record is there. The shield button
 * opens another window, whose closing action makes this one call SetProtocol again.
 */
#include "client/battle/cities/PanelMyCityMain.h"

#include "client/battle/cities/PanelCityProtectMain.h"
#include "client/battle/cities/PanelHarborProtectMain.h"
#include "client/battle/detail/ObjectLook.h"
#include "client/battle/detail/StockRows.h"
#include "client/core/texts/Localization.h"
#include "client/session/battlefield/Centres.h"
#include "client/session/player/PlayerManager.h"
#include "client/ui/Utility.h"
#include "client/ui/panels/UIManager.h"
#include "config/tables/territory.h"

#include <fmt/format.h>

PANEL(PanelMyCityMain,
      nodes(NameText, LevelText, IconLoader, BuffList, GDescBtn, OwnerText, ProtectText, BaseInfoList, FunctionList,
            AtkAndDefList, ResAndSupplyList, ArmamentsList, SpecialInfoList),
      clicks(OnCloseClick, OnBuyProtectClick),
      controllers(Contro_tab, Contro_IsBuff, Contro_SpecialInfo, Contro_IsArmaments, IsCapital, Protect_Show));

void PanelMyCityMain::UpdateView()
{
    DetailPanelBase::UpdateView();
    SetPage("IsCapital", PlayerManager::Instance()->IsCapital(_object._id));
    // Objects without special rules get no new tooltip here.
    if (const SpecialCityRules* rules = ObjectLook::RulesOf(_object)) GDescBtn->SetTooltip(rules->information());
    // The records come as lists, of which only the first entry is used. With an empty list, the
    // parts it would fill are left untouched.
    if (!_data->commonBuildingInfo.empty()) DrawBuilding(*_data->commonBuildingInfo.front());
    if (!_data->centerBuildingInfo.empty()) DrawCity(*_data->centerBuildingInfo.front());
    CreateRowInfo(AtkAndDefList, DefenceRows());
    CreateRowInfo(SpecialInfoList, SpecialRows());
    SetPage("Contro_SpecialInfo", !_data->attackMap.empty());
}

void PanelMyCityMain::DrawBuilding(const PCommonBuildingInfo& info)
{
    OwnerText->SetText(info.attributionName());
    // OfMost takes the present value, the maximum and an extra amount. The level has no extra,
    // hence the 0.
    CreateRowInfo(BaseInfoList, {RowInfo::OfMost("ACTOR_DETAIL_DURABILITY", info.curDurability, info.maxDurability,
                                                 info.extDurability),
                                 RowInfo::OfMost("ACTOR_DETAIL_LEVEL", _data->level, _data->maxLevel, 0),
                                 RowInfo::Of("ACTOR_DETAIL_VIEW", info.viewRadius, info.viewRadiusExt),
                                 RowInfo::Seconds("ACTOR_DETAIL_BUILD_TIME", info.buildTime, info.buildTimeExt),
                                 RowInfo::Seconds("ACTOR_DETAIL_UPGRADE_TIME", info.upgradeTime, info.upgradeTimeExt)});
}

void PanelMyCityMain::DrawCity(const PCenterBuildingInfo& info)
{
    DrawProtection(info.remainProtectTime);
    CreateRowInfo(
        FunctionList,
        {RowInfo::PerHour("ACTOR_DETAIL_PRODUCT_POPULATION", info.populationProduct, info.populationProductExt),
         RowInfo::PerHour("ACTOR_DETAIL_PRODUCT_MONEY", info.moneyProduct, info.moneyProductExt),
         RowInfo::Of("ACTOR_DETAIL_TOTAL_POPULATION", info.curTotalPopulation, 0),
         RowInfo::Of("ACTOR_DETAIL_TOTAL_MONEY", info.curTotalMoney, 0)});

    std::vector<std::pair<int32_t, std::string>> stock;
    // The limit is shown only for goods that have one and are no armament: 40 of at most 100 gives
    // "40/100", while a maximum of 0 gives "40".
    for (const auto& item : info.storage)
        stock.emplace_back(item->goodsId, item->maxNum < 1 || StockRows::IsArmament(item->goodsId)
                                              ? std::to_string(item->curNum)
                                              : fmt::format("{}/{}", item->curNum, item->maxNum));
    // Splits the finished stock into goods and arms, so it has to be built after the loop.
    const StockRows rows(stock);
    CreateRowInfo(ResAndSupplyList, rows.Goods());
    CreateRowInfo(ArmamentsList, rows.Arms());
    // Turns on the armaments page only if at least one row is an armament.
    SetPage("Contro_IsArmaments", !rows.Arms().empty());
}

void PanelMyCityMain::DrawProtection(int64_t secondsLeft)
{
    // These two kinds must match those in OnBuyProtectClick, which opens no window for another
    // kind.
    SetPage("Protect_Show", _data->weaponId == Centre::City || _data->weaponId == Centre::Port);
    // Less than one second left counts as unprotected.
    ProtectText->SetText(secondsLeft < 1 ? Localization::Get("CityProtect_UnProtect")
                                         : Utility::SecondsToTimeLeftString(static_cast<double>(secondsLeft)));
}

void PanelMyCityMain::OnBuyProtectClick(ui::Event&)
{
    // Runs after the shield window has closed, when this window may be closed as well. So it holds
    // a Ref and tests it instead of using this.
    const auto refresh = [window = Ref<PanelMyCityMain>(this)] {
        if (window) window->SetProtocol();
    };
    if (_data->weaponId == Centre::City)
        UIManager::Instance()->AddPopupPanel<PanelCityProtectMain>()->SetData(_object._id, refresh);
    else if (_data->weaponId == Centre::Port)
        UIManager::Instance()->AddPopupPanel<PanelHarborProtectMain>()->SetData(_object._id, _object._name, refresh);
}
