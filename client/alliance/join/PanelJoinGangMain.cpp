#include "client/alliance/join/PanelJoinGangMain.h"

#include "client/alliance/join/PanelCreateGangPage.h"
#include "client/alliance/join/PanelJoinGangPage.h"
#include "client/session/player/Membership.h"
#include "client/session/player/PlayerShortcuts.h"
#include "client/ui/boxes/Confirm.h"
#include "client/ui/goods/PanelTitleResource.h"
#include "client/ui/waiting/Ask.h"

#include <utility>

PANEL(PanelJoinGangMain, nodes(TabCom, Tab0, TitleResourceCom), clicks(OnCloseClick));

void PanelJoinGangMain::OnCreate()
{
    Membership::Changed().Add(this, [this] {
        if (GameUtils::HaveGang()) Close();
    });
}

void PanelJoinGangMain::SetData(EEnterType eEnterType)
{
    _enterType = eEnterType;
    SkeinPanel::SetData();
}

void PanelJoinGangMain::Start()
{
    _csJoinGangPage = AddTab<PanelJoinGangPage>(static_cast<int32_t>(EEnterType::e_join));
    _csCreateGangPage = AddTab<PanelCreateGangPage>(static_cast<int32_t>(EEnterType::e_create));
    _tabController->SetSelectedIndex(static_cast<int32_t>(_enterType));
    InitTabs();
    SkeinManager::AddComponentScript<PanelTitleResource>(TitleResourceCom)->SetData();
    SetStart();
    RequestGangs(0);
}

void PanelJoinGangMain::OnCloseClick(ui::Event&)
{
    ConfirmLoss(this, _csCreateGangPage && !_csCreateGangPage->GangName->GetText().empty(), [this] { Close(); });
}

void PanelJoinGangMain::OnRecommendClick()
{
    _wantsOthers = true;
    RequestGangs(_data ? _data->pageNum + 1 : 0);
}

void PanelJoinGangMain::Search(const std::string& name)
{
    AskFirst<LobbyGangRankReq, LobbyGangRankRep>(
        this, {._name = name}, [this](const auto& reply) { _csJoinGangPage->ShowFound(reply.gangRanks); });
}

void PanelJoinGangMain::RequestGangs(int32_t page)
{
    AskToShow<LobbyGangRankReq, LobbyGangRankRep>(
        this, {.pageNum = page},
        [this, page](const LobbyGangRankRep::Data& reply) {
            // After the last page the first one comes again.
            const bool isBehindLast = page > 0 && reply.gangRanks.empty();
            isBehindLast ? RequestGangs(0) : OnLobbyGangRankRep(reply);
        },
        [this] {
            if (!_data) Close();
        });
}

// What the player has begun on the other page stays, and what he looks at when the lobby is only asked anew.
void PanelJoinGangMain::OnLobbyGangRankRep(const LobbyGangRankRep::Data& reply)
{
    const bool isFirst = !_data, isWanted = std::exchange(_wantsOthers, false);
    _data = Share(reply);
    if (isFirst || (isWanted && _csJoinGangPage->Panel->IsShown())) return OnTabChanged();
    _csJoinGangPage->Renew(_data->gangRanks);
}

void PanelJoinGangMain::OnTabChanged()
{
    if (!_data) return;
    if (_tabController->GetSelectedIndex() == static_cast<int32_t>(EEnterType::e_create))
        _csCreateGangPage->SetData(_data->createNeedMoney);
    else
        _csJoinGangPage->SetData(_data->gangRanks, this);
}
