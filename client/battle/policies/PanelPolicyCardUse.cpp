/*
 * Shows the player's policy points and a row for each kind of card, both from the server's last
 * reply. The first request names no card; using or buying one sends the same request with the
 * card's id. Either answer ends in OnRecvPolicyInfo, which replaces the data and redraws, so
 * nothing is counted up or down here.
 */
#include "client/battle/policies/PanelPolicyCardUse.h"

#include "client/battle/policies/PanelPolicyCardUseItem.h"
#include "client/ui/panels/SkeinTools.h"
#include "client/ui/waiting/Ask.h"

PANEL(PanelPolicyCardUse, nodes(SliderOwnCard, ItemList), clicks(OnCloseClick));

void PanelPolicyCardUse::TryRequest(bool purchase, int32_t goodsId)
{
    Ask<CheckPolicyItemReq, CheckPolicyItemRep>(this, {.diamond = purchase, .goodsId = goodsId}, ForWhoListens());
}

void PanelPolicyCardUse::Start()
{
    Listen<CheckPolicyItemRep>(&PanelPolicyCardUse::OnRecvPolicyInfo);
    SetProtocol();
    SetStart();
    SetData();
}

void PanelPolicyCardUse::SendProtocol()
{
    AskToShow<CheckPolicyItemReq, CheckPolicyItemRep>(this, {.diamond = false});
}

void PanelPolicyCardUse::OnRecvPolicyInfo(const Shared<CheckPolicyItemRep::Data>& reply)
{
    _data = reply;
    UpdateAfterProtocol();
}

void PanelPolicyCardUse::UpdateView()
{
    static constexpr int32_t _policyCardIds[] = {8086, 8087, 8088};
    SliderOwnCard->SetMax(_data->maxPolicyNum);
    SliderOwnCard->SetValue(_data->policyNum);
    SkeinTools::SetGListData<PanelPolicyCardUseItem>(
        ItemList, _policyCardIds, [this](auto& item, int32_t card, int32_t) {
            // A card that the reply doesn't mention counts as none owned, and its row then offers
            // the purchase.
            const int32_t* owned = _data->goodsMap.Get(card);
            item.SetData(card, owned ? *owned : 0, [this, card](bool purchase) { TryRequest(purchase, card); });
        });
}
