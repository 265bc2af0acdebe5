#pragma once

#include "client/battle/affairs/CentreBuildings.h"
#include "client/ui/panels/SkeinPanel.h"
#include "toolkit/widgets/Loader.h"
#include "toolkit/widgets/ProgressBar.h"
#include "toolkit/widgets/RichText.h"
#include "toolkit/widgets/Text.h"

#include <functional>

// A building of the selected centre: what it is at, whether it can grow, or whether it could be built.
class PanelAffarisBuildItem : public SkeinPanel {
public:
    Ref<ui::Text> Name, Level, BuildingState;
    Ref<ui::RichText> Condition;
    Ref<ui::Loader> Icon;
    Ref<ui::ProgressBar> Hp;

    void SetData(const BuildRow& row, const CentreBuildings& buildings, bool isSelected, std::function<void()> select);

    // Cities with rules of their own look different.
    static void ShowIconOf(const Ref<ui::Loader>& icon, int32_t weaponType, int32_t specialRule);

protected:
    void Start() override;
    void UpdateView() override;

private:
    enum State { Locked, Cannot, Working = 3, CanGrow, MaxLevel, Special, Waits };

    void DrawNew(const CreateUnitInfo& building);
    void DrawStanding(const CurrBuildInfo& building);
    void DrawCentreState();
    void Show(State state, const std::string& condition = {});

    BuildRow _row;
    CentreBuildings _buildings;
    bool _isSelected = false;
    std::function<void()> _select;
};
