/*
 * Turns text keys into message boxes and short notices, and guards the callbacks that come back.
 * Confirm passes on a yes while its owner lives, and ConfirmLoss puts that question before leaving
 * if something would be lost. The longer Tell opens a box with one answer, the shorter one a
 * floating notice.
 */
#include "client/ui/boxes/Confirm.h"

#include "client/core/texts/Localization.h"
#include "client/ui/panels/UIManager.h"

static std::string TitleOf(const std::string& key)
{
    return key.empty() ? key : Localization::Get(key);
}

void Confirm(Component* owner, const std::string& title, const ui::Argument& text, std::function<void()> yes,
             const ButtonKeys& buttons)
{
    // Must match OpenMessageBox, which reports 0 for the first button and 1 for the second.
    constexpr int32_t Yes = 0;
    UIManager::Instance()->ShowMessageBox(TitleOf(title), text, Localization::Get(buttons.yes),
                                          Localization::Get(buttons.no),
                                          [owner = Ref<Component>(owner), yes = std::move(yes)](int32_t button) {
                                              if (owner && button == Yes) yes();
                                          });
}

void ConfirmLoss(Component* owner, bool isLost, std::function<void()> leave)
{
    // With nothing to lose, leave runs at once, before this returns.
    if (!isLost) return leave();
    Confirm(owner, "WARNING", Localization::Get("UNSAVED_LEAVE"), std::move(leave));
}

void Tell(const std::string& title, const ui::Argument& text, const std::string& button, std::function<void()> read)
{
    UIManager::Instance()->ShowMessageBox(TitleOf(title), text, Localization::Get(button), {},
                                          [read = std::move(read)](int32_t) {
                                              if (read) read();
                                          });
}

void Tell(const std::string& key)
{
    UIManager::Instance()->ShowErrorMessage(Localization::Get(key));
}
