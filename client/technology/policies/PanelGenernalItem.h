/*
 * Declares the tile for a single policy, which its owner fills with SetData and marks with
 * OnSelected.
 */
#pragma once

#include "client/ui/panels/SkeinPanel.h"
#include "toolkit/widgets/Loader.h"
#include "toolkit/widgets/Text.h"

#include <functional>

namespace qv {
struct Policy;
}

// A policy that can be learned.
class PanelGenernalItem : public SkeinPanel {
public:
    Ref<ui::Loader> IconLoader;
    Ref<ui::Text> PointsText;

    using Clicked = std::function<void(int32_t policy)>;
    // Keeps the address of the policy, which must outlive the item, and calls clicked without a
    // test, so it must not be empty.
    void SetData(const Policy& policy, bool isLocked, bool isLearned, Clicked clicked);
    void OnSelected(int32_t policy);

protected:
    void Start() override;
    void UpdateView() override;

private:
    void OnClick(ui::Event& event);

    // Null until SetData; the view, the mark and the click all read it unchecked.
    const Policy* GenernalPolicyData = nullptr;
    bool IsLocked = false;
    bool IsLearned = false;
    Clicked _SelectedActionCallback;
};
