#include "client/ui/waiting/ConnectionTrouble.h"

#include "client/core/Session.h"
#include "client/core/network/SocketWorker.h"
#include "client/core/texts/Localization.h"
#include "client/ui/PlayerState.h"
#include "client/ui/SessionActions.h"
#include "client/ui/boxes/PanelConsumeDialog.h"
#include "client/ui/panels/UIManager.h"
#include "client/ui/waiting/Ask.h"
#include "engine/Clock.h"
#include "engine/device/Preferences.h"

#include <algorithm>

Ref<ConnectionTrouble> ConnectionTrouble::instance;

static std::string Text(const char* key)
{
    return Localization::Get(key);
}

void ConnectionTrouble::OnCreate()
{
    instance = this;
}

void ConnectionTrouble::LateUpdate()
{
    TellTooLong(Waiting::EndOverdue(UIManager::Instance()->IsShowBg()));
}

// Over everything that waits: it tells why.
static Ref<PanelConsumeDialog> Tell(const char* title, const std::string& text, const std::string& first,
                                    const std::string& second, UIManager::MessageBoxDelegate close)
{
    const auto box = UIManager::Instance()->OpenMessageBox(Text(title), text, first, second, std::move(close));
    if (box) box->Owner().Get<ui::Host>()->SetDepth(ui::Depth::Loading);
    return box;
}

// --- The connection

void UIManager::ShowConnectionError(const std::string& key)
{
    ConnectionTrouble::Instance()->Show(key);
}

void UIManager::OnReConnectInBattle()
{
    ConnectionTrouble::Instance()->ReConnect();
}

void ConnectionTrouble::Show(const std::string& key)
{
    if (_toldConnectionError) return;
    // Nothing else is waited for, and nothing may cover what the player has to read.
    const auto ended = Waiting::EndAll();
    if (std::ranges::count(ended, UIWaitingEndType::EnterBattle, &Waiting::TooLong::type) > 0)
        return EndBattleEntry(key);
    if (Session::Battle) {
        const std::string second = OffersReLogin() ? Text("SETTING_RELOGIN") : "";
        const auto answer = [](int32_t index) {
            index == 0 ? UIManager::Instance()->OnReConnectInBattle() : SessionActions::Current().Reload();
        };
        const auto box = Tell("ERROR", Localization::Get(key), Text("CONNECTING_AGAIN"), second, answer);
        if (!box) return;
        _toldConnectionError = &box->Owner();
    } else {
        _toldConnectionError = Object::Make("ConnectionError"); // ends with the scene
        SessionActions::Current().Reload(Text("WARNING"), Localization::Get(key), Text("CONNECTING_AGAIN"));
    }
}

// At the fourth error within half a minute.
bool ConnectionTrouble::OffersReLogin()
{
    constexpr double Window = 30;
    const double now = Clock::RealNow();
    if (now - _ConnectionStartTime > Window) _ConnectionErrorCount = 0;
    if (_ConnectionErrorCount == 0) _ConnectionStartTime = now;
    _ConnectionErrorCount = (_ConnectionErrorCount + 1) % 4;
    return _ConnectionErrorCount == 0;
}

void ConnectionTrouble::ReConnect()
{
    _toldConnectionError = nullptr;
    _coroutineReConnect.Stop();
    _coroutineReConnect = StartRoutine(SessionActions::Current().ReLogin());
}

// --- A wait that takes too long

// Once for all that ended together.
void ConnectionTrouble::TellTooLong(const std::vector<Waiting::TooLong>& ended)
{
    const auto find = [&](UIWaitingEndType type) {
        const auto found = std::ranges::find(ended, type, &Waiting::TooLong::type);
        return found == ended.end() ? nullptr : &*found;
    };
    if (const auto* login = find(UIWaitingEndType::Login)) Show(login->key);
    if (const auto* entry = find(UIWaitingEndType::EnterBattle)) EndBattleEntry(entry->key);
    if (find(UIWaitingEndType::Close)) OnSilence(true);
}

// The lobby can ask for a report about a battle that can't be reached.
void ConnectionTrouble::EndBattleEntry(const std::string& key)
{
    const auto& login = Session::RoleData;
    const int32_t battle = Session::EnterBattleData ? Session::EnterBattleData->id : 0;
    const std::string counter = "TRY_CONNECT_NUM_" + std::to_string(battle);
    const int64_t tries = Preferences::GetInt(counter) + 1;
    if (login && login->isRestart == 1 && tries == login->timeoutRetrys)
        OfferReport();
    else
        Show(key);
    Preferences::SetInt(counter, tries);
}

void ConnectionTrouble::OfferReport()
{
    const auto answer = [](int32_t index) {
        const auto& battle = Session::EnterBattleData;
        if (index == 0 && battle)
            SocketWorker::Instance()->SendHttpProtocol<EnterBattleTimeoutReq>({.roleId = battle->roleId,
                                                                               ._sessionId = Session::SessionId,
                                                                               .sceneId = battle->id,
                                                                               ._battleServer = battle->_ip});
        SessionActions::Current().Reload();
    };
    Tell("WARNING", Text("ReportTip"), Text("CHAT_SEND_BTN"), Text("MESSAGEBOX_NO"), answer);
}

// --- A request without an answer

void UIManager::OnSilence(bool isTold)
{
    if (const auto trouble = ConnectionTrouble::Instance()) trouble->OnSilence(isTold);
}

void ConnectionTrouble::OnSilence(bool isTold)
{
    const bool isKnown =
        _toldConnectionError || Waiting::IsForEntry() || _toldSilence || UIManager::Instance()->IsShowBg();
    if (isTold && !isKnown) _toldSilence = Tell("WARNING", Text("CONNECTING_BUSY"), Text("MESSAGEBOX_YES"), {}, {});
    if (!_askingAgain.IsRunning()) _askingAgain = StartRoutine(AskAgain());
}

// What is never answered is not asked for without end, nor what follows from an answer: that is silent somewhat later.
Routine ConnectionTrouble::AskAgain()
{
    constexpr double Pause = 40;
    co_await Until([this] {
        return !_toldConnectionError && !_toldSilence && !Waiting::IsForEntry() && !UIManager::Instance()->IsShowBg();
    });
    PlayerState::Current().RequestPurse();
    ::AskAgain();
    co_await Seconds(Pause);
}
