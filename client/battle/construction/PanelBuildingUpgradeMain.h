#pragma once

#include "client/battle/select/PickInfo.h"
#include "client/ui/SkeinPanel.h"
#include "protocol/messages/ls/army_building.h"
#include "toolkit/Button.h"
#include "toolkit/List.h"
#include "toolkit/Loader.h"
#include "toolkit/Text.h"

#include <optional>

namespace qv {
struct BuildingCost;
}

// What the next level of a building brings and costs. The player can order it here.
class PanelBuildingUpgradeMain : public SkeinPanel {
public:
    Ref<ui::Text> NameText, DescTextList, CurLevelText, NextLevelText, UpgradeConText;
    Ref<ui::Loader> BuildIconLoader;
    Ref<ui::List> ChangeList, ConsumeList;
    Ref<ui::Button> UpgradeBtn;
    void OnUpgradeClick(ui::Event& event);
    void OnCloseClick(ui::Event&) { Close(); }

    void Init(const PickInfo& building);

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
    // Whether the player has all that it takes.
    bool ShowCosts();

    PickInfo _pickInfo;
    Shared<CommonBuildLevelUpInfoRes::Data> _levelupinfo;
};
