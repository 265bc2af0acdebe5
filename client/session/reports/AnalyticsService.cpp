#include "client/session/reports/AnalyticsService.h"

namespace {

template <class Service>
struct Current {
    static inline Service none;
    static inline Service* service = &none;
    static void Set(Service* given) { service = given ? given : &none; }
};

}

AnalyticsService& AnalyticsService::Instance()
{
    return *Current<AnalyticsService>::service;
}

void AnalyticsService::Set(AnalyticsService* service)
{
    Current<AnalyticsService>::Set(service);
}

FacebookManager& FacebookManager::Instance()
{
    return *Current<FacebookManager>::service;
}

void FacebookManager::Set(FacebookManager* service)
{
    Current<FacebookManager>::Set(service);
}
