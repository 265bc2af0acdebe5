#pragma once

#include "client/ui/panels/SkeinPanel.h"
#include "protocol/messages/common/lobby.h"
#include "toolkit/widgets/Loader.h"
#include "toolkit/widgets/RichText.h"

#include <string>

// What the lists of alliances show of each one, in the lobby and in battles. A tap tells more of it.
class GangRow : public SkeinPanel {
public:
    Ref<ui::Text> RankText, GangNameText, LeaderNameText, ScoreText, RequirementText;
    Ref<ui::RichText> MemberText;
    Ref<ui::Loader> BadgeLoader;

protected:
    void Start() override;

    struct Facts {
        int64_t id;
        std::string name, leader;
        int32_t members, most;
        int64_t score;
        const GangFlagBean& flag;
        int32_t applyState, applyStrategy, lowestLevel;
    };
    void Show(const Facts& gang);
    // Medals for the first three; below 0: none.
    void ShowRank(int32_t rank);

private:
    void OnGangItemClick(ui::Event& event);

    int64_t _id = 0;
    std::string _name;
};
