/*
 * Shows a long text either as rich text or in an input field, depending on the flag given to
 * SetData.
 */
#include "client/ui/boxes/PanelTextDialog.h"

#include "client/core/texts/Localization.h"
#include "client/ui/panels/FitHeight.h"
#include "client/ui/panels/UIManager.h"

PANEL(PanelTextDialog, nodes(TitleText, ContentText, GEditorText), clicks(OnCloseClick), controllers(inputBox_show));

void PanelTextDialog::SetData(const std::string& title, const std::string& content, bool isEditor)
{
    _title = title;
    _content = content;
    _isShowEditor = isEditor;
    SkeinPanel::SetData();
}

void PanelTextDialog::Start()
{
    // Remembered before UpdateView can fit the panel to a text, so that later fits still have the
    // designed height as their limit.
    _highest = Panel->GetHeight();
    SetStart();
}

void PanelTextDialog::UpdateView()
{
    if (!_title.empty()) TitleText->SetText(_title);
    Panel->GetController("inputBox_show")->SetSelectedIndex(_isShowEditor);
    const ui::Marked text{Localization::Get(_content)};
    // The editor leaves the rich text empty and isn't fitted to the height of its content.
    ContentText->SetText(_isShowEditor ? ui::Marked() : text);
    GEditorText->SetText(text.text);
    if (!_isShowEditor) FitHeight(Panel, ContentText->GetParent(), _highest);
}

void UIManager::ShowTextDialog(const std::string& content, const std::string& title, bool isEditor)
{
    if (const auto dialog = AddPopupPanel<PanelTextDialog>()) dialog->SetData(title, content, isEditor);
}
