#include "client/session/login/HelpManager.h"

#include "client/core/Provided.h"
#include "client/ui/boxes/Confirm.h"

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
    Tell("HELP_NOT_HERE");
}
