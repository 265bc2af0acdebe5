#pragma once

#include "client/ui/panels/SkeinPanel.h"
#include "protocol/messages/ls/army_building.h"
#include "toolkit/widgets/Loader.h"
#include "toolkit/widgets/RichText.h"
#include "toolkit/widgets/Text.h"

#include <functional>
#include <map>
#include <string>

// A facility that engineers could build, and what stands in their way.
class PanelMilitaryFacilityItem : public SkeinPanel {
public:
    Ref<ui::Text> GBuildNameText, GPointText;
    Ref<ui::RichText> GNumText, GUnlockedText;
    Ref<ui::Loader> GBuildIconLoader, GTypeIconLoader;

    // Facility points that may still be used: for its kind, and for all.
    struct Points {
        int32_t ofType, ofAll;
    };
    using Stock = Shared<BuildingListRes::Data>;
    void SetData(const Shared<CreateUnitInfo>& facility, const Stock& stock, Points left, std::function<void()> select);

    enum class UnBuildType { Default, Res, Condition, Point, Full };
    UnBuildType unBuildType() const { return _unBuild; }
    const CreateUnitInfo& unitInfo() const { return *_unitInfo; }
    std::string GetUnlockedDesc() const { return _unlocked; }

    // By goods, with what comes on top.
    static std::map<int32_t, float> CostsOf(const CreateUnitInfo& facility);
    static int32_t CountOf(const BuildingListRes::Data& stock, int32_t goods);

protected:
    void Start() override;
    void UpdateView() override;

private:
    UnBuildType FindObstacle(const BuildingListRes::Data& stock, Points left) const;

    Shared<CreateUnitInfo> _unitInfo;
    UnBuildType _unBuild = UnBuildType::Default;
    std::string _unlocked;
    std::function<void()> _selectedCallback;
};
