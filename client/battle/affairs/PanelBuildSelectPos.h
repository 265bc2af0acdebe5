#pragma once

#include "client/battle/affairs/CentreBuildings.h"
#include "client/ui/panels/SkeinPanel.h"
#include "toolkit/widgets/List.h"
#include "toolkit/widgets/Loader.h"
#include "toolkit/widgets/Text.h"

#include <functional>

// The places around a centre, as they lie on the map: the player picks one for a new building.
class PanelBuildSelectPos : public SkeinPanel {
public:
    Ref<ui::Loader> Icon;
    Ref<ui::Text> Name, Level;
    Ref<ui::List> Slots;
    void OnConfirmClick(ui::Event& event);
    void OnCancelClick(ui::Event&) { Close(); }

    struct Slot {
        Vector2D place;
        int32_t taken; // by a building of that kind, or one that waits; 0: free
    };
    static std::vector<Slot> SlotsOf(const CentreBuildings& buildings);

    // Told once: the place, or none when the player leaves without one.
    using Answer = std::function<void(const Vector2D* place)>;
    static void OpenUI(const CentreBuildings& buildings, Answer answer);
    void SetData(const CentreBuildings& buildings, Answer answer);

protected:
    void UpdateView() override;
    void OnDestroy() override;

private:
    void OnItemClicked(size_t index);

    CentreBuildings _buildings;
    std::vector<Slot> _slots;
    std::optional<size_t> _curSelectItem;
    Answer _sureFunc;
};
