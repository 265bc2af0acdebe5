/*
 * A dialog that keeps only the id of its technology, and stops the click event before it closes
 * itself.
 */
#pragma once

#include "client/ui/panels/SkeinPanel.h"
#include "toolkit/widgets/Loader.h"
#include "toolkit/widgets/Text.h"

// A technology of the battlefield that has been researched.
class PanelStudySuccessDialog : public SkeinPanel {
public:
    Ref<ui::Text> GNameText, GDescText;
    Ref<ui::Loader> GIconLoader;
    void OnCloseClick(ui::Event& event)
    {
        event.Stop();
        Close();
    }

    void SetData(int32_t techId);

protected:
    void UpdateView() override;

private:
    // 0 until SetData is called.
    int32_t _techId = 0;
};
