/*
 * Passes both services' Instance and Set on to Provided, which holds one current object for each
 * type, so callers needn't know which build supplies it.
 */
#include "client/session/reports/AnalyticsService.h"

#include "client/core/Provided.h"

AnalyticsService& AnalyticsService::Instance()
{
    return Provided<AnalyticsService>::Get();
}

void AnalyticsService::Set(AnalyticsService* service)
{
    Provided<AnalyticsService>::Set(service);
}

FacebookManager& FacebookManager::Instance()
{
    return Provided<FacebookManager>::Get();
}

void FacebookManager::Set(FacebookManager* service)
{
    Provided<FacebookManager>::Set(service);
}
