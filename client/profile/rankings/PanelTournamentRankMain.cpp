/*
 * Shows a tournament's ranking by season and cup, loading places page by page. The first reply
 * brings the seasons, their battlefields and, for a running season, page 1 as well. After that a
 * tap on a tab goes through OpenCup, which resets the state, and scrolling goes through Refresh;
 * both lead to RequestPage. _next names the page wanted: OnPage moves it on, and replies for
 * another page are dropped.
 */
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
        [this, battleId](const auto& reply) { OnTournament(reply, battleId); });
}

void PanelTournamentRankMain::Start()
{
    SkeinManager::AddComponentScript<PanelTitleResource>(TitleResourceCom)->SetData();
    GSeasonTabList->onItemClick.Add(this, [this](ui::Event& event) {
        // Tab 0 is the newest season: with _curSeason 5, tab 2 opens season 3.
        const int32_t season = _curSeason - event.origin->GetIndex();
        OpenCup(season, ShowCups(season, 0));
    });
    GCupTabList->onItemClick.Add(
        this, [this](ui::Event& event) { OpenCup(_next.season, _cups.at(event.origin->GetIndex())); });
    GItemList->GetScroll()->onScroll.Add(this, [this](ui::Event&) { Refresh(); });
    SetStart();
}

// --- Seasons and cups

void PanelTournamentRankMain::OnTournament(const TournamentGangScoreRankInfoRep::Data& tournament, int32_t askedBattle)
{
    if (_curSeason > 0) return; // asked once more: the player may look at another season by now
    _tournament = tournament;
    // A running season counts on top of the past ones: 4 past and one running give 5, without it
    // 4. IsRunning needs this and _tournament set first.
    _curSeason = static_cast<int32_t>(tournament.historyBattleIds.size()) + !tournament.curBattleIds.empty();
    std::vector<std::string> titles;
    for (int32_t season = _curSeason; season >= 1; season--)
        titles.push_back(ui::Format(Localization::Get("panelTournamentGangScoreRankInfo_Season"), {season}));
    ShowTabs(GSeasonTabList, titles, 0);
    const int32_t battle = ShowCups(_curSeason, askedBattle);
    // The places in this reply are used only for a running season; for a finished one page 1 is
    // asked for separately.
    if (!IsRunning(_curSeason)) return OpenCup(_curSeason, battle);
    _next = {_curSeason, battle, 1}; // came along
    OnPage(tournament);
}

// The player has asked for a cup, or sees that of his own alliance.
int32_t PanelTournamentRankMain::ShowCups(int32_t season, int32_t askedBattle)
{
    // Holds for the running season only; a past one replaces it by its own myBattleId.
    int32_t own = askedBattle > 0 ? askedBattle : _tournament.myBattleId;
    _cups = _tournament.curBattleIds;
    if (!IsRunning(season)) {
        const auto* past = _tournament.historyBattleIds.Get(season);
        _cups = past ? (*past)->battleIds : std::vector<int32_t>();
        own = past ? (*past)->myBattleId : 0;
    }
    // Highest id first. The tabs are built in this order, so a tab's index also finds its
    // battlefield in _cups.
    std::ranges::sort(_cups, std::greater());
    std::vector<std::string> titles;
    for (const int32_t battle : _cups)
        titles.push_back(
            Localization::Get("panelTournamentGangScoreRankInfo_Level" + std::to_string(LeagueCup::LevelOf(battle))));
    const auto found = std::ranges::find(_cups, own);
    // An own battlefield that isn't among the cups falls back to the first tab.
    const auto chosen = found == _cups.end() ? 0 : static_cast<int32_t>(found - _cups.begin());
    ShowTabs(GCupTabList, titles, chosen);
    return _cups.empty() ? 0 : _cups[chosen];
}

void PanelTournamentRankMain::OpenCup(int32_t season, int32_t battleId)
{
    // A changed _next makes replies still under way mismatch in AskPage, so _isAsking can be
    // cleared and a new request sent at once.
    _next = {season, battleId, 1};
    _isAsking = false;
    _totalPage = 1;
    _places.clear();
    _myRank = {};
    GItemList->ReturnItems();
    if (battleId == 0) return SkeinPanel::SetData();
    SetPage("Empty", "waits");
    RequestPage();
}

// --- Pages

void PanelTournamentRankMain::Refresh()
{
    const ui::Scroll& scroll = *GItemList->GetScroll();
    // From page 2 on; the first page comes by OpenCup or OnTournament.
    if (_next.page > 1 && scroll.CanMove(1) && scroll.IsAtBottom()) RequestPage();
}

void PanelTournamentRankMain::RequestPage()
{
    // The page limit is tested first, so _isAsking is set only when a request follows. With 3
    // pages, _next.page 4 stops here.
    if (_next.page > _totalPage || std::exchange(_isAsking, true)) return;
    if (IsRunning(_next.season))
        AskPage<TournamentGangScoreRankInfoReq, TournamentGangScoreRankInfoRep>(
            {.battleId = _next.battleId, .page = _next.page, .count = COUNT_PER_PAGE});
    else
        AskPage<LobbyLeagueMatchHistoryRankReq, LobbyLeagueMatchHistoryRankRep>(
            {.battleId = _next.battleId, .seasonId = _next.season, .page = _next.page, .count = COUNT_PER_PAGE});
}

template <class Request, class Reply>
void PanelTournamentRankMain::AskPage(typename Request::Data body)
{
    // The captured page is a copy from the time of asking. Going to another cup and back may bring
    // page 1 twice; after the first, _next is at page 2 and the second is dropped.
    AskToShow<Request, Reply>(this, std::move(body), [this, page = _next](const Reply::Data& reply) {
        if (page == _next) OnPage(reply); // else the player has gone on to another cup
    });
}

template <class Reply>
void PanelTournamentRankMain::OnPage(const Reply& reply)
{
    const auto& places = reply.tournamentGangScoreRankInfoList;
    if (_next.page == 1) {
        _places.clear();
        _myRank = reply.myRank;
    }
    _places.insert(_places.end(), places.begin(), places.end());
    // An empty page ends the list: if page 3 is empty, the total becomes 3, _next.page becomes 4
    // and RequestPage stops.
    _totalPage = places.empty() ? _next.page : reply.totalPage;
    _next.page++;
    _isAsking = false;
    SkeinPanel::SetData();
}

void PanelTournamentRankMain::UpdateView()
{
    SetPage("Empty", _places.empty() ? "empty" : "filled");
    SetGListRows<PanelTournamentRankItem>(
        GItemList, _places.size(),
        [this, battle = _next.battleId](auto& item, int32_t index) { item.SetData(*_places[index], battle); });
    SkeinManager::AddComponentScript<PanelTournamentRankItem>(GSelfCom)->SetData(_myRank, _next.battleId);
}

void PanelTournamentRankMain::OnDescClick(ui::Event&)
{
    UIManager::Instance()->ShowTextDialog("panelTournamentGangScoreRankInfo_Info");
}
