/*
 * Turns the result codes in server replies into what the player sees. Start subscribes to the
 * replies, and their handlers pass the code to ShowServerError, where 0 is silent and a lack of
 * gems becomes an offer. The general replies pass through ShowRequestError first, which treats a
 * lost session as a connection error. Watch also enters its reply type in a shared set, from which
 * TellsOf answers whether the code of a reply is shown here.
 */
#include "client/ui/waiting/ErrCodeManager.h"

#include "client/core/Session.h"
#include "client/core/texts/Localization.h"
#include "client/ui/SessionActions.h"
#include "client/ui/boxes/Confirm.h"
#include "client/ui/panels/UIManager.h"
#include "client/ui/waiting/Ask.h"
#include "protocol/messages/client/attack.h"
#include "protocol/messages/client/order.h"
#include "protocol/messages/lobby/policy_notice.h"
#include "protocol/messages/ls/army_building.h"
#include "protocol/messages/ls/army_city.h"
#include "protocol/messages/ls/army_formation.h"
#include "protocol/messages/ls/army_order.h"
#include "toolkit/design/Format.h"

#include <set>

static constexpr int32_t SessionLost = 154;
static constexpr int32_t LackGem = 168;
static constexpr int32_t GemTab = 0;

static std::string KeyOf(int32_t code)
{
    // Widened first, so that no code can overflow the sum. 168 gives "100168".
    return std::to_string(int64_t{code} + 100000);
}

static void OfferGems()
{
    const auto screen = UIManager::Instance();
    Confirm(screen.Get(), KeyOf(LackGem), Localization::Get("PayStore_Tip_LackGem"),
            [screen] { screen->ShowPayStore(GemTab); });
}

void ErrCodeManager::ShowServerError(int32_t code)
{
    if (code == 0) return;
    if (code == LackGem)
        OfferGems();
    else
        Tell(KeyOf(code));
}

void ErrCodeManager::ShowRequestError(int32_t code)
{
    // Only the general replies come this way. The same 154 in a reply registered through Watch
    // goes straight to ShowServerError and shows the text "100154".
    if (code == SessionLost)
        UIManager::Instance()->ShowConnectionError(Localization::GetErrMsg(code));
    else
        ShowServerError(code);
}

static std::set<const qvio::Type*>& Watched()
{
    // The two general replies are in from the start, because Start subscribes to them without
    // Watch. Types are told apart by the address of their TYPE.
    static std::set<const qvio::Type*> types{&RequestRes::Data::TYPE, &LobbyRequestRes::Data::TYPE};
    return types;
}

bool ErrCodeManager::TellsOf(const qvio::Body& reply)
{
    return Watched().contains(&reply.GetType());
}

// The code field is a template argument, so each message gets its own OnReply that reads the right
// member. Messages that don't call it retCode have to name it.
template <class Message, int32_t Message::Data::*code>
void ErrCodeManager::Watch()
{
    Watched().insert(&Message::Data::TYPE);
    SocketWorker::AddProtListener<Message>(this, &ErrCodeManager::OnReply<typename Message::Data, code>);
}

void ErrCodeManager::Start()
{
    Watch<CreateArmyRes>();
    Watch<CreateBuildRes>();
    Watch<OccupyRep, &OccupyRep::Data::code>();
    Watch<AttackToRep>();
    Watch<FollowToRep>();
    Watch<CreateCityRes>();
    Watch<EnterRep, &EnterRep::Data::code>();
    Watch<UnloadRep, &UnloadRep::Data::code>();
    Watch<UnloadToRep, &UnloadToRep::Data::code>();
    Watch<MapFightErrorResult>();
    Watch<MoveFindPathRep>();
    Watch<RequestPosRes, &RequestPosRes::Data::ret>();
    SocketWorker::AddProtListener<RequestRes>(this, &ErrCodeManager::OnResult<RequestRes::Data>);
    SocketWorker::AddProtListener<LobbyRequestRes>(this, &ErrCodeManager::OnResult<LobbyRequestRes::Data>);
    SocketWorker::AddProtListener<RequestPosResBatch>(this, &ErrCodeManager::OnRequestPosResBatch);
    SocketWorker::AddProtListener<MoveToTargetThenActionStateOfOccupy>(this, &ErrCodeManager::OnOccupyOnArrival);
    SocketWorker::AddProtListener<EnterBattleFromLobbyRep>(this, &ErrCodeManager::OnEnterBattle);
}

void ErrCodeManager::OnRequestPosResBatch(const RequestPosResBatch::Data& reply)
{
    // Each code speaks for itself: {0, 168, 5} offers gems and then shows "100005".
    for (int32_t code : reply.retList)
        ShowServerError(code);
}

// The army moves off, and takes the place when it arrives.
void ErrCodeManager::OnOccupyOnArrival(const MoveToTargetThenActionStateOfOccupy::Data& reply)
{
    if (reply.ret != 0) return ShowServerError(reply.ret);
    const std::string text = Localization::Get("Panelcapture_OccupyAlert");
    UIManager::Instance()->ShowErrorMessage(ui::Format(text, {reply.armyName() + "\n", "True"}));
}

void ErrCodeManager::OnEnterBattle(const EnterBattleFromLobbyRep::Data& reply)
{
    if (reply.retCode == 0) return;
    // Done at once and not in the button's callback, so it doesn't depend on the player's answer.
    SocketWorker::Instance()->LeaveBattle();
    // 292 has its own text and button. Another code, such as 326, shows "100326" and leads
    // straight back to the lobby.
    const bool isOver = reply.retCode == BattleOver;
    const std::string text = isOver ? Localization::GetErrMsg(BattleOver) : Localization::Get(KeyOf(reply.retCode));
    Tell("ERROR", text, isOver ? "SETTING_EXIT_BATTLE" : "SETTING_RETURN_LOBBY",
         [this, isOver] { isOver ? LeaveBattleThatIsOver() : SessionActions::Current().ReturnLobby(); });
}

// The lobby first forgets that the role is in a battle.
void ErrCodeManager::LeaveBattleThatIsOver()
{
    // Without battle data there is nothing to name in the request, but the player still returns.
    if (const auto& battle = Session::EnterBattleData)
        LobbyRequest<DeleteRoleDirtyDoingBattleReq>({.battleId = battle->battleId, .sceneId = battle->id});
    // A fixed second after the request, because LobbyRequest hands no reply back to wait for.
    After(1, [] { SessionActions::Current().ReturnLobby(); });
}
