#pragma once

#include "client/battle/affairs/StudyPreview.h"
#include "client/ui/panels/SkeinPanel.h"
#include "protocol/codec/Map.h"
#include "protocol/messages/ls/login_limit.h"
#include "toolkit/widgets/Button.h"
#include "toolkit/widgets/Label.h"
#include "toolkit/widgets/List.h"
#include "toolkit/widgets/ProgressBar.h"
#include "toolkit/widgets/Text.h"

// The player spends money and the goods of a city on the study of leadership, and sees beforehand how far that leads.
class PanelLeaderImprovementMain : public SkeinPanel {
public:
    Ref<ui::Text> GLeaderShipText, GBattleLevelText, GLevelLeaderShipText, GConventLeaderShipText, GConventAddText;
    Ref<ui::List> GCityList, GResList;
    Ref<ui::ProgressBar> GProgress;
    Ref<ui::Label> GPromptLavel;
    Ref<ui::Button> GConfirmBtn;
    void OnImproveBtnClick(ui::Event& event);
    void OnShowDetailClick(ui::Event& event);
    void OnCloseClick(ui::Event&) { Close(); }

protected:
    void Start() override;
    void SendProtocol() override;
    void UpdateView() override;

private:
    void OnLeaderImprovementInfoRep(const Shared<LeaderMaxLimitRep::Data>& reply);
    void OnStudyLeaderRep(const StudyLeaderRep::Data& reply);
    void OnSelectedCityCallback(const Shared<StudyCityInfo>& city);
    void ShowCities();
    void RefreshRightPart();
    void ResetResSliders();
    void OnSelectedChange(int32_t goods, int32_t count);
    void RefreshPreview();
    int32_t GetOwnRes(int32_t goods) const;
    int64_t ChosenExp() const;
    int32_t CountOf(int32_t goods) const;
    bool HasChosen() const;

    Shared<LeaderMaxLimitRep::Data> _data;
    Shared<StudyCityInfo> _city;   // none when there is none
    Map<int32_t, int32_t> _counts; // that the player gives, by goods
};
