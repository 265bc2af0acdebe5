#include "client/battle/cities/ProtectionPanel.h"

#include "client/battle/cities/PanelCityProtectItem.h"
#include "client/core/ConfigSets.h"
#include "client/core/Session.h"
#include "client/core/texts/Localization.h"
#include "client/core/time/UtilityTools.h"
#include "client/ui/AudioManager.h"
#include "client/ui/PlayerState.h"
#include "client/ui/boxes/ConsumeData.h"
#include "client/ui/panels/SkeinTools.h"
#include "client/ui/panels/UIManager.h"
#include "config/GoodType.h"
#include "config/tables/shop.h"
#include "engine/Clock.h"

#include <cmath>

void ProtectionPanel::SetData(const MapObjId& id, std::function<void()> action)
{
    _mapObjId = id;
    _onAction = std::move(action);
    SkeinPanel::SetData();
}

void ProtectionPanel::Start()
{
    Listen<ProtectSystemInfoRep>(&ProtectionPanel::OnProtectSystemInfoRep);
    SetProtocol();
    SetStart();
}

void ProtectionPanel::SendProtocol()
{
    SkeinPanel::SendProtocol();
    SocketWorker::Instance()->SendProtocol<ProtectSystemInfoReq>(
        {.sceneId = Session::EnterBattleData->id, .id = _mapObjId});
}

void ProtectionPanel::OnProtectSystemInfoRep(const Shared<ProtectSystemInfoRep::Data>& reply)
{
    _data = reply;
    _isInCD = reply->cd > 0;
    _cdCoroutine.Stop();
    _protectCoroutine.Stop();
    _cdCoroutine = StartRoutine(ShowCooldown(Clock::Now() + static_cast<double>(reply->cd) / 1000));
    _protectCoroutine = StartRoutine(ShowProtection(Clock::Now() + static_cast<double>(reply->remainTime)));
    AudioManager::Instance()->PlayEffect("menu_pay");
    UpdateAfterProtocol();
}

static std::string LeftText(double end)
{
    return UtilityTools::SetTimeText(static_cast<int64_t>(std::ceil(end - Clock::Now())));
}

Routine ProtectionPanel::ShowCooldown(double end)
{
    Panel->GetController("cooldownTime_show")->SetSelectedIndex(_isInCD);
    if (!_isInCD) co_return;
    for (; !Clock::HasCome(end); co_await Seconds(1))
        CDText->SetText(LeftText(end));
    _isInCD = false;
    Panel->GetController("cooldownTime_show")->SetSelectedIndex(0);
    TryUpdateView();
}

Routine ProtectionPanel::ShowProtection(double end)
{
    enum { Protected, Open };
    const auto colour = Panel->GetController("ProtectTime_ColorChange");
    colour->SetSelectedIndex(Protected);
    for (; !Clock::HasCome(end); co_await Seconds(1))
        GTimeText->SetText(LeftText(end));
    GTimeText->SetText(Localization::Get("CityProtect_UnProtect"));
    colour->SetSelectedIndex(Open);
}

void ProtectionPanel::UpdateView()
{
    GameUtils::SynPlayerGem();
    SkeinTools::SetGListData<PanelCityProtectItem>(GItemList, _data->itemList, [this](auto& item, auto& info, int32_t) {
        item.SetData(*info, _isInCD, [this, info] { OnOperateCallback(*info); });
    });
}

void ProtectionPanel::OnOperateCallback(const ProtectItemInfo& item)
{
    const int32_t goodsId = item.goodsId;
    if (item.num > 0) {
        RequestBuyProtect(goodsId, false);
        return OnUsed();
    }
    const LobbyShop* offer = Config<TLobbyShop>().Get(goodsId);
    if (!offer) return;
    UIManager::Instance()->ShowConsumeDialog({}, Localization::Get(GetQuestion()),
                                             {{GT_DIAMOND, offer->originalPrice, GameUtils::GemNum()}},
                                             EShowStyle::e_buy, {}, {}, [window = Ref<ProtectionPanel>(this), goodsId] {
                                                 if (!window) return;
                                                 window->RequestBuyProtect(goodsId, true);
                                                 window->Finish();
                                             });
}

void ProtectionPanel::RequestBuyProtect(int32_t goodsId, bool isNeedBuy)
{
    SocketWorker::Instance()->SendProtocol<ProtectSystemBuyReq>(
        {.sceneId = Session::EnterBattleData->id, .id = _mapObjId, .isNeedBuy = isNeedBuy, .goodsId = goodsId});
}

void ProtectionPanel::Finish()
{
    Close();
    if (const auto act = std::exchange(_onAction, {})) act();
}
