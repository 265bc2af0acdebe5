#pragma once

#include "client/names.h"
#include "client/ui/panels/SkeinPanel.h"
#include "toolkit/widgets/Loader.h"

#include <functional>

namespace qv {
struct CombatExpression;
}

// An emote that is a picture: in the window in which the player chooses one, and over a map object.
class PanelExpressionIconItem : public SkeinPanel {
public:
    Ref<ui::Loader> GIconLoader;

    // Over a map object nothing is called.
    void SetData(const CombatExpression& expression, std::function<void()> click = {}, bool isSelected = false);

protected:
    void Start() override;
    void UpdateView() override;
    const CombatExpression& Expression() const { return *_expressionInfo; }

private:
    const CombatExpression* _expressionInfo = nullptr;
    std::function<void()> _clickCallback;
    bool _isSelected = false;
};
