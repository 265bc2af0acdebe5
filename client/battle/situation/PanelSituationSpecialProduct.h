#pragma once

#include "client/ui/panels/SkeinPanel.h"
#include "protocol/messages/ls/battlefield_vote.h"
#include "protocol/messages/ls/nuclearcity.h"
#include "toolkit/widgets/Label.h"
#include "toolkit/widgets/List.h"
#include "toolkit/widgets/Loader.h"
#include "toolkit/widgets/RichText.h"

#include <optional>

// The special product of the battlefield: which cities bring how much of it, what the player holds, and what his rank
// is rewarded with.
class PanelSituationSpecialProduct : public SkeinPanel {
public:
    Ref<ui::Text> TotalProductNum, CityProductNum, ProductUpdateTime;
    Ref<ui::Loader> ProductIcon;
    Ref<ui::Container> MapMainCom;
    Ref<ui::List> CityInfoList;
    Ref<ui::Label> RankLabel;
    Ref<ui::Text> DayProductReward, RankProductReward;
    Ref<ui::Text> GCurGangLeaderPointText, GMaxGangLeaderPointText;
    Ref<ui::RichText> GNpcProductText;
    void OnGangLeadPointClick(ui::Event& event);

protected:
    void OnCreate() override;
    void Start() override;
    void SendProtocol() override;
    void UpdateView() override;

private:
    void OnLogicSpecialProductInfoRes(const LogicSpecialProductInfoRes::Data& reply);
    void OnVoteDetail(const DeclareWinInfoRep::Data& reply);
    void ShowHeld();
    void ShowRank();
    void ShowCities();
    void ShowNotes();

    LogicSpecialProductInfoRes::Data _data;
    std::optional<int32_t> _selfRank; // below 1: none
    Timer _holding;
};
