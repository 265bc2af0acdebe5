/*
 * Lets the player pick an emote and send it for one map object. SetData keeps the object, the
 * first query brings the wait, the count and the goods needed, and only its reply makes a second
 * query, for the bag, possible. The view is drawn after the first reply, and its text once more
 * when the bag is known. Sending needs both a chosen emote and that first reply.
 */
#include "client/battle/emotes/PanelExpressionMain.h"

#include "client/battle/emotes/PanelExpressionDialogItem.h"
#include "client/core/ConfigSets.h"
#include "client/core/texts/Localization.h"
#include "client/core/time/ServerClock.h"
#include "client/core/time/TimeText.h"
#include "client/core/time/UtilityTools.h"
#include "client/ui/Countdown.h"
#include "client/ui/goods/PanelPartGoods.h"
#include "client/ui/panels/SkeinManager.h"
#include "client/ui/waiting/Ask.h"
#include "config/tables/Lists.h"
#include "config/tables/army.h"
#include "config/tables/settings.h"
#include "protocol/messages/lobby/officer_bag.h"
#include "toolkit/design/Format.h"

#include <fmt/format.h>

#include <algorithm>

PANEL(PanelExpressionMain, nodes(GExpressionList, GItemLoader, GTimeText, GPromptText),
      clicks(OnUseClick, OnCloseClick), controllers(UseBtn_Disabled));

// The level and weapon type are part of the signature shared through OpensWith and are not used
// here.
void PanelExpressionMain::SetData(MapObjId object, int32_t, int32_t)
{
    _actorId = object;
    SkeinPanel::SetData();
}

void PanelExpressionMain::Start()
{
    SetProtocol();
    SetStart();
}

void PanelExpressionMain::SendProtocol()
{
    AskToShow<QueryExpressionReq, QueryExpressionRep>(this, {.id = _actorId},
                                                      &PanelExpressionMain::OnQueryExpressionRep);
}

void PanelExpressionMain::OnQueryExpressionRep(const Shared<QueryExpressionRep::Data>& reply)
{
    // The reply has to be stored first: UpdateView reads it, and the bag request looks for its
    // itemId.
    _data = reply;
    UpdateAfterProtocol();
    RequestItemInBag();
}

void PanelExpressionMain::RequestItemInBag()
{
    AskToShow<LobbyBagListReq, LobbyBagListRep>(this, {}, [this](const auto& reply) {
        const auto item =
            std::ranges::find(reply.itemList, _data->itemId, [](const auto& each) { return each->itemId; });
        // Goods that are not in the bag leave the number as it was, which is 0 at first.
        if (item != reply.itemList.end()) _itemOwnNum = (*item)->itemNum;
        RefreshText();
    });
}

void PanelExpressionMain::UpdateView()
{
    ShowEmotes();
    RefreshText();
    // Whatever is left of the wait is told; else how long the next one will be.
    const auto ready = [this] {
        SetPage("UseBtn_Disabled", 0);
        const int32_t minutes = Config<TClientConfig>().Int("addTime", 0);
        GTimeText->SetText(TimeText({{minutes * 60, 'S'}}));
    };
    SetPage("UseBtn_Disabled", _data->time > 0);
    if (_data->time <= 0) return ready();
    // The reply gives the seconds still to wait, while the countdown takes the moment at which it
    // ends. A time of 90 ends 90 seconds after the server's present time, and then ready frees the
    // button and shows the full wait.
    Countdown::Show(GTimeText, ServerClock::Now() + _data->time, ready, [](int64_t seconds) {
        return ui::Format(Localization::Get("PanelExpression_UseCD"), {UtilityTools::TimeParseToHmOrMs(seconds)});
    });
}

void PanelExpressionMain::ShowEmotes()
{
    const auto& all = Config<TCombatExpression>()._data;
    // The first emote is chosen until the player clicks another. A later redraw keeps the choice,
    // since _chosen is already set.
    if (!_chosen && !all.empty()) _chosen = &all.front();
    GExpressionList->ReturnItems();
    // The loop must go by reference: _chosen and the click callbacks hold addresses of rows in the
    // table, and the selected item is found by comparing them. A copy would match none and would
    // be gone when clicked.
    for (const CombatExpression& expression : all) {
        const Ref<PanelExpressionIconItem> item =
            expression.icon().empty() ? SkeinManager::GListAddItemFromPool<PanelExpressionDialogItem>(GExpressionList)
                                      : SkeinManager::GListAddItemFromPool<PanelExpressionIconItem>(GExpressionList);
        item->SetData(
            expression, [this, &expression] { _chosen = &expression; }, &expression == _chosen);
    }
}

// The price is a number, or goods and a number.
static int32_t Price()
{
    const auto fields = config::ReadInts(Config<TClientConfig>().Text("needProp", ""), ',');
    // The comparison serves as the index, 0 or 1. "50" gives one field and so fields[0] = 50;
    // "1001,50" gives two and so fields[1] = 50. An empty setting costs 0.
    return fields.empty() ? 0 : fields[fields.size() > 1];
}

void PanelExpressionMain::RefreshText()
{
    GPromptText->SetText(
        fmt::format("{}  {}", ui::Format(Localization::Get("PanelExpression_Expend"), {Price()}),
                    ui::Format(Localization::Get("PanelExpression_UseLimit"), {_data->count, _itemOwnNum})));
    SkeinManager::CreateGLoaderObject<PanelPartGoods>(GItemLoader)->SetData(_data->itemId, _itemOwnNum);
}

void PanelExpressionMain::OnUseClick(ui::Event&)
{
    if (!_chosen || !_data) return;
    SocketWorker::Instance()->SendProtocol<SendExpressionReq>({.expressionId = _chosen->id, .id = _actorId});
    // The panel closes without waiting for an answer to the request.
    Close();
}
