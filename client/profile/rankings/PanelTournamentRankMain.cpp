#include "client/profile/rankings/PanelTournamentRankMain.h"

#include "client/core/texts/Localization.h"
#include "client/profile/rankings/PanelTournamentRankItem.h"
#include "client/profile/rankings/TabRow.h"
#include "client/session/battlefield/LeagueCup.h"
#include "client/ui/goods/PanelTitleResource.h"
#include "client/ui/panels/ListRows.h"
#include "client/ui/waiting/Ask.h"
#include "toolkit/design/Format.h"

#include <algorithm>

PANEL(PanelTournamentRankMain, nodes(TitleResourceCom, GSeasonTabList, GCupTabList, GItemList, GSelfCom),
      clicks(OnDescClick, OnCloseClick), controllers(Empty));

void PanelTournamentRankMain::SetData(int32_t battleId)
{
    AskToShow<TournamentGangScoreRankInfoReq, TournamentGangScoreRankInfoRep>(
        this, {.battleId = battleId, .page = 1, .count = COUNT_PER_PAGE},
        [this, battleId](const auto& reply) { OnTournament(Share(reply), battleId); });
}

void PanelTournamentRankMain::Start()
{
    SkeinManager::AddComponentScript<PanelTitleResource>(TitleResourceCom)->SetData();
    GSeasonTabList->onItemClick.Add(this,
                                    [this](ui::Event& event) { OpenSeason(_curSeason - event.origin->GetIndex()); });
    GCupTabList->onItemClick.Add(this, [this](ui::Event& event) { OpenCup(_cups.at(event.origin->GetIndex())); });
    GItemList->GetScroll()->onScroll.Add(this, [this](ui::Event&) { Refresh(); });
    SetStart();
}

// --- Seasons and cups

void PanelTournamentRankMain::OnTournament(const Shared<TournamentGangScoreRankInfoRep::Data>& tournament,
                                           int32_t askedBattle)
{
    if (std::exchange(_tournament, tournament)) return; // asked anew: the player stays where he is
    _curSeason = static_cast<int32_t>(tournament->historyBattleIds.size()) + !tournament->curBattleIds.empty();
    std::vector<std::string> titles;
    for (int32_t season = _curSeason; season >= 1; season--)
        titles.push_back(ui::Format(Localization::Get("panelTournamentGangScoreRankInfo_Season"), {season}));
    ShowTabs(GSeasonTabList, titles, 0);
    if (_curSeason == 0) return SkeinPanel::SetData();
    if (IsRunning(_curSeason)) _first = {_curSeason, askedBattle > 0 ? askedBattle : tournament->myBattleId, 1};
    OpenSeason(_curSeason, askedBattle);
}

// The player has asked for a cup, or sees that of his own alliance.
void PanelTournamentRankMain::OpenSeason(int32_t season, int32_t askedBattle)
{
    int32_t own = askedBattle > 0 ? askedBattle : _tournament->myBattleId;
    _cups = _tournament->curBattleIds;
    if (!IsRunning(season)) {
        const auto* past = _tournament->historyBattleIds.Get(season);
        _cups = past ? (*past)->battleIds : std::vector<int32_t>();
        own = past ? (*past)->myBattleId : 0;
    }
    std::ranges::sort(_cups, std::greater());
    std::vector<std::string> titles;
    for (const int32_t battle : _cups)
        titles.push_back(
            Localization::Get("panelTournamentGangScoreRankInfo_Level" + std::to_string(LeagueCup::LevelOf(battle))));
    const auto found = std::ranges::find(_cups, own);
    const auto chosen = found == _cups.end() ? 0 : static_cast<int32_t>(found - _cups.begin());
    ShowTabs(GCupTabList, titles, chosen);
    _shown.season = season;
    if (!_cups.empty()) return OpenCup(_cups[chosen]);
    // Nothing of the season before stays, nor comes later.
    _shown = {season, 0, 0};
    _asked = {};
    _places.clear();
    _myRank = {};
    SkeinPanel::SetData();
}

void PanelTournamentRankMain::OpenCup(int32_t battleId)
{
    _shown = {_shown.season, battleId, 0};
    _asked = {};
    _totalPage = 1;
    _places.clear();
    GItemList->ReturnItems();
    SetPage("Empty", "waits");
    RequestPage();
}

// --- Pages

void PanelTournamentRankMain::Refresh()
{
    const ui::Scroll& scroll = *GItemList->GetScroll();
    const float left = scroll.GetContentSize().y - scroll.GetPosition().y;
    if (_shown.page > 0 && left < 3 * scroll.GetViewSize().y) RequestPage();
}

void PanelTournamentRankMain::RequestPage()
{
    const Page page{_shown.season, _shown.battleId, _shown.page + 1};
    if (page == _asked || page.page > _totalPage) return;
    if (page == std::exchange(_first, {})) return OnPage(page, *_tournament);
    _asked = page;
    if (IsRunning(page.season))
        AskPage<TournamentGangScoreRankInfoReq, TournamentGangScoreRankInfoRep>(
            page, {.battleId = page.battleId, .page = page.page, .count = COUNT_PER_PAGE});
    else
        AskPage<LobbyLeagueMatchHistoryRankReq, LobbyLeagueMatchHistoryRankRep>(
            page, {.battleId = page.battleId, .seasonId = page.season, .page = page.page, .count = COUNT_PER_PAGE});
}

// Nothing stops the player who scrolls on: only the first page is waited for.
template <class Request, class Reply>
void PanelTournamentRankMain::AskPage(const Page& page, typename Request::Data body)
{
    const auto take = [this, page](const Reply::Data& reply) {
        if (page != _asked) return; // he has gone on to another cup, or has it already
        _asked = {};
        OnPage(page, reply);
    };
    const auto giveUp = [this, page](int32_t refusal) {
        if (refusal != 0 && page == _asked) _asked = {};
    };
    AskToShow<Request, Reply>(this, std::move(body), take, giveUp, page.page == 1 ? Asking::Data : Asking::Quietly);
}

template <class Reply>
void PanelTournamentRankMain::OnPage(const Page& page, const Reply& reply)
{
    _shown = page;
    _totalPage = reply.tournamentGangScoreRankInfoList.empty() ? page.page : reply.totalPage;
    _places.insert(_places.end(), reply.tournamentGangScoreRankInfoList.begin(),
                   reply.tournamentGangScoreRankInfoList.end());
    if (page.page == 1) _myRank = reply.myRank;
    SkeinPanel::SetData();
}

void PanelTournamentRankMain::UpdateView()
{
    SetPage("Empty", _places.empty() ? "empty" : "filled");
    SetGListRows<PanelTournamentRankItem>(
        GItemList, _places.size(),
        [this, battle = _shown.battleId](auto& item, int32_t index) { item.SetData(*_places[index], battle); });
    SkeinManager::AddComponentScript<PanelTournamentRankItem>(GSelfCom)->SetData(_myRank, _shown.battleId);
}

void PanelTournamentRankMain::OnDescClick(ui::Event&)
{
    UIManager::Instance()->ShowTextDialog("panelTournamentGangScoreRankInfo_Info");
}
