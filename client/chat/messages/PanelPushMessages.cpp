/*
 * Holds the rules that the list, its items and the notice at the top share for push messages:
 * group, picture, title, time, and where a look leads. The functions keep no state; they work from
 * the message's type, its parameters and the TPushSwitch table. The group comes first, as the
 * picture follows from it, while titles take the table's text before the keys listed here. HasLook
 * decides whether a message offers a look, and Look carries it out, so the two have to name the
 * same kinds.
 */
#include "client/chat/messages/PanelPushMessages.h"

#include "client/alliance/lobby/PanelLobbyManageGang.h"
#include "client/chat/messages/PanelMessagesMain.h"
#include "client/chat/messages/PushParams.h"
#include "client/core/ConfigSets.h"
#include "client/core/Session.h"
#include "client/core/texts/Localization.h"
#include "client/core/time/UtilityTools.h"
#include "client/session/battlefield/BattleScene.h"
#include "client/session/player/LobbyScreen.h"
#include "client/session/player/PlayerShortcuts.h"
#include "client/ui/PlayerState.h"
#include "client/ui/boxes/Confirm.h"
#include "client/ui/panels/UIManager.h"
#include "config/tables/settings.h"
#include "engine/Log.h"
#include "protocol/messages/common/lobby.h"
#include "protocol/messages/ls/relation.h"
#include "toolkit/design/Format.h"

