/*
 * Takes a callback through SetData and calls it with the typed name when the player confirms;
 * closing the dialog by its close button calls nothing.
 */
#pragma once

#include "client/ui/panels/SkeinPanel.h"
#include "toolkit/widgets/TextInput.h"

#include <functional>

// Asks for the name of a plan.
class PanelEditorNameDialog : public SkeinPanel {
public:
    Ref<ui::TextInput> GInputNameText;
    void OnCloseClick(ui::Event&) { Close(); }
    void OnConfirmClick(ui::Event& event);

    void SetData(std::function<void(const std::string& name)> callback) { _editorCallback = std::move(callback); }

protected:
    void Start() override;

private:
    void OnChangedName(ui::Event& event);

    // Moved out on confirming, so it serves for one answer.
    std::function<void(const std::string&)> _editorCallback;
};
