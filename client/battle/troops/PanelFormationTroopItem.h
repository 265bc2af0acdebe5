#pragma once

#include "client/ui/panels/SkeinPanel.h"
#include "protocol/messages/ls/army_formation.h"
#include "toolkit/widgets/List.h"
#include "toolkit/widgets/Loader.h"
#include "toolkit/widgets/Text.h"

// A kind of troop that can be formed: what it takes at the chosen level, how many there is enough for, and what stands
// in the way. A tap forms one.
class PanelFormationTroopItem : public SkeinPanel {
public:
    Ref<ui::Text> NameText, CurLevelText, ReadyCountText, PromptText;
    Ref<ui::Loader> IconLoader;
    Ref<ui::List> CostList;
    void OnShowDetailClick(ui::Event& event);

    // `list` tells what the player has, and `materials` how much of its weapon the troop takes at level 1.
    void SetData(const Shared<CreateArmyInfo>& info, const Shared<BuildListRes::Data>& list, float materials,
                 int32_t toExpandLevel, std::function<void(int32_t weaponType, int32_t level)> form);
    void RereshToExpandLevel(int32_t toExpandLevel);

protected:
    void Start() override;
    void UpdateView() override;

private:
    // The numbers are pages of "ErrorText_Change".
    enum Obstacle { Nothing, LacksMoney, LacksPeople, LacksMaterials, IsLocked };
    Obstacle FindObstacle(int32_t money, int32_t people, int32_t ready) const;
    std::string FindMissingLevel() const;
    void OnTroopsClick(ui::Event& event);

    Shared<CreateArmyInfo> _info;
    Shared<BuildListRes::Data> _list;
    float _baseMaterials = 1;
    int32_t _toExpandLevel = 1;
    std::function<void(int32_t, int32_t)> ClickCallback;
    Obstacle _obstacle = Nothing;
};
