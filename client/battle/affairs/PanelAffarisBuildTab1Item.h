#pragma once

#include "client/ui/panels/SkeinPanel.h"
#include "protocol/messages/ls/globallist_city.h"
#include "toolkit/widgets/Text.h"

// An area in the list: its name, and what is idle in all its centres together.
class PanelAffarisBuildTab1Item : public SkeinPanel {
public:
    Ref<ui::Text> BuildNum, WeaponNum, ArmyNum, CityName;

    void SetData(const Shared<CityList>& area);

protected:
    void UpdateView() override;

private:
    std::string Title() const;
    void ShowQueue(QueueState CityAreaCenter::*queue, const char* group, const Ref<ui::Text>& number);

    Shared<CityList> _info;
};
