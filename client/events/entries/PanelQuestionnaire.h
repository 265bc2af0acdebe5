#pragma once

#include "client/ui/panels/SkeinPanel.h"
#include "toolkit/widgets/List.h"
#include "toolkit/widgets/Text.h"

namespace qv {
struct Survey;
}

// Invites the player to a survey: its reward comes at once, its questions open in the browser.
class PanelQuestionnaire : public SkeinPanel {
public:
    Ref<ui::Text> GTitleText, GDescriptionText, GTimeText;
    Ref<ui::List> RewardList;
    void OnQuestionnaireClick(ui::Event& event);
    void OnCloseClick(ui::Event&) { Close(); }

protected:
    void Start() override;
    void UpdateView() override;

private:
    void ShowTime();
    void OnRewarded();

    int32_t questionId = 0;
    const Survey* _surveyConfig = nullptr;
};
