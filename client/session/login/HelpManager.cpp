/*
 * Gives out and replaces the one shared help desk through Provided.
 */
#include "client/session/login/HelpManager.h"

#include "client/core/Provided.h"

HelpManager& HelpManager::Instance()
{
    return Provided<HelpManager>::Get();
}

void HelpManager::Set(HelpManager* desk)
{
    Provided<HelpManager>::Set(desk);
}
