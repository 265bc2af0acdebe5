/*
 * Fills in the speaker and steps through a dialogue.
 */
#include "client/session/guide/StoryDialogue.h"

#include "client/ui/panels/ShowIcon.h"

void StoryDialogue::ShowSpeaker(const std::string& portrait, const std::string& name, const std::string& text)
{
    ShowIcon(LeftIcon, portrait, "新手");
    RoleNameText->SetText(name);
    ContentText->SetText(text);
}

void StoryDialogue::OnNextClick(ui::Event&)
{
    if (ShowDialogue(++_subStepIndex)) return;
    const auto closed = std::exchange(_closeCallback, nullptr);
    Close();
    if (closed) closed();
}
