/*
 * Passes the typed name to the callback on a click or on submit from the input, and keeps the
 * Enter_IsEmpty page in step with the text.
 */
#include "client/officers/PanelEditorNameDialog.h"

PANEL(PanelEditorNameDialog, nodes(GInputNameText), clicks(OnCloseClick, OnConfirmClick), controllers(Enter_IsEmpty));

void PanelEditorNameDialog::Start()
{
    GInputNameText->onChange.Add(this, &PanelEditorNameDialog::OnChangedName);
    GInputNameText->onSubmit.Add(this, &PanelEditorNameDialog::OnConfirmClick);
    SetPage("Enter_IsEmpty", GInputNameText->GetText().empty());
    SetStart();
}

void PanelEditorNameDialog::OnChangedName(ui::Event&)
{
    SetPage("Enter_IsEmpty", GInputNameText->GetText().empty());
}

void PanelEditorNameDialog::OnConfirmClick(ui::Event&)
{
    // The callback and the name are taken out before Close, so the call needs nothing from a
    // closed dialog. An empty name is passed on too; the receiver has to deal with it.
    const auto named = std::move(_editorCallback);
    const std::string name = GInputNameText->GetText();
    Close();
    named(name);
}
