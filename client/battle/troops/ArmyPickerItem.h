#pragma once

#include "client/ui/panels/SkeinPanel.h"
#include "protocol/messages/ls/globallist_army.h"
#include "toolkit/widgets/Loader.h"
#include "toolkit/widgets/Text.h"

#include <functional>

// An army that could go, how far it is away, and in which direction.
class ArmyPickerItem : public SkeinPanel {
public:
    Ref<ui::Text> GNameText, GLevelText, GDistanceText;
    Ref<ui::Loader> GIconLoader, GArrLoader;

    void SetData(const Shared<GroupArmy>& army, const Vector2D& target, std::function<void()> choose);

protected:
    void Start() override;
    void UpdateView() override;
    const GroupArmy& Army() const { return *_army; }

private:
    Shared<GroupArmy> _army;
    Vector2D _targetPos;
    std::function<void()> _choose;
};
