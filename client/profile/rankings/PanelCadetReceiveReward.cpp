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
    // He has it also when he leaves before the answer.
    Ask<LobbyNoobRankRewardReq, LobbyNoobRankRewardRep>(
        UIManager::Instance().Get(), {},
        [self = Ref(this), claimed = std::move(claimed)](const auto& reply) {
            constexpr int32_t Given = 1;
            GameUtils::SynPlayerGem();
            claimed();
            if (!self) return;
            if (reply.state == Given) return self->SkeinPanel::SetData();
            Tell("Noob_Rank_Tip8");
            self->Close();
        },
        [self = Ref(this)] {
            if (self) self->Close();
        });
}

void PanelCadetReceiveReward::UpdateView()
{
    const DiplomaRankingList* level = DiplomaLevels::GetDiplomaRankData(_rank);
    if (!level) return;
    ShowIcon(GIconLoader, level->icon());
    GLevelNameText->SetText(level->name());
    DiplomaLevels::ShowReward(GItemList, *level);
}
