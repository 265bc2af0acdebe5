/*
 * Lists what the player received, one entry after the other or all at once, and calls back when
 * the window is confirmed. A reply is first turned into ShowInfo entries; both ways then lead into
 * the same SetData, which starts the list afresh. _shown is the next entry to appear, shared by
 * the routine and ShowRest, so a click can take over midway without showing anything twice.
 */
#include "client/ui/goods/PanelGoodsResultShowDialog.h"

#include "client/core/GameSwitches.h"
#include "client/ui/PlayerState.h"
#include "client/ui/goods/PanelGoodsResultShowItem.h"
#include "client/ui/panels/SkeinManager.h"
#include "client/ui/panels/UIManager.h"
#include "config/GoodType.h"
#include "protocol/messages/ls/policy.h"

PANEL(PanelGoodsResultShowDialog, nodes(RewardList), clicks(OnRewardClick, OnShowAll));

// The reply marks medals among its goods.
static ShowInfo GoodsOrMedal(int32_t key, int32_t count)
{
    using enum ShowInfo::InfoType;
    constexpr int32_t MedalMark = 1 << 24;
    // Bit 24 marks a medal and the bits below hold its id: 16777221 is 16777216 + 5, so medal 5.
    if (key & MedalMark) return {key & (MedalMark - 1), count, Medal};
    return {key, count, Goods};
}

void PanelGoodsResultShowDialog::SetData(const LobbyExchangeGoodsRep::Data& reply, std::function<void()> confirm)
{
    using enum ShowInfo::InfoType;
    std::vector<ShowInfo> received;
    const std::pair<int32_t, int32_t> currencies[] = {
        {GT_GOLD, reply.money}, {GT_DIAMOND, reply.diamond}, {GT_EXP, reply.exp}, {GT_CRYSTAL, reply.crystal}};
    for (const auto& [id, count] : currencies)
        if (count > 0) received.push_back({id, count, Goods});
    for (const auto& [key, count] : reply.goods)
        received.push_back(GoodsOrMedal(key, count));
    for (const auto& [id, count] : reply.policy)
        received.push_back({id, count, Policy});
    for (const auto& [id, count] : reply.officers)
        received.push_back({id, count, Officer});
    // New policies change what a running battle works with, so their map is asked for again.
    if (!reply.policy.empty() && GameUtils::IsInBattle())
        SocketWorker::Instance()->SendProtocol<UpdatePolicyMapReq>({});
    SetData(std::move(received), std::move(confirm));
}

void PanelGoodsResultShowDialog::SetData(std::vector<ShowInfo> showInfoList, std::function<void()> confirm)
{
    _showInfoList = std::move(showInfoList);
    _ConfirmCallback = std::move(confirm);
    _shown = 0;
    RewardList->ReturnItems();
    // The old routine must stop before a new one starts, or both would advance _shown.
    _showAnimationRewardCoroutine.Stop();
    if (_showInfoList.empty())
        Finish();
    else if (GameUtils::Switch("GoodsResultShowEffect", true))
        _showAnimationRewardCoroutine = StartRoutine(ShowOneByOne());
    else
        ShowRest();
}

Routine PanelGoodsResultShowDialog::ShowOneByOne()
{
    while (_shown < _showInfoList.size()) {
        ShowNext();
        // The wait follows the last entry too. Three entries appear at about 0, 0.3 and 0.6
        // seconds, and until 0.9 a click on the button still counts as a click during the show.
        co_await Seconds(0.3);
    }
}

void PanelGoodsResultShowDialog::ShowNext()
{
    // Needs an entry left, which both callers check. The count goes up before the test, so an
    // entry without an amount is passed over and not met again.
    const ShowInfo& next = _showInfoList[_shown++];
    if (next.num <= 0) return;
    if (const auto item = SkeinManager::GListAddItemFromPool<PanelGoodsResultShowItem>(RewardList)) item->SetData(next);
    RewardList->ScrollTo(RewardList->CountChildren() - 1, true);
}

void PanelGoodsResultShowDialog::ShowRest()
{
    _showAnimationRewardCoroutine.Stop();
    while (_shown < _showInfoList.size())
        ShowNext();
}

void PanelGoodsResultShowDialog::OnShowAll(ui::Event&)
{
    ShowRest();
}

void PanelGoodsResultShowDialog::OnRewardClick(ui::Event&)
{
    // The first click during the show completes the list and stops the routine, so the next one
    // closes the window.
    if (_showAnimationRewardCoroutine.IsRunning())
        ShowRest();
    else
        Finish();
}

void PanelGoodsResultShowDialog::Finish()
{
    // The callback is moved out first. It then runs at most once, and it outlives whatever Close
    // does to the window.
    const auto confirm = std::exchange(_ConfirmCallback, nullptr);
    Close();
    if (confirm) confirm();
}

void PanelGoodsResultShowDialog::OnDestroy()
{
    // Tied to the end of the window and not to Finish, so it doesn't depend on a confirmation.
    GameUtils::SynPlayerGem();
}

void UIManager::ShowGoodsResultShowDialog(std::vector<ShowInfo> received, std::function<void()> confirm)
{
    if (const auto dialog = AddPopupPanel<PanelGoodsResultShowDialog>())
        dialog->SetData(std::move(received), std::move(confirm));
}
