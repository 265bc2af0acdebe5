/*
 * Answers the questions of windows that don't care which scene they are in. Each function asks
 * whether a battle is running and then turns to the battle's player and screen or to the lobby's
 * data and screen. The setters write the amount into the scene's own copy first and raise
 * PurseChanged afterwards, so that listeners read the new number.
 */
#include "client/session/player/PlayerShortcuts.h"

#include "client/core/Session.h"
#include "client/core/SystemInfoConfig.h"
#include "client/session/battlefield/BattleScene.h"
#include "client/session/player/LobbyScreen.h"
#include "client/session/player/PlayerManager.h"
#include "client/ui/PlayerState.h"
#include "client/ui/panels/SkeinManager.h"
#include "client/ui/panels/UIManager.h"
#include "config/tables/Lists.h"
#include "engine/Log.h"
#include "protocol/messages/common/kinds.h"
#include "toolkit/stage/Container.h"

int64_t GameUtils::GangId()
{
    if (IsInBattle()) return PlayerManager::MainPlayer()._ganId;
    // Outside a battle the id comes from the entry data, which may not be there yet; 0 then means
    // no alliance.
    return Session::EnterBattleData ? Session::EnterBattleData->gangId : 0;
}

void GameUtils::OpenGangManagePanel()
{
    const auto manager = UIManager::Instance();
    if (!HaveGang()) return manager->OpenPanel("PanelJoinGangDialog");
    manager->OpenPanel(IsInBattle() ? "PanelManageGang" : "PanelLobbyManageGang", GangId());
}

std::string GameUtils::BadgeIcon(const std::string& badge)
{
    // An empty name is ruled out before the icons are asked.
    const bool isThere = !badge.empty() && SkeinManager::HasIcon(badge);
    return isThere ? SkeinManager::GetLocalUrl(SkeinManager::Icons, badge) : "flag";
}

int32_t GameUtils::Money()
{
    const PlayerState::Purse purse = PlayerState::Current().GetPurse();
    // In a battle these are two different amounts: money is the battle's, gold the lobby's.
    return IsInBattle() ? purse.money : purse.gold;
}

void GameUtils::SetGemNum(int32_t count)
{
    // GetPurse reads RoleData in the lobby and the battle's player in a battle, so each scene has
    // its own place to write to.
    if (IsInLobby() && Session::RoleData) Session::RoleData->gem = count;
    if (IsInBattle()) PlayerManager::MainPlayer().setDiamond(count);
    PlayerState::PurseChanged().Raise();
}

void GameUtils::SetCrystalNum(int32_t count)
{
    if (IsInLobby() && Session::RoleData) Session::RoleData->crystal = count;
    if (IsInBattle()) PlayerManager::MainPlayer()._crystal = count;
    PlayerState::PurseChanged().Raise();
}

// Empty outside a battle, which sends ShowMainUI and ShowBlur on to the lobby's screen. When that
// is missing too, they do nothing.
static Ref<ui::Container> BattleScreen()
{
    return GameUtils::IsInBattle() ? BattleScene::Current().MainScreen() : Ref<ui::Container>();
}

void GameUtils::ShowMainUI(bool isShow)
{
    if (const auto screen = BattleScreen())
        screen->SetVisible(isShow);
    else if (const auto lobby = LobbyScreen::Current())
        lobby->Show(isShow);
}

void GameUtils::ShowBlur(bool isShow)
{
    if (const auto screen = BattleScreen())
        screen->SetFilter(isShow ? ui::Filter{.blur = BLUR_SIZE} : ui::Filter{});
    else if (const auto lobby = LobbyScreen::Current())
        lobby->SetBlurFilterSize(isShow ? BLUR_SIZE : 0);
}

bool GameUtils::CanChangeGangMarking(int32_t duty)
{
    return duty == GangDuty::Chief || duty == GangDuty::DeputyChief;
}

void GameUtils::SetCutountMode(const std::string& message)
{
    Log::Info("isCutountMode  msg: {}", message);
    // Text that isn't a number counts as 0 and leaves the known width as it was. On a wide screen
    // "80" sets 80.
    const int32_t width = config::ReadInt(message).value_or(0);
    if (width > 0 && UIManager::isWideScreen()) SystemInfoConfig::bandgWidthSize = width;
}
