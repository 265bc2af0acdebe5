#pragma once

#include "client/ui/panels/SkeinPanel.h"
#include "toolkit/widgets/TextInput.h"

// The player gives his role another name.
class PanelChangeRoleName : public SkeinPanel {
public:
    Ref<ui::TextInput> Input;
    void OnConfirmClick(ui::Event& event);
    void OnCloseClick(ui::Event&) { Close(); }

    using ChangeNameCallBack = std::function<void(const std::string& name)>;
    // Called when the name is in force, everywhere in the client.
    void SetData(ChangeNameCallBack callback);

protected:
    void Start() override;

private:
    ChangeNameCallBack _callback;
};
