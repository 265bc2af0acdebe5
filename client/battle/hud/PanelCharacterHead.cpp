#include "client/battle/hud/PanelCharacterHead.h"

#include "client/battle/camera/TerrainCamera.h"
#include "client/battle/camera/TouchManager.h"
#include "client/battle/hud/BattleWndManager.h"
#include "client/battle/hud/commands/EngineersQueue.h"
#include "client/battle/hud/commands/PanelCommands.h"
#include "client/battle/hud/commands/PanelSelectToBuildFacility.h"
#include "client/battle/hud/selection/MapObjInfo.h"
#include "client/battle/hud/selection/PanelSelectInfoMain.h"
#include "client/battle/select/Selector.h"
#include "client/core/Localization.h"
#include "client/core/UtilityTools.h"
#include "client/session/BattlefieldSwitches.h"
#include "client/session/Game.h"
#include "client/session/GameManager.h"
#include "client/session/MarqueeManager.h"
#include "client/session/PlayerManager.h"
#include "client/ui/PanelTitleResource.h"
#include "client/ui/PlayerState.h"
#include "client/ui/SkeinManager.h"
#include "client/ui/UIManager.h"
#include "toolkit/Stage.h"

#include <fmt/format.h>

PANEL(PanelCharacterHead,
      nodes(TouchCom, SelectInfo, Cmd, BuildFacilityCom, TitleResourceCom, AnnouncementCom, PickCom, LbTroops,
            LbLeadPoint, LbGangLeaderPoint, BattleTime, PingText),
      clicks(OnCityNavigateClick, OnSelectAllTroopsClick, OnLeaveClick), controllers(color, gangLeadership));

static constexpr int32_t SlowPing = 500;

Ref<PanelCharacterHead> PanelCharacterHead::_instance;

void PanelCharacterHead::OnCreate()
{
    _instance = this;
    Owner().Add<BattleWndManager>();
    Owner().Add<MapObjInfo>();
    Owner().Add<EngineersQueue>();
}

void PanelCharacterHead::Start()
{
    UIManager::Instance()->HideLoadingBkg();
    SkeinManager::AddComponentScript<PanelSelectInfoMain>(SelectInfo);
    _panelCommands = SkeinManager::AddComponentScript<PanelCommands>(Cmd);
    _panelSelectToBuildFacility = SkeinManager::AddComponentScript<PanelSelectToBuildFacility>(BuildFacilityCom);
    SkeinManager::AddComponentScript<PanelTitleResource>(TitleResourceCom)->SetData({}, {GT_MONEY, GT_DIAMOND});
    GameUtils::SynPlayerGem();
    MarqueeManager::Instance()->StartShowPanelMarquee(
        SkeinManager::AddComponentScript<PanelCommonMarquee>(AnnouncementCom));
    TouchManager::Instance()->InitGesture(TouchCom);

    PlayerManager::Instance()->OnSynMainPlayer.Add(this, &PanelCharacterHead::TryUpdateView);
    GameManager::Instance()->OnSynLogicRankData.Add(this, &PanelCharacterHead::TryUpdateView);
    Selector::Instance()->OnBoxChange.Add(this, &PanelCharacterHead::ShowPickBox);
    SocketWorker::Instance()->onShowPingTitle.Add(this, &PanelCharacterHead::ShowPing);
    ShowPing(SocketWorker::Instance()->Ping());
    SetStart();
    SetData();
}

void PanelCharacterHead::OnDestroy()
{
    UIManager::Instance()->RemoveAllPopPanel();
    TouchManager::Instance()->DestroyGesture();
    SkeinManager::RemovePackage("战场主界面");
    SkeinManager::RemovePackage(SkeinManager::Icons);
}

void PanelCharacterHead::UpdateView()
{
    const PlayerInfo& player = PlayerManager::MainPlayer();
    LbTroops->SetText(fmt::format("{}/{}", player._curArmyNum, player._maxArmyNum));
    LbLeadPoint->SetText(fmt::format("{}/{}", player._curLeaderPower, player._maxLeaderPower));
    const int32_t gangPoints = GameUtils::GetGangTotalLeaderPoint();
    LbGangLeaderPoint->SetText(fmt::format("{}/{}", player._curGangLeaderPoint, gangPoints));
    Panel->GetController("gangLeadership")->SetSelectedIndex(gangPoints > 0);
    BattleTime->SetText(UtilityTools::SetTimeText(GameManager::Instance()->RankData().leftTime / 1000));
}

void PanelCharacterHead::ShowPing(int32_t milliseconds)
{
    PingText->SetText(fmt::format("{}ms", milliseconds));
    Panel->GetController("color")->SetSelectedIndex(milliseconds > SlowPing);
}

void PanelCharacterHead::ShowPickBox(const std::optional<std::pair<Vector2, Vector2>>& box)
{
    PickCom->SetVisible(box.has_value());
    if (!box) return;
    const auto& [one, other] = *box;
    const Vector2 low = glm::min(one, other) / ui::Stage::GetScale(),
                  high = glm::max(one, other) / ui::Stage::GetScale();
    PickCom->SetPlace({low.x, ui::Stage::GetSize().y - high.y});
    PickCom->SetSize(high - low);
}

void PanelCharacterHead::OnCityNavigateClick(ui::Event&)
{
    TerrainCamera::Instance()->CityNavigate();
}

void PanelCharacterHead::OnSelectAllTroopsClick(ui::Event&)
{
    Selector::Instance()->SelectAllVisibleTroops();
}

void PanelCharacterHead::OnLeaveClick(ui::Event&)
{
    UIManager::Instance()->ShowMessageBox({}, Localization::Get("BATTLE_LEAVE"),
                                          Localization::Get("SETTING_RETURN_LOBBY"), Localization::Get("MsgBox_Cancel"),
                                          [](int32_t button) {
                                              if (button == 0) Game::ReturnLobby();
                                          });
}

void PanelCharacterHead::ShowCmdPanel(bool isShow)
{
    _panelCommands->ShowCommands(isShow);
}

void PanelCharacterHead::ShowDefaultView()
{
    _panelCommands->ShowDefaultView();
}

void PanelCharacterHead::ResetCmd(const std::vector<const CommandType*>& cmds)
{
    _panelCommands->Reset(cmds);
}

void PanelCharacterHead::ShowCancel(const std::string& info, const std::string& detail, std::function<void()> onCancel)
{
    _panelCommands->ShowCancel(info, detail, std::move(onCancel));
}

void PanelCharacterHead::ShowBuildFacility(int32_t weaponId, std::function<void()> cancelAction,
                                           std::function<void()> commitAction)
{
    _panelSelectToBuildFacility->SetData(weaponId, std::move(cancelAction), std::move(commitAction));
}
