/*
 * Shows newly arrived push messages one after another as notices. The lobby's sync reports how
 * many are new, the manager asks for that many, and the reply fills _notifyQueue, which the
 * UpdateQueue routine empties. One notice is up at a time, held in _cspushMain.
 */
#include "client/chat/messages/PushNotifyManager.h"

#include "client/chat/messages/PanelPushNotifyMain.h"
#include "client/core/ConfigSets.h"
#include "client/core/RoleManager.h"
#include "client/core/texts/Localization.h"
#include "client/session/player/AfterLogin.h"
#include "client/ui/AudioManager.h"
#include "client/ui/panels/SkeinManager.h"
#include "client/ui/waiting/Ask.h"
#include "config/tables/battlefield.h"

#include <algorithm>

static const AfterLogin notices([] { PushNotifyManager::Instance(); });

Ref<PushNotifyManager> PushNotifyManager::Instance()
{
    static Ref<PushNotifyManager> instance;
    return GameUtils::AddRoleManager(instance);
}

void PushNotifyManager::OnCreate()
{
    SocketWorker::AddProtListener<LobbySynPoolRep>(this, &PushNotifyManager::OnLobbySynPoolRes);
    SocketWorker::AddProtListener<LobbyNewPushInfoRep>(this, &PushNotifyManager::OnNewNotifyRes);
}

void PushNotifyManager::OnLobbySynPoolRes(const LobbySynPoolRep::Data& reply)
{
    if (reply.newPushNum > 0) LobbyRequest<LobbyNewPushInfoReq>({.count = reply.newPushNum});
}

// The last one first. Those of a battle follow once the texts of its map are there, the first one first.
void PushNotifyManager::OnNewNotifyRes(const LobbyNewPushInfoRep::Data& reply)
{
    std::vector<Shared<LobbyPushInfo>> ready, later;
    std::vector<const Battlefield*> missing;
    for (auto message = reply.lobbyPushInfoList.rbegin(); message != reply.lobbyPushInfoList.rend(); ++message) {
        const Battlefield* battlefield = Config<TBattlefield>().Get((*message)->battleId);
        const bool isReady = !battlefield || Localization::Instance()->IsMapLoaded(*battlefield);
        (isReady ? ready : later).push_back(*message);
        // Kept in step with later, which gets this same message.
        if (!isReady) missing.push_back(battlefield);
    }
    // The loop ran backwards, so this restores the order of arrival: from a, b, c with b and c
    // waiting, later holds c, b and becomes b, c.
    std::ranges::reverse(later);
    Show(std::move(ready));
    if (!later.empty())
        Localization::Instance()->LoadMaps(std::move(missing), [manager = Ref(this), later] {
            if (!manager) return;
            if (!manager->_cspushMain) return manager->Show(later);
            // What shows keeps its time.
            manager->_notifyQueue.insert(manager->_notifyQueue.end(), later.begin(), later.end());
        });
}

// What is on the screen gives way to what is new.
void PushNotifyManager::Show(std::vector<Shared<LobbyPushInfo>> messages)
{
    if (messages.empty()) return;
    _notifyQueue.insert(_notifyQueue.end(), messages.begin(), messages.end());
    // At most one routine may work on the queue. The new one starts at once with the front entry,
    // and Refresh closes the notice still showing.
    StopRoutines();
    StartRoutine(UpdateQueue());
}

Routine PushNotifyManager::UpdateQueue()
{
    constexpr double NOTIFY_MAX_STAY_TIME = 5;
    while (!_notifyQueue.empty()) {
        // Holds notices back while the loading screen is up.
        co_await Until([] { return !UIManager::Instance()->IsLoadingBkg(); });
        Refresh(_notifyQueue.front());
        _notifyQueue.pop_front();
        AudioManager::Instance()->PlayEffect("menu_message");
        // The slide in isn't taken from the reading time: a slide of 0.5 seconds makes 5.5 in all.
        co_await Seconds(NOTIFY_MAX_STAY_TIME + (_cspushMain ? _cspushMain->GetInAniTimeLength() : 0));
        ClosePopup();
    }
}

void PushNotifyManager::Refresh(const Shared<LobbyPushInfo>& message)
{
    ClosePopup();
    _cspushMain = SkeinManager::OpenPanelByScriptName<PanelPushNotifyMain>(ui::Depth::Notice);
    if (_cspushMain) _cspushMain->SetData(message);
}

void PushNotifyManager::ClosePopup()
{
    if (_cspushMain) _cspushMain->Close();
    // The notice finishes its slide and destroys itself, so the manager can let go at once.
    _cspushMain = nullptr;
}
