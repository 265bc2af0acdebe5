#include "client/ui/boxes/Confirm.h"

#include "client/core/texts/Localization.h"
#include "client/ui/panels/UIManager.h"

void Confirm(Component* owner, const std::string& title, const ui::Argument& text, std::function<void()> yes)
{
    constexpr int32_t Yes = 0;
    UIManager::Instance()->ShowMessageBox(title.empty() ? title : Localization::Get(title), text,
                                          Localization::Get("MsgBox_OK"), Localization::Get("MsgBox_Cancel"),
                                          [owner = Ref<Component>(owner), yes = std::move(yes)](int32_t button) {
                                              if (owner && button == Yes) yes();
                                          });
}

void Tell(const std::string& key)
{
    UIManager::Instance()->ShowErrorMessage(Localization::Get(key));
}
