/*
 * Shows a newcomer's new place, its level and how far it moved, then counts a percentage up frame
 * by frame.
 */
#include "client/profile/rankings/PanelCadetChangeDialog.h"

#include "client/core/texts/Localization.h"
#include "client/profile/rankings/DiplomaLevels.h"
#include "client/ui/panels/ShowIcon.h"
#include "toolkit/design/Format.h"

#include <cmath>

PANEL(PanelCadetChangeDialog, nodes(GIconLoader, GRankText, GNumText, GOverText), clicks(OnCloseClick),
      controllers(Ranking));

void PanelCadetChangeDialog::SetData(const LobbyNoobRankChangeRep::Data& change)
{
    _change = change;
    SkeinPanel::SetData();
}

void PanelCadetChangeDialog::UpdateView()
{
    const DiplomaRankingList* level = DiplomaLevels::GetDiplomaRankData(_change.newRank);
    ShowIcon(GIconLoader, level ? level->icon() : "");
    GRankText->SetText(ui::Format(Localization::Get("Noob_Rank"), {_change.newRank}));
    // A larger number is a worse place: 12 to 15 fell, 15 to 12 rose. The page tells the
    // direction, so the text below gets the bare distance.
    SetPage("Ranking", _change.newRank > _change.oldRank ? "fell" : "rose");
    GNumText->SetText(ui::Format(Localization::Get("Noob_Change_Rank"), {std::abs(_change.newRank - _change.oldRank)}));
    // An earlier count has to end first, or two routines would write to GOverText in turn.
    _counting.Stop();
    _counting = StartRoutine(UpdateProcess());
}

Routine PanelCadetChangeDialog::UpdateProcess()
{
    // Rounded up after limiting the rate to 0 to 1: 0.423 ends at 43, after 44 texts counted from
    // 0.
    const int32_t last = ToInt(std::ceil(100 * std::clamp(_change.rate, 0.f, 1.f)));
    for (int32_t percent = 0; percent <= last; percent++) {
        GOverText->SetText(ui::Format(Localization::Get("Noob_Change_Process"), {percent}));
        co_await NextFrame();
    }
}
