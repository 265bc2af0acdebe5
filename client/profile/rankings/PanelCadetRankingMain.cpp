/*
 * Shows the newcomers' ranking and below it the player's place, level, progress and remaining
 * time. Start and later OnEnable calls request the list; the reply is stored whole and UpdateView
 * draws both parts from it. Levels are looked up from the place by DiplomaLevels whenever they are
 * needed, so the page keeps no pointers to them. A successful claim requests the list again, which
 * brings the new claim status.
 */
#include "client/profile/rankings/PanelCadetRankingMain.h"

#include "client/core/time/UtilityTools.h"
#include "client/profile/rankings/DiplomaLevels.h"
#include "client/profile/rankings/PanelCadetRankingItem.h"
#include "client/profile/rankings/PanelCadetReceiveReward.h"
#include "client/profile/rankings/PanelCadetRewardDialog.h"
#include "client/ui/boxes/Confirm.h"
#include "client/ui/panels/ListRows.h"
#include "client/ui/panels/ShowIcon.h"
#include "client/ui/waiting/Ask.h"

#include <fmt/chrono.h>

PANEL(PanelCadetRankingMain,
      nodes(GItemList, GRankText, GCurLevelBtn, GNextLevelBtn, GRankProgress, GCurRankValueText, GNextRankValueText,
            GDaysText),
      clicks(OnGetRewardClick, OnCurLevelRewardClick, OnNextLevelRewardClick),
      controllers(standing, rank, status, one, NoContent));

void PanelCadetRankingMain::Start()
{
    SetStart();
    RequestRanklist();
}

void PanelCadetRankingMain::OnEnable()
{
    // Before Start has run this does nothing, since Start sends the first request itself.
    if (IsStart()) RequestRanklist();
}

void PanelCadetRankingMain::RequestRanklist()
{
    AskToShow<LobbyNoobRoleRanklistReq, LobbyRoleRanklistRep>(this, {}, &PanelCadetRankingMain::OnLobbyRoleRanklistRep);
}

void PanelCadetRankingMain::OnLobbyRoleRanklistRep(const LobbyRoleRanklistRep::Data& reply)
{
    _places = Places(reply.roleRankListMap);
    _selfRankPosition = reply.selfRankPosition;
    _selfRankInfo = reply.selfRankInfo;
    _days = reply.dyas;
    SetData();
}

void PanelCadetRankingMain::UpdateView()
{
    SetPage("NoContent", _places.empty() ? "empty" : "filled");
    SetGListRows<PanelCadetRankingItem>(GItemList, _places.size(), [this](auto& item, int32_t index) {
        // The number is the place stored with the entry, not the row's index.
        item.SetData(_places[index].place, _places[index].bean, _days);
    });
    ShowStanding();
}

void PanelCadetRankingMain::ShowStanding()
{
    constexpr int32_t NotANewcomer = -2, Medals = 3;
    // Both cases have no place to look up, so the rank, levels and time are left alone; -2 tells a
    // role that isn't a newcomer from one that is merely unranked.
    if (_selfRankPosition < 1) return SetPage("standing", _selfRankPosition == NotANewcomer ? "over" : "none");
    SetPage("standing", "ranked");
    // Places 1 to 3 use pages 0 to 2 and all later ones share page 3: place 8 gives min(7, 3) = 3.
    SetPage("rank", std::min(_selfRankPosition - 1, Medals));
    GRankText->SetText(std::to_string(_selfRankPosition));
    ShowLevels();
    ShowTime();
}

static void ShowLevel(const Ref<ui::Button>& button, const Ref<ui::Text>& place, const DiplomaRankingList* level)
{
    ShowIcon(button, level ? level->icon() : "");
    button->SetText(level ? level->name() : "--");
    // The last place that still belongs to the level, so for the next level it is the place to
    // reach.
    place->SetText(level ? std::to_string(level->lower) : "--");
}

void PanelCadetRankingMain::ShowLevels()
{
    const DiplomaRankingList* level = DiplomaLevels::GetDiplomaRankData(_selfRankPosition);
    const DiplomaRankingList* next = DiplomaLevels::GetNextDiplomaRankData(_selfRankPosition);
    ShowLevel(GCurLevelBtn, GCurRankValueText, level);
    SetPage("one", next ? "more" : "highest");
    // There is a next level only if the current one was found too, so both pointers can be
    // followed below.
    if (!next) return;
    ShowLevel(GNextLevelBtn, GNextRankValueText, next);
    GRankProgress->SetValue(DiplomaLevels::Progress(_selfRankPosition, *level, *next));
}

void PanelCadetRankingMain::ShowTime()
{
    enum State { Running, Claimable, Over };
    using namespace std::chrono;
    // The flag from the server is also the page index, held within 0 to 2 so that an unexpected
    // value still selects a page.
    SetPage("status", std::clamp<int32_t>(_selfRankInfo.falg, Running, Over));
    // Creation time plus the newcomer days, in milliseconds. While the days run the remaining
    // number is shown, afterwards this end as a date in UTC.
    const sys_time<milliseconds> end(milliseconds(_selfRankInfo.createTime + _days * UtilityTools::MILLIS_IN_DAY));
    GDaysText->SetText(PanelCadetRankingItem::IsRunning(_selfRankInfo)
                           ? PanelCadetRankingItem::DaysLeft(_selfRankInfo, _days)
                           : fmt::format("{:%m/%d/%Y}", floor<seconds>(end)));
}

void PanelCadetRankingMain::OnGetRewardClick(ui::Event&)
{
    constexpr int32_t Claimable = 1;
    // Only status 1 can be claimed. While the days still run, or when it is all over, the player
    // gets a message and no request is sent.
    if (_selfRankInfo.falg != Claimable) return Tell("Noob_Rank_Tip8");
    // The dialog may outlast this page, so the callback holds a Ref and checks it before asking
    // for the list again.
    UIManager::Instance()->AddPopupPanel<PanelCadetReceiveReward>()->SetData(_selfRankInfo.rank, [self = Ref(this)] {
        if (self) self->RequestRanklist();
    });
}

static void OpenOverview(const DiplomaRankingList* level)
{
    // A place that no level covers, or the top level's missing successor, opens nothing.
    if (level) UIManager::Instance()->AddPopupPanel<PanelCadetRewardDialog>()->SetData(level->id);
}

void PanelCadetRankingMain::OnCurLevelRewardClick(ui::Event&)
{
    OpenOverview(DiplomaLevels::GetDiplomaRankData(_selfRankPosition));
}

void PanelCadetRankingMain::OnNextLevelRewardClick(ui::Event&)
{
    OpenOverview(DiplomaLevels::GetNextDiplomaRankData(_selfRankPosition));
}
