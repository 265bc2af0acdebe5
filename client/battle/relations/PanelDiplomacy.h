#pragma once

#include "client/battle/objects/DiplomacyManager.h"
#include "client/ui/panels/SkeinPanel.h"
#include "toolkit/widgets/RichText.h"

// How the player wants to stand to another role. Between two members of alliances it is about the alliances.
class PanelDiplomacy : public SkeinPanel {
public:
    Ref<ui::RichText> GContentText;
    void OnEnemyClick(ui::Event& event);
    void OnNeutralClick(ui::Event& event);
    void OnFriendClick(ui::Event& event);
    void OnCloseClick(ui::Event&) { Close(); }

    struct Target {
        std::string role, gang;
        int64_t gangId = -1;
        bool isGangs = false;
        DiplomacyType relation = DiplomacyType::Neutral;
    };
    void SetData(Target target);

protected:
    void UpdateView() override;

private:
    // By the constants of RelationType.
    void Choose(int32_t relation);
    void End(int32_t refusal, int32_t before, int32_t now);

    Target _target;
};