// Kinds without a title of their own in the config table.
static constexpr std::pair<PushMsgType, const char*> Titles[] = {
    {PushMsgType::PromoteToRoomLeader, "PUSH_MSG_TITLE_PROMOTE_TO_ROOM_LEADER"},
    {PushMsgType::BattleUpdated, "PUSH_MSG_TITLE_BATTLE_UPDATED"},
    {PushMsgType::CenterBuildingDestroyed, "PUSH_MSG_TITLE_CENTER_BUILDING_DESTROYED"},
    {PushMsgType::DeclaredWar, "PUSH_MSG_TITLE_DECLARED_WAR"},
    {PushMsgType::ReinforceApply, "PUSH_MSG_TITLE_REINFORCE_APPLY"},
    {PushMsgType::AllocateWarAwards, "PUSH_MSG_TITLE_ALLOCATE_WAR_AWARDS"},
    {PushMsgType::GangProduceFinished, "PUSH_MSG_TITLE_GANG_PRODUCE_FINISHED"},
    {PushMsgType::AgreeWar, "PUSH_MSG_TITLE_AGREE_WAR"},
    {PushMsgType::GangGift, "PUSH_MSG_TITLE_GANG_GIFT"},
    {PushMsgType::CanEnterBattle, "PUSH_MSG_TITLE_CAN_ENTER_BATTLE"},
    {PushMsgType::BeChallenged, "PUSH_MSG_TITLE_BE_CHALLENGED"},
    {PushMsgType::JoinChallengedBattle, "PUSH_MSG_TITLE_JOIN_CHALLENGED_BATTLE"},
    {PushMsgType::GangBattleOpened, "PUSH_MSG_TITLE_GANG_BATTLE_OPENED"},
    {PushMsgType::BeInvitedToRoom, "PUSH_MSG_TITLE_BE_INVITED_TO_ROOM"},
    {PushMsgType::FriendRequest, "PUSH_MSG_TITLE_FRIEND_REQUEST"},
    {PushMsgType::GangRequest, "PUSH_MSG_TITLE_GANG_REQUEST"},
    {PushMsgType::GangAddPoint, "PUSH_MSG_TITLE_GANG_ADD_POINT"},
    {PushMsgType::GangUpdatePoint, "PUSH_MSG_TITLE_GANG_UPDATE_POINT"},
    {PushMsgType::GangDeletePoint, "PUSH_MSG_TITLE_GANG_DELETE_POINT"},
    {PushMsgType::RefuseFriend, "PUSH_MSG_TITLE_REFUSE_FRIEND"},
    {PushMsgType::RefuseGang, "PUSH_MSG_TITLE_REFUSE_GANG"},
    {PushMsgType::RefuseChallenged, "PUSH_MSG_TITLE_REFUSE_WAR"},
    {PushMsgType::AgreeFriend, "PUSH_MSG_TITLE_AGREE_FRIEND"},
    {PushMsgType::AgreeGang, "PUSH_MSG_TITLE_AGREE_GANG"},
    {PushMsgType::BattleKickOff, "PUSH_MSG_TITLE_BATTLE_KICK_OFF"},
    {PushMsgType::RoomKickOff, "PUSH_MSG_TITLE_ROOM_KICK_OFF"},
    {PushMsgType::BuildUnderAttack, "PUSH_MSG_TITLE_BUILD_UNDER_ATTACK"},
    {PushMsgType::GangBuildUnderAttack, "PUSH_MSG_TITLE_GANG_BUILD_UNDER_ATTACK"},
    {PushMsgType::ArmyUnderAttack, "PUSH_MSG_TITLE_ARMY_UNDER_ATTACK"},
    {PushMsgType::EnemyEnterTerritory, "PUSH_MSG_TITLE_ENEMY_ENTER_TERRITORY"},
    {PushMsgType::EnemyEnterGangTerritory, "PUSH_MSG_TITLE_ENEMY_ENTER_GANG_TERRITORY"},
    {PushMsgType::BuildComplete, "PUSH_MSG_TITLE_BUILD_COMPLETE"},
    {PushMsgType::BuildLevelUp, "PUSH_MSG_TITLE_BUILD_LEVEL_UP"},
    {PushMsgType::GangBuildComplete, "PUSH_MSG_TITLE_GANG_BUILD_COMPLETE"},
    {PushMsgType::GangBuildLevelUp, "PUSH_MSG_TITLE_GANG_BUILD_LEVEL_UP"},
    {PushMsgType::ArmsComplete, "PUSH_MSG_TITLE_ARMS_COMPLETE"},
    {PushMsgType::TransportComplete, "PUSH_MSG_TITLE_TRANSPORT_COMPLETE"},
    {PushMsgType::TransportReceive, "PUSH_MSG_TITLE_TRANSPORT_RECEIVE"},
    {PushMsgType::TransportFailed, "PUSH_MSG_TITLE_TRANSPORT_FAILED"},
    {PushMsgType::MiracleRefresh, "PUSH_MSG_TITLE_MIRACLE_REFRESH"},
    {PushMsgType::RebuildGangCityComplete, "PUSH_MSG_TITLE_REBUILD_GANG_CITY_COMPLETE"},
    {PushMsgType::RebuildGangRelicComplete, "PUSH_MSG_TITLE_REBUILD_GANG_RELIC_COMPLETE"},
    {PushMsgType::CitySupplyDown, "PUSH_MSG_TITLE_CITY_SUPPLY_DOWN"},
    {PushMsgType::ArmySupplyDown, "PUSH_MSG_TITLE_ARMY_SUPPLY_DOWN"},
    {PushMsgType::PlayerOwnNoneCity, "PUSH_MSG_TITLE_PLAYER_OWN_NONE_CITY"},
    {PushMsgType::ReinforceTime, "PUSH_MSG_TITLE_REINFORCE_TIME"},
    {PushMsgType::GangKickOff, "PUSH_MSG_TITLE_GANG_KICK_OFF"},
    {PushMsgType::GangDissolve, "PUSH_MSG_TITLE_GANG_DISSOLVE"},
    {PushMsgType::ReceiveSpoils, "PUSH_MSG_TITLE_RECEIVE_SPOILS"},
    {PushMsgType::BattleClose, "PUSH_MSG_TITLE_BATTLE_CLOSE"},
    {PushMsgType::GangStoreRefresh, "PUSH_MSG_TITLE_GANG_STORE_REFRESH"},
    {PushMsgType::BattleDipAllianceReq, "PUSH_MSG_TITLE_BATTLE_DIP_ALLIANCE_REQ"},
    {PushMsgType::BattleDipNeutralityReq, "PUSH_MSG_TITLE_BATTLE_DIP_NEUTRALITY_REQ"},
    {PushMsgType::GangMemberPrivateChat, "PUSH_MSG_TITLE_GANG_MEMBER_PRIVATE_CHAT"},
    {PushMsgType::GangMail, "PUSH_MSG_TITLE_GANG_MAIL"},
    {PushMsgType::SpecialBossAppear, "PUSH_MSG_TITLE_SPECIAL_BOSS_APPEAR"},
    {PushMsgType::PlayerGetSpecialReward, "PUSH_MSG_TITLE_GET_SPECIAL_REWARD"},
    {PushMsgType::TowardWinMoveOn, "PUSH_MSG_TITLE_TOWARD_WIN_MOVE_ON"},
    {PushMsgType::CleanOutSoon, "PUSH_MSG_TITLE_CLEAN_OUT"},
    {PushMsgType::PersonalDiplomaticRequest, "PUSH_MSG_PERSONAL_DIPLOMATIC_REQUEST"},
    {PushMsgType::PersonalRelationWar, "PUSH_MSG_TITLE_PERSONAL_RELATION_WAR"},
    {PushMsgType::SendBirdInviteIntoGroup, "PUSH_MSG_INVITE_GROPU_REQUEST"},
    {PushMsgType::BuildUnderAttackByNpc, "PUSH_MSG_TITLE_BUILD_UNDER_ATTACK_NPC"},
    {PushMsgType::ArmyUnderAttackByNpc, "PUSH_MSG_TITLE_ARMY_UNDER_ATTACK_NPC"},
};

