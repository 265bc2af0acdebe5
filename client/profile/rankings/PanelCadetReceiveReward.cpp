/*
 * Claims the newcomer reward as soon as it is given data, and shows the level's goods only after
 * the server has granted them; a refusal or a failed request closes the window.
 */
#include "client/profile/rankings/PanelCadetReceiveReward.h"

#include "client/profile/rankings/DiplomaLevels.h"
#include "client/ui/PlayerState.h"
#include "client/ui/boxes/Confirm.h"
#include "client/ui/panels/ShowIcon.h"
#include "client/ui/waiting/Ask.h"
#include "protocol/messages/lobby/ranklist.h"

PANEL(PanelCadetReceiveReward, nodes(GIconLoader, GLevelNameText, GItemList), clicks(OnCloseClick));

void PanelCadetReceiveReward::SetData(int32_t rank, std::function<void()> claimed)
{
    _rank = rank;
    Ask<LobbyNoobRankRewardReq, LobbyNoobRankRewardRep>(
        this, {},
        [this, claimed = std::move(claimed)](const auto& reply) {
            constexpr int32_t Given = 1;
            // Runs for every reply, before the state is looked at.
            GameUtils::SynPlayerGem();
            if (reply.state == Given) {
                // Called without a check, so the caller must pass a real function; an empty
                // std::function would throw here.
                claimed();
                return SkeinPanel::SetData();
            }
            Tell("Noob_Rank_Tip8");
            Close();
        },
        [this] { Close(); });
}

void PanelCadetReceiveReward::UpdateView()
{
    // The goods are those the table lists for the rank passed in, not something the reply carries.
    const DiplomaRankingList* level = DiplomaLevels::GetDiplomaRankData(_rank);
    if (!level) return;
    ShowIcon(GIconLoader, level->icon());
    GLevelNameText->SetText(level->name());
    DiplomaLevels::ShowReward(GItemList, *level);
}
