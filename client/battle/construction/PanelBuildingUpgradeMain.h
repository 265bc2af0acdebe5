#pragma once

#include "client/battle/select/PickInfo.h"
#include "client/ui/boxes/ConsumeData.h"
#include "client/ui/panels/SkeinPanel.h"
#include "protocol/messages/ls/army_building.h"
#include "protocol/messages/ls/globallist_army.h"
#include "toolkit/widgets/Button.h"
#include "toolkit/widgets/List.h"
#include "toolkit/widgets/Loader.h"
#include "toolkit/widgets/RichText.h"

#include <optional>
#include <vector>

namespace qv {
struct BuildingCost;
}

// What the next level of a building or a facility brings and costs. The player can order it here.
class PanelBuildingUpgradeMain : public SkeinPanel {
public:
    Ref<ui::Text> NameText, CurLevelText, NextLevelText;
    Ref<ui::RichText> DescTextList, UpgradeConText;
    // Of a facility: the points that its kind and all facilities take up, and how many there are.
    Ref<ui::Text> CurrFacilityPointText, MaxCurrFacilityPointText, SumFacilityPointText, MaxSumFacilityPointText;
    Ref<ui::Loader> BuildIconLoader, CurrFacilityPointLoader;
    Ref<ui::List> ChangeList, ConsumeList;
    Ref<ui::Button> UpgradeBtn;
    void OnUpgradeClick(ui::Event& event);
    void OnCloseClick(ui::Event&) { Close(); }

    // A facility needs engineers. With `isTop` they do it before everything else.
    void Init(const PickInfo& building, Shared<GroupArmy> engineers = {}, bool isTop = false);

protected:
    void Start() override;
    void SendProtocol() override;
    void UpdateView() override;

private:
    void OnCommonBuildLevelUpInfoRes(const Shared<CommonBuildLevelUpInfoRes::Data>& reply);
    const BuildingCost* FindLevel(int32_t level) const;
    void ShowLevels();
    void ShowChanges();
    // How much of a resource the land around gives in an hour.
    std::optional<int32_t> FindGrowth(const std::string& resource) const;
    std::vector<ConsumeData> Costs() const;
    // Whether there are enough.
    bool ShowPoints();

    PickInfo _pickInfo;
    Shared<GroupArmy> _armyGroup;
    bool _isTop = false;
    Shared<CommonBuildLevelUpInfoRes::Data> _levelupinfo;
};