// The table is keyed by the number of the type, so ReinforceApply finds row 5. Types without a row
// give null, which callers have to expect.
static const PushSwitch* FindKind(PushMsgType type)
{
    return Config<TPushSwitch>().Get(static_cast<int32_t>(type));
}

// Sorts a type by the sysMail column of its row. A 2 gives Battle; a 6 is GangEnemy and lands in
// Other; a missing row counts as 0, which is None, and lands in Other as well. So neither None nor
// GangEnemy ever comes out.
PushMsgGroup PanelPushMessages::GetMsgGroup(PushMsgType type)
{
    const PushSwitch* kind = FindKind(type);
    // An unknown type is logged but still shown, so a message of a kind that the table lacks
    // doesn't vanish from the list.
    if (!kind) engine::Log::Info("GetMsgGroup error {}", static_cast<int32_t>(type));
    const auto group = static_cast<PushMsgGroup>(kind ? kind->sysMail : 0);
    // Enemies of the alliance have a page of their own.
    return group < PushMsgGroup::Lobby || group == PushMsgGroup::GangEnemy ? PushMsgGroup::Other : group;
}

// The picture belongs to the group and not to the single kind, so moving a kind to another group
// in the table changes its picture too.
std::string PanelPushMessages::GetMsgSpriteName(PushMsgType type)
{
    switch (GetMsgGroup(type)) {
    case PushMsgGroup::Lobby:
        return "push_pve";
    case PushMsgGroup::Battle:
        return "push_battle";
    case PushMsgGroup::Gang:
        return "push_gang";
    case PushMsgGroup::Other:
        return "push_social";
    case PushMsgGroup::System:
        return "icon_push_system";
    case PushMsgGroup::Affaris:
        return "push_build";
    // Reached by table numbers above Affaris, which GetMsgGroup passes through unchanged.
    default:
        return "img_err";
    }
}

// Looks in two places. A description in the config table wins and is returned as it is; otherwise
// the key from Titles is looked up in the player's language. A type found in neither, such as
// AgreePersonalRelation without a description, gets an empty title.
std::string PanelPushMessages::GetTitle(PushMsgType type)
{
    if (const PushSwitch* kind = FindKind(type); kind && !kind->description().empty()) return kind->description();
    // Compares the first half of each pair with the type. The search goes entry by entry, so the
    // order of Titles doesn't matter as long as no type stands there twice.
    const auto title = std::ranges::find(Titles, type, &std::pair<PushMsgType, const char*>::first);
    return title == std::end(Titles) ? "" : Localization::Get(title->second);
}

