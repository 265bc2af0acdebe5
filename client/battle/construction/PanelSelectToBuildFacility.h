#pragma once

#include "client/names.h"
#include "client/ui/panels/SkeinPanel.h"
#include "toolkit/widgets/Loader.h"
#include "toolkit/widgets/Text.h"

#include <functional>

// Stands in place of the commands while the player looks for a place for a new facility.
class PanelSelectToBuildFacility : public SkeinPanel {
public:
    Ref<ui::Text> Name;
    Ref<ui::Text> Des;
    Ref<ui::Loader> Icon;
    void OnCommitClick(ui::Event& event);
    void OnCancelClick(ui::Event& event);

    // Shows the bar. A click on either button hides it again, and then does what it stands for.
    void SetData(int32_t weaponId, std::function<void()> cancelAction, std::function<void()> commitAction);

protected:
    void UpdateView() override;

private:
    void Hide(const std::function<void()>& then);

    int32_t _weaponId = 0;
    std::function<void()> _commitAction, _cancelAction;
};
