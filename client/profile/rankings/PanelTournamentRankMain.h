#pragma once

#include "client/ui/panels/OpensWith.h"
#include "client/ui/panels/SkeinPanel.h"
#include "protocol/messages/lobby/tournament.h"
#include "toolkit/widgets/List.h"

// How the alliances stand in their tournament: by season, then by the cup that they fight for. The places come page by
// page while the player scrolls.
class PanelTournamentRankMain : public SkeinPanel, public OpensWith<int32_t> {
public:
    static constexpr int32_t COUNT_PER_PAGE = 50;

    Ref<ui::Container> TitleResourceCom, GSelfCom;
    Ref<ui::List> GSeasonTabList, GCupTabList, GItemList;
    void OnDescClick(ui::Event& event);
    void OnCloseClick(ui::Event&) { Close(); }

    // A battlefield, or 0: the server chooses.
    void SetData(int32_t battleId) override;

protected:
    void Start() override;
    void UpdateView() override;

private:
    using Places = std::vector<Shared<TournamentGangScoreRankInfo>>;
    // A page of the ranking that the player wants to see.
    struct Page {
        int32_t season = 0, battleId = 0, page = 0;
        bool operator==(const Page&) const = default;
    };

    void OnTournament(const TournamentGangScoreRankInfoRep::Data& tournament, int32_t askedBattle);
    bool IsRunning(int32_t season) const { return season == _curSeason && !_tournament.curBattleIds.empty(); }
    // Gives the battlefield of the chosen cup; 0 when there is none.
    int32_t ShowCups(int32_t season, int32_t askedBattle);
    void OpenCup(int32_t season, int32_t battleId);

    // At the end of the list the next page is asked for.
    void Refresh();
    void RequestPage();
    template <class Request, class Reply>
    void AskPage(typename Request::Data body);
    template <class Reply>
    void OnPage(const Reply& reply);

    TournamentGangScoreRankInfoRep::Data _tournament; // the seasons and their battles
    int32_t _curSeason = 0;                           // the newest; they count from 1
    std::vector<int32_t> _cups;                       // battlefields of the chosen season
    Page _next;                                       // to ask for
    bool _isAsking = false;
    int32_t _totalPage = 1;
    Places _places;
    TournamentGangScoreRankInfo _myRank;
};
