#pragma once

#include "client/battle/hud/selection/PickInfoGroup.h"
#include "client/ui/panels/SkeinPanel.h"
#include "toolkit/widgets/Loader.h"
#include "toolkit/widgets/ProgressBar.h"
#include "toolkit/widgets/Text.h"

// One kind of the selected objects, or one of them. A tap selects it alone, a swipe takes it out.
class PanelMultipleChoiceItem : public SkeinPanel {
public:
    Ref<ui::Loader> IconLoader, GBossIconLoader;
    Ref<ui::Text> NumberText, GLevelText;
    Ref<ui::ProgressBar> GHPBar;

    void SetData(const PickInfoGroup& group);

protected:
    void OnEnable() override;
    void Start() override;
    void UpdateView() override;

private:
    void OnMultiItemClick(ui::Event& event);
    void OnSwipe(ui::Event& event);
    Routine FollowActors();
    void DrawState();

    PickInfoGroup _pickInfoGroup;
    Vector2 _touched{}; // where a swipe begins
};
