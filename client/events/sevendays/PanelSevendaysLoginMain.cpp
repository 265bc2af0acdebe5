/*
 * Shows the login days, the last one in a component of its own and the others in two rows, and
 * handles their claims. AutoShowPanel opens the panel unasked when a role reaches a certain level
 * and marks that in the preferences. A claim goes from the item's callback to Claim and the lobby,
 * and on success to OnClaimed, which stores the new state, redraws and shows what was gained.
 */
#include "client/events/sevendays/PanelSevendaysLoginMain.h"

#include "client/core/ConfigSets.h"
#include "client/core/Session.h"
#include "client/core/texts/Localization.h"
#include "client/events/entries/ActiviteButtonManager.h"
#include "client/events/sevendays/PanelSevendaysLoginItem.h"
#include "client/session/player/RoleProgress.h"
#include "client/session/reports/Monitor.h"
#include "client/shop/pay/Offers.h"
#include "client/ui/PlayerState.h"
#include "client/ui/goods/GoodsManager.h"
#include "client/ui/goods/ShowInfo.h"
#include "client/ui/panels/PopGuidePanelManager.h"
#include "client/ui/panels/SkeinTools.h"
#include "client/ui/people/PanelAcquireOfficerDialog.h"
#include "client/ui/waiting/Ask.h"
#include "config/GoodType.h"
#include "config/tables/goods.h"
#include "config/tables/officer.h"
#include "engine/device/Preferences.h"

#include <fmt/format.h>

#include <algorithm>

PANEL(PanelSevendaysLoginMain, nodes(GItemRow1List, GItemRow2List, GSevendayCom), clicks(OnCloseClick));

void PanelSevendaysLoginMain::AutoShowPanel(const PlayerManager::LevelUp& change)
{
    constexpr int32_t Level = 3;
    // The role id is part of the key, so each role on the device has its own mark.
    const std::string shown = fmt::format("p_showSevendaysLogin_{}", Session::RoleId());
    // Only a change that lands on level 3 counts; a jump from 2 to 4 doesn't open the panel.
    if (change.level != Level || Preferences::GetInt(shown) == 1) return;
    if (!GameUtils::IsShowSevendaysEntry() || !GameUtils::IsHaveCanGetSevendays()) return;
    UIManager::Instance()->WhenFree("seven days", [shown] {
        // WhenFree may run this later, when the battle is over. Leaving here also leaves the mark
        // unset, as it is written only once the panel has been added.
        if (!Session::Battle) return;
        const auto panel = UIManager::Instance()->AddPopupPanel<PanelSevendaysLoginMain>();
        Preferences::SetInt(shown, 1);
        PopGuidePanelManager::Instance()->AddBattlePopPanel(BattlePopPanelOrder::PanelSevendaysLoginMain,
                                                            &panel->Owner());
    });
}

void PanelSevendaysLoginMain::Start()
{
    SetData();
    SetStart();
}

void PanelSevendaysLoginMain::UpdateView()
{
    std::vector<const ActivitySevendaysLogin*> days;
    for (const auto& day : Config<TActivitySevendaysLogin>()._data)
        days.push_back(&day);
    // Has to come before back() and pop_back() below, which need at least one day.
    if (days.empty()) return Close();
    // Sorted by id so that back() is the last day, whatever the order of the table.
    std::ranges::sort(days, {}, &ActivitySevendaysLogin::id);

    const auto show = [this](const Ref<PanelSevendaysLoginItem>& item, const ActivitySevendaysLogin* day) {
        item->SetData(*day, [this, day] { Claim(*day); });
    };
    show(SkeinManager::AddComponentScript<PanelSevendaysLoginItem>(GSevendayCom), days.back());
    // The last day already has its own component and would otherwise appear a second time in the
    // rows.
    days.pop_back();
    GItemRow1List->ReturnItems();
    GItemRow2List->ReturnItems();
    for (const auto* day : days) {
        // The count grows with each card added, so both lists must be emptied first. With 3
        // columns, days 1 to 3 fill the first row and 4 to 6 go to the second, which takes all
        // that is left.
        const bool isRowFull = GItemRow1List->CountChildren() == GItemRow1List->GetFlow().columns;
        const Ref<ui::List> row = isRowFull ? GItemRow2List : GItemRow1List;
        show(SkeinManager::GListAddItemFromPool<PanelSevendaysLoginItem>(row), day);
    }
}

void PanelSevendaysLoginMain::Claim(const ActivitySevendaysLogin& day)
{
    Ask<LobbySevenLoginGetRewardReq, LobbySevenLoginGetRewarRes>(
        this, {.day = day.id}, EvenRefused([this, &day](const auto& reply) {
            // EvenRefused brings refused replies here too, so the code has to be tested: 0 goes on
            // to OnClaimed, and another is shown as an error without changing the day's state.
            reply.code == 0 ? OnClaimed(day) : UIManager::Instance()->ShowErrorMessage(std::to_string(reply.code));
        }));
}

void PanelSevendaysLoginMain::OnClaimed(const ActivitySevendaysLogin& day)
{
    // Must come before UpdateView, since the items read their state from RoleProgress and would
    // still offer the day.
    RoleProgress::RefreshSevendaysLogionState(day.id, PanelSevendaysLoginItem::Taken);
    UpdateView();
    GameUtils::SynPlayerGem();
    Monitor::GetRewardSevenDaysLogin(day.id);
    ActiviteButtonManager::Instance()->RefreshView();

    const Goods* goods = GoodsManager::GetGoods(day.rewardsId);
    // Everything that records the claim is done by now, so unknown goods only go without a dialog.
    if (!goods) return;
    const OfficerInfoNew* officer =
        goods->goodsType == GT_OFFICER ? Config<TOfficerInfoNew>().Get(static_cast<int32_t>(goods->vVal)) : nullptr;
    // vVal is read as an officer's id only for goods of type GT_OFFICER. An officer who is missing
    // from the table falls through to the usual goods dialog.
    if (officer) return UIManager::Instance()->AddPopupPanel<PanelAcquireOfficerDialog>()->SetData(*officer);
    UIManager::Instance()->ShowGoodsResultShowDialog({{.id = day.rewardsId, .num = day.rewardsNum}});
}
