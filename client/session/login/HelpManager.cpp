#include "client/session/login/HelpManager.h"

#include "client/core/Provided.h"
#include "client/core/texts/Localization.h"
#include "client/ui/boxes/Confirm.h"
#include "client/ui/panels/UIManager.h"

HelpManager& HelpManager::Instance()
{
    return Provided<HelpManager>::Get();
}

void HelpManager::Set(HelpManager* desk)
{
    Provided<HelpManager>::Set(desk);
}

void HelpManager::ShowFAQs(const std::string&)
{
    UIManager::Instance()->ShowTextDialog("HELP_QUESTIONS", Localization::Get("SETTINGS_FAQ"));
}

void HelpManager::ShowContactUs()
{
    Tell("HELP_NOT_HERE");
}
