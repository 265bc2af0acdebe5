#include "client/session/login/HelpManager.h"

#include "client/core/texts/Localization.h"
#include "client/ui/panels/UIManager.h"

static HelpManager none;
static HelpManager* current = &none;

HelpManager& HelpManager::Instance()
{
    return *current;
}

void HelpManager::Set(HelpManager* desk)
{
    current = desk ? desk : &none;
}

void HelpManager::ShowFAQs(const std::string&)
{
    UIManager::Instance()->ShowErrorMessage(Localization::Get("HELP_NOT_HERE"));
}
