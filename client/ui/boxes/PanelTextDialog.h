#pragma once

#include "client/ui/panels/SkeinPanel.h"
#include "toolkit/widgets/RichText.h"
#include "toolkit/widgets/TextInput.h"

// A long text, such as the rules behind a help button. Opened by UIManager::ShowTextDialog.
class PanelTextDialog : public SkeinPanel {
public:
    Ref<ui::Text> TitleText;
    Ref<ui::RichText> ContentText;
    Ref<ui::TextInput> GEditorText;
    void OnCloseClick(ui::Event&) { Close(); }

    // The content may be a key. In an editor its text can be selected and changed.
    void SetData(const std::string& title, const std::string& content, bool isEditor = false);

protected:
    void Start() override;
    void UpdateView() override;

private:
    std::string _title;
    std::string _content;
    bool _isShowEditor = false;
    float _highest = 0; // as designed
};
