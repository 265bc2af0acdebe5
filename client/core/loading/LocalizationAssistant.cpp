#include "client/core/loading/LocalizationAssistant.h"

#include "client/core/ConfigSets.h"
#include "client/core/Manager.h"
#include "client/core/Session.h"
#include "client/core/network/SocketWorker.h"
#include "client/core/texts/Localization.h"
#include "config/tables/battlefield.h"
#include "engine/Log.h"
#include "protocol/messages/lobby/login.h"
#include "protocol/messages/lobby/role.h"

Ref<LocalizationAssistant> LocalizationAssistant::Instance()
{
    static Ref<LocalizationAssistant> instance;
    return GameUtils::AddManager(instance);
}

Routine LocalizationAssistant::LoadAllMapVersions()
{
    return SocketWorker::Instance()->SendWWWProtocol<AllMapVersionReq>(
        {}, NetChannelType::Lobby,
        [self = Ref<LocalizationAssistant>(this)](const qvio::Body& reply, const std::string& error) {
            if (self) self->OnAllMapVersionRep(reply, error);
        });
}

void LocalizationAssistant::OnAllMapVersionRep(const qvio::Body& reply, const std::string& error)
{
    _errLoadAllMap = error;
    if (!error.empty()) return;
    const auto versions = reply.As<AllMapVersionRep>();
    if (!versions) {
        _errLoadAllMap = fmt::format("The lobby answered with {}", reply.GetType().name);
        return;
    }
    const auto& battlefields = Config<TBattlefield>();
    Localization::MapUrls urls;
    for (const auto& [battlefield, url] : versions->versions)
        if (battlefields.Get(battlefield)) urls[battlefield] = url;
    Log::Info("texts of {} battlefields are known", urls.size());
    Localization::Instance()->SetAllMapVersion(std::move(urls));
}

void LocalizationAssistant::OnLoginOk()
{
    if (std::exchange(_hasSynLanguageOnLoginOk, true)) return;
    SocketWorker::Instance()->SendHttpProtocol<LobbySaveLanguageReq>(
        {.roleId = Session::RoleId(),
         ._sessionId = Session::SessionId,
         ._language = std::string(NameOf(Localization::CurLanguage()))});
}
