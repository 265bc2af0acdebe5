#pragma once

#include "client/ui/SkeinPanel.h"
#include "toolkit/List.h"
#include "toolkit/Text.h"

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