// Prefer this overload when the message is at hand: four kinds need its parameters for their title
// and skip the config table altogether. The others fall through to the overload by type.
std::string PanelPushMessages::GetTitle(const LobbyPushInfo& message)
{
    const auto type = static_cast<PushMsgType>(message.type);
    switch (type) {
    case PushMsgType::GangMemberPrivateChat:
        // This text has a place for the sender's name, unlike the plain title of the same kind in
        // Titles.
        return ui::Format(Localization::Get("PUSH_MSG_TITLE_GANG_MEMBER_PRIVATE_CHAT2"),
                          {PushParams::Parse(message._paramObj).fromRoleName});
    case PushMsgType::PersonalDiplomaticRequest:
    case PushMsgType::AgreePersonalRelation:
    case PushMsgType::RefusePersonalRelation:
        // A request and both replies to it share their titles, which name the relation asked for
        // and not the outcome. A relation other than these three gives an empty title.
        switch (PushParams::Parse(message._paramObj).personalRelationType) {
        case ResponseRelation::ToEnemy:
            return Localization::Get("PUSH_MSG_TITLE_PERSONAL_RELATION_WAR");
        case ResponseRelation::ToFriend:
            return Localization::Get("PUSH_MSG_TITLE_PERSONAL_RELATION_ALLIANCE");
        case ResponseRelation::ToNeutral:
            return Localization::Get("PUSH_MSG_TITLE_PERSONAL_RELATION_MIDDLE");
        default:
            return "";
        }
    default:
        return GetTitle(type);
    }
}

std::string PanelPushMessages::GetTime(const LobbyPushInfo& message)
{
    // Shows the server's time and not that of the device, cut to the minute: 21:05:59 reads 21:05.
    return ui::Format("{0:yyyy-MM-dd HH:mm}", {ui::Moment{UtilityTools::UtcToServerTime(message.time)}});
}

// --- To what it tells of

static bool IsBattleEvent(PushMsgType type)
{
    // The range leans on the order of PushMsgType: it runs from 27 to 44. PlayerOwnNoneCity (45)
    // is left out, and ReinforceTime (46) is added by hand. A kind put between the two ends would
    // become a battle event without further notice.
    return (type >= PushMsgType::BuildUnderAttack && type <= PushMsgType::ArmySupplyDown) ||
           type == PushMsgType::ReinforceTime;
}

// Has to agree with the branches of Look. A kind named here but not there would offer a look that
// does nothing.
bool PanelPushMessages::HasLook(PushMsgType type)
{
    return IsBattleEvent(type) || type == PushMsgType::ReinforceApply || type == PushMsgType::GangGift ||
           type == PushMsgType::ReceiveSpoils;
}

// Inside a battle the view moves to the place, provided the message is about that same battle.
// From the lobby the player is taken back into the battle instead, and the message's position
// isn't used.
static void LookAtBattle(const LobbyPushInfo& message)
{
    const auto battle = static_cast<int32_t>(PushParams::Parse(message._paramObj).battleInstanceId);
    if (GameUtils::IsInBattle()) {
        // A position means something only on its own map, so a message from another battle ends
        // with a notice and the view stays where it is.
        if (Session::EnterBattleData->id != battle) return Tell("PUSH_MSG_ERROR_2");
        BattleScene::Current().LookAtLogicPos(message.pos);
    } else if (const auto lobby = LobbyScreen::Current()) {
        lobby->ReturnBattleByInstanceID(battle);
    }
}

void PanelPushMessages::Look(const LobbyPushInfo& message)
{
    const auto type = static_cast<PushMsgType>(message.type);
    const auto manager = UIManager::Instance();
    if (type == PushMsgType::ReinforceApply) {
        GameUtils::OpenGangManagePanel();
        // The panel may not be among the popups after the call above; then the jump to the tab is
        // skipped.
        if (const auto gang = manager->FindPopup<PanelLobbyManageGang>())
            gang->JumpTab(PanelLobbyManageGang::GangBattle);
    } else if (type == PushMsgType::GangGift) {
        // The message centre stays open here, as the gift is looked at on its own mail tab.
        PanelMessagesMain::Open(EMessageTab::e_mail);
    } else if (type == PushMsgType::ReceiveSpoils) {
        // Checked before the message centre is closed, so a refused look leaves the player where
        // they were.
        if (GameUtils::IsInBattle()) return Tell("PUSH_MSG_ERROR_1");
        manager->RemovePopupPanel<PanelMessagesMain>();
        manager->OpenPanel("PanelBagMain");
    } else if (IsBattleEvent(type)) {
        // The centre closes first so that it doesn't cover the map. This happens even if
        // LookAtBattle then finds that the message belongs to another battle.
        manager->RemovePopupPanel<PanelMessagesMain>();
        LookAtBattle(message);
    }
}
