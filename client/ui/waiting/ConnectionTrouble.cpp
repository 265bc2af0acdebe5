// What the player is told when the servers don't answer, and the way back.
#include "client/core/Session.h"
#include "client/core/network/SocketWorker.h"
#include "client/core/texts/Localization.h"
#include "client/ui/PlayerState.h"
#include "client/ui/SessionActions.h"
#include "client/ui/boxes/PanelConsumeDialog.h"
#include "client/ui/panels/UIManager.h"
#include "client/ui/waiting/Ask.h"
#include "client/ui/waiting/Waiting.h"
#include "engine/Clock.h"
#include "engine/device/Preferences.h"

#include <algorithm>

static std::string Text(const char* key)
{
    return Localization::Get(key);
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
    if (_toldConnectionError) return;
    // Nothing else is waited for, and nothing may cover what the player has to read.
    Waiting::EndAll();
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
bool UIManager::OffersReLogin()
{
    constexpr double Window = 30;
    const double now = Clock::RealNow();
    if (now - _ConnectionStartTime > Window) _ConnectionErrorCount = 0;
    if (_ConnectionErrorCount == 0) _ConnectionStartTime = now;
    _ConnectionErrorCount = (_ConnectionErrorCount + 1) % 4;
    return _ConnectionErrorCount == 0;
}

void UIManager::OnReConnectInBattle()
{
    _toldConnectionError = nullptr;
    _askingAgain.Stop(); // what was just asked for may have changed meanwhile
    _coroutineReConnect.Stop();
    _coroutineReConnect = StartRoutine(SessionActions::Current().ReLogin());
}

// --- A wait that takes too long

// Once for all that ended together.
void UIManager::TellTooLong()
{
    const auto ended = Waiting::EndOverdue(IsShowBg());
    const auto find = [&](UIWaitingEndType type) {
        const auto found = std::ranges::find(ended, type, &Waiting::TooLong::type);
        return found == ended.end() ? nullptr : &*found;
    };
    if (const auto* login = find(UIWaitingEndType::Login)) ShowConnectionError(login->key);
    if (const auto* entry = find(UIWaitingEndType::EnterBattle)) EndBattleEntry(entry->key);
    if (find(UIWaitingEndType::Close)) OnSilence(true);
}

// The lobby can ask for a report about a battle that can't be reached.
static void OfferReport()
{
    const auto answer = [](int32_t index) {
        const auto& battle = Session::EnterBattleData;
        if (index == 0 && battle)
            LobbyRequest<EnterBattleTimeoutReq>({.sceneId = battle->id, ._battleServer = battle->_ip});
        SessionActions::Current().Reload();
    };
    Tell("WARNING", Text("ReportTip"), Text("CHAT_SEND_BTN"), Text("MESSAGEBOX_NO"), answer);
}

void UIManager::EndBattleEntry(const std::string& key)
{
    const auto& login = Session::RoleData;
    const int32_t battle = Session::EnterBattleData ? Session::EnterBattleData->id : 0;
    const std::string counter = "TRY_CONNECT_NUM_" + std::to_string(battle);
    const int64_t tries = Preferences::GetInt(counter) + 1;
    if (login && login->isRestart == 1 && tries == login->timeoutRetrys)
        OfferReport();
    else
        ShowConnectionError(key);
    Preferences::SetInt(counter, tries);
}

// --- A request without an answer

bool UIManager::IsInTrouble() const
{
    return _toldConnectionError || _toldSilence || Waiting::IsForEntry() || IsShowBg();
}

bool UIManager::OnSilence(bool isTold)
{
    if (isTold && !IsInTrouble())
        _toldSilence = Tell("WARNING", Text("CONNECTING_BUSY"), Text("MESSAGEBOX_YES"), {}, {});
    if (!_askingAgain.IsRunning()) _askingAgain = StartRoutine(AskAgain());
    return !_hasAskedAgain;
}

// Not without end where nothing is ever answered: a question that is lost during the pause is given up.
Routine UIManager::AskAgain()
{
    constexpr double Pause = 40;
    _hasAskedAgain = false;
    co_await Until([this] { return !IsInTrouble(); });
    PlayerState::Current().RequestPurse();
    ::AskAgain();
    _hasAskedAgain = true;
    co_await Seconds(Pause);
}
