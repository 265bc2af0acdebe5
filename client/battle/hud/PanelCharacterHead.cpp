/*
 * Runs the battle screen: it fills the containers of the layout with panels of their own, ties
 * them to touch, selection and marks, and asks the server about votes, tech trees and the daily
 * reward. The controller "state" holds which page is open. SetState turns it, and OnStateChanged
 * then tidies up what the former page left behind. Selection, marks and construction switch
 * further controllers that make room on the screen. Start listens first, then attaches the parts
 * and sends its requests last.
 */
#include "client/battle/hud/PanelCharacterHead.h"

#include "client/battle/affairs/CommonInfoManager.h"
#include "client/battle/affairs/PanelInternalAffaris.h"
#include "client/battle/camera/TerrainCamera.h"
#include "client/battle/camera/TouchManager.h"
#include "client/battle/construction/PanelSelectToBuildFacility.h"
#include "client/battle/hud/PanelBattleFlatChatAndSituation.h"
#include "client/battle/hud/PanelBattleFunctionBtn.h"
#include "client/battle/hud/PanelCharacterAvatar.h"
#include "client/battle/hud/PanelDailyRewardMain.h"
#include "client/battle/hud/commands/PanelCommands.h"
#include "client/battle/hud/selection/PanelSelectInfoMain.h"
#include "client/battle/hud/status/PanelBattleRankInfo.h"
#include "client/battle/hud/status/PanelBubbleMain.h"
#include "client/battle/hud/status/PanelBuff.h"
#include "client/battle/hud/status/PanelGangLeaderPointMain.h"
#include "client/battle/marks/PanelCreateGangMarking.h"
#include "client/battle/marks/PanelMarkPointsMain.h"
#include "client/battle/marks/PanelViewGangMarking.h"
#include "client/battle/marks/PointMarks.h"
#include "client/battle/missions/PanelMissionFlag.h"
#include "client/battle/nuclear/PanelNuclearProgressMain.h"
#include "client/battle/policies/PanelPolicy.h"
#include "client/battle/select/CommandManager.h"
#include "client/battle/select/Selector.h"
#include "client/battle/situation/PanelPlayDescMain.h"
#include "client/battle/situation/PanelSpecialProduct.h"
#include "client/battle/techs/PanelTechTreeSelectMain.h"
#include "client/battle/troops/PanelSelectTroopList.h"
#include "client/battle/troops/PanelTroopsLimitDialog.h"
#include "client/chat/PanelChatLines.h"
#include "client/chat/friends/PanelFriendsMain.h"
#include "client/chat/messages/PanelMessagesMain.h"
#include "client/core/Session.h"
#include "client/core/texts/Localization.h"
#include "client/events/entries/PanelActivityEntries.h"
#include "client/officers/PanelOfficerMain.h"
#include "client/profile/CharacterInfoManger.h"
#include "client/session/battlefield/BattlefieldSwitches.h"
#include "client/session/notices/MarqueeManager.h"
#include "client/session/player/PlayerShortcuts.h"
#include "client/session/scenes/Game.h"
#include "client/technology/units/PanelTechnology.h"
#include "client/ui/PlayerState.h"
#include "client/ui/boxes/Confirm.h"
#include "client/ui/goods/PanelTitleResource.h"
#include "client/ui/panels/CutOut.h"
#include "client/ui/panels/PopGuidePanelManager.h"
#include "client/ui/panels/SkeinManager.h"
#include "client/ui/panels/UIManager.h"
#include "client/ui/waiting/Ask.h"
#include "protocol/messages/ls/battlefield_vote.h"
#include "toolkit/stage/Stage.h"

// The controllers are addressed by these names as plain strings in SetPage and GetController, so a
// new name must be changed there as well.
PANEL(PanelCharacterHead,
      nodes(TouchCom, PickCom, SelectInfo, Cmd, BuildFacilityCom, FuntionBtnCom, SituationAndChat, ChatLines, Troops,
            Policy, City, GOfficerBtn, TechBtn, JoinGang, Avatar, TitleResourceCom, AnnouncementCom, NuclearProgressCom,
            RankInfoCom, Buff, ActivityEntries, LbTroops, LbLeadPoint, LbGangLeaderPoint, BattleTime, PingText,
            MessageBtn, GMoreFuncBtn, GBubbleCom, Mission, SpecialProduct, CityReward, MarkPoint, CreateGangMarking,
            ViewGangMarking, FriendCom),
      clicks(OnCityClick, OnCityNavigateClick, OnSelectAllTroopsClick, OnPolicyClick, OnShowFunctionBtnClick,
             OnCloseFunctionBtn, OnGangLeadPointClick, OnCreateGangMarkingClick, OnInstructionClick, OnMailClick,
             OnOpenGangPanelClick, OnBtnTroopLimitClick, OnLeaveClick, OnTechClick, OnAccountClick, OnOfficerClick,
             OnBtnLeaderClick),
      controllers(state, ShowCommandBar, topPosChange, ShowProgress, ShowMarkerBTN, UI_Hide, showProducebar,
                  ShowInstructionBTN, gangLeadership, color));

void PanelCharacterHead::Start()
{
    UIManager::Instance()->HideLoadingBkg();
    KeepClearOfCutOut(Panel);
    // These three pages are set from the state of things at the start. Within this class only
    // showProducebar is set again, by OnSelChange.
    SetPage("showProducebar", GameUtils::IsShowProduceGoods());
    SetPage("gangLeadership", GameUtils::GetGangTotalLeaderPoint() > 0);
    SetPage("ShowInstructionBTN", GameUtils::IsShowPlayIntro());
    Listen();
    // The listener hears only of later changes, so the page of the marker button is set once by
    // hand.
    OnMarksChange();
    AddParts();
    SetStart();
    SetData();
    TouchManager::Instance()->InitGesture(TouchCom);
    // Goes last, so that the handlers for the replies and the panels they may need are in place
    // before a request leaves.
    Ask();
}

void PanelCharacterHead::Listen()
{
    ListenForStatus();
    SkeinPanel::Listen<ChooseTechTreesDiamondRep>(&PanelCharacterHead::OnChooseTechTreesDiamondRep);
    SkeinPanel::Listen<BattlefiledDayRewardRes>(&PanelCharacterHead::OnDayRewardRes);
    TouchManager::Instance()->OnClick.Add(this, &PanelCharacterHead::OnClickGround);
    // The tidying up hangs on the controller and not on SetState, so it also follows when the page
    // is turned in some other way.
    Panel->GetController("state")->onChange.Add(this, &PanelCharacterHead::OnStateChanged);
    // Whether the command bar shows depends on the page that Cmd itself stands on, so the area is
    // worked out again whenever that page turns.
    Cmd->GetController("state")->onChange.Add(this, [this](ui::Event&) { UpdateCommandArea(); });
    PointMarks::Instance()->OnChange.Add(this, &PanelCharacterHead::OnMarksChange);
    Selector::Instance()->OnBoxChange.Add(this, &PanelCharacterHead::ShowPickBox);
    Selector::Instance()->OnSelectionChange.Add(this, &PanelCharacterHead::OnSelChange);
}

// Attaches the panels to their containers. Only those that other methods call later are kept in
// members; the others get what they need here and then work on their own. The members are empty
// before this has run.
void PanelCharacterHead::AddParts()
{
    SkeinManager::AddComponentScript<PanelBattleFlatChatAndSituation>(SituationAndChat);
    SkeinManager::AddComponentScript<PanelChatLines>(ChatLines);
    _panelSelectInfo = SkeinManager::AddComponentScript<PanelSelectInfoMain>(SelectInfo);
    SkeinManager::AddComponentScript<PanelBattleRankInfo>(RankInfoCom);
    SkeinManager::AddComponentScript<PanelBuff>(Buff);
    SkeinManager::AddComponentScript<PanelActivityEntries>(ActivityEntries);
    SkeinManager::AddComponentScript<PanelBubbleMain>(GBubbleCom);
    SkeinManager::AddComponentScript<PanelNuclearProgressMain>(NuclearProgressCom);
    SkeinManager::AddComponentScript<PanelMissionFlag>(Mission);
    SkeinManager::AddComponentScript<PanelSpecialProduct>(SpecialProduct);
    SkeinManager::AddComponentScript<PanelMarkPointsMain>(MarkPoint);
    SkeinManager::AddComponentScript<PanelCreateGangMarking>(CreateGangMarking);
    _panelViewGangMarking = SkeinManager::AddComponentScript<PanelViewGangMarking>(ViewGangMarking);
    _panelSelectTroop = SkeinManager::AddComponentScript<PanelSelectTroopList>(Troops);
    _panelPolicy = SkeinManager::AddComponentScript<PanelPolicy>(Policy);
    _panelSelectToBuildFacility = SkeinManager::AddComponentScript<PanelSelectToBuildFacility>(BuildFacilityCom);
    _panelDialogBox = SkeinManager::AddComponentScript<PanelDialogBox>(CityReward);
    SkeinManager::AddComponentScript<PanelCommands>(Cmd);
    // The function buttons turn pages through these callbacks and need not know this class. The
    // first goes back to the plain screen, the others open the mark points and the friends.
    SkeinManager::AddComponentScript<PanelBattleFunctionBtn>(FuntionBtnCom)
        ->SetData([this] { SetState(State::Plain); }, [this] { SetState(State::MarkPoints); },
                  [this] { SetState(State::Friends); });
    SkeinManager::AddComponentScript<PanelFriendsMain>(FriendCom);
    SkeinManager::AddComponentScript<PanelCharacterAvatar>(Avatar);
    SkeinManager::AddComponentScript<PanelTitleResource>(TitleResourceCom)->SetData({}, {GT_MONEY, GT_DIAMOND});
    MarqueeManager::Instance()->StartShowPanelMarquee(
        SkeinManager::AddComponentScript<PanelCommonMarquee>(AnnouncementCom));
}

void PanelCharacterHead::Ask()
{
    GameUtils::SynPlayerGem();
    AskQuietly<CheckMyVoteBoxStateReq, CheckMyVoteBoxStateRep>(this);
    // SendProtocol is given no callback here. The answers to this request and the next reach the
    // handlers registered in Listen.
    SocketWorker::Instance()->SendProtocol<ChooseTechTreesDiamondReq>({});
    SocketWorker::Instance()->SendProtocol<BattlefiledDayRewardReq>({});
}

void PanelCharacterHead::OnDayRewardRes(const BattlefiledDayRewardRes::Data& reward)
{
    // No window is made when the reply has its state set. AddPopupPanel may give none either, and
    // the one check below covers both cases.
    const auto panel = reward.state ? nullptr : UIManager::Instance()->AddPopupPanel<PanelDailyRewardMain>();
    if (!panel) return;
    panel->SetData(reward);
    PopGuidePanelManager::Instance()->AddBattlePopPanel(BattlePopPanelOrder::PanelDailyRewardMain, &panel->Owner());
}

void PanelCharacterHead::OnChooseTechTreesDiamondRep(const ChooseTechTreesDiamondRep::Data& reply)
{
    // Kept for OfferTechTree, which offers nothing once the type is above 0.
    SelectedTechType = reply.type;
}

// Offers the choice only while no type is chosen and the player enters this battle for the first
// time. With type 2 from the server it returns at once; with 0 the second condition decides. The
// window of the daily reward calls this after it has closed, so the two do not stand over each
// other.
void PanelCharacterHead::OfferTechTree()
{
    if (SelectedTechType > 0 || !GameUtils::IsFirstEnterInstanceBattle()) return;
    const auto window = UIManager::Instance()->AddPopupPanel<PanelTechTreeSelectMain>();
    if (!window) return;
    PopGuidePanelManager::Instance()->AddBattlePopPanel(BattlePopPanelOrder::PanelTechTreeSelectMain, &window->Owner());
}

// TouchManager is shared and does not belong to this screen, so the gesture that Start set up on
// TouchCom has to be taken down here. Pop-up panels and the two packages are given up as well.
void PanelCharacterHead::OnDestroy()
{
    UIManager::Instance()->RemoveAllPopPanel();
    TouchManager::Instance()->DestroyGesture();
    SkeinManager::RemovePackage("战场主界面");
    SkeinManager::RemovePackage(SkeinManager::Icons);
}

// --- What has opened beside the plain screen

void PanelCharacterHead::SetState(State state)
{
    // The values of State serve as indices of the pages, so the enum and the controller in the
    // layout must keep the same order.
    SetPage("state", static_cast<int>(state));
}

// Reads the page back from the controller. No copy is kept in a member, so there is none that
// could fall out of step.
PanelCharacterHead::State PanelCharacterHead::GetState() const
{
    return static_cast<State>(Panel->GetController("state")->GetSelectedIndex());
}

// A second tap on the same button closes its page. With Policy open, Toggle(Policy) leads to
// Plain; with Functions open, it goes straight to Policy.
void PanelCharacterHead::Toggle(State state)
{
    SetState(GetState() == state ? State::Plain : state);
}

// Tells whether a page takes the commands out of view. Only the four pages named here leave them
// visible, so a new value of State counts as hiding them until it is added.
static bool HidesCommands(PanelCharacterHead::State state)
{
    using enum PanelCharacterHead::State;
    return state != Plain && state != Troops && state != NewMarking && state != Marking;
}

void PanelCharacterHead::OnStateChanged(ui::Event&)
{
    const State state = GetState();
    // This runs at every change of page, so each part is told to withdraw only if the new page is
    // not its own.
    if (state != State::Troops) _panelSelectTroop->HidePanel();
    // Any page but the plain one counts as crowded, even Troops and the marking pages that leave
    // the commands in view.
    _panelSelectInfo->SetCrowded(state != State::Plain);
    if (state != State::Policy) _panelPolicy->ForceCancelClick();
    // Nobody sees any more that an order waits, and the tap that closes the page would give it.
    if (HidesCommands(state)) CommandManager::Instance()->StopCurrentCommand();
}

// A new mark takes its place from the map, and so do policies.
void PanelCharacterHead::OnClickGround(Vector2)
{
    // While either of them waits for a place, the tap belongs to it. Turning to Plain would close
    // the page and, through OnStateChanged, cancel the policy.
    if (!CreateGangMarking->IsShown() && !_panelPolicy->IsSelectPosition()) SetState(State::Plain);
}

void PanelCharacterHead::OnMarksChange()
{
    SetPage("ShowMarkerBTN", PointMarks::Instance()->MayEdit());
}

void PanelCharacterHead::ShowGangMarking(const PointMark& mark)
{
    SetState(State::Marking);
    _panelViewGangMarking->SetData(mark);
}

// --- The lower edge

void PanelCharacterHead::ShowBuildFacility(int32_t weaponId, std::function<void()> cancelAction,
                                           std::function<void()> commitAction)
{
    // The weapon and both callbacks are handed on to the construction panel. This screen keeps no
    // copy and does not run them itself.
    _panelSelectToBuildFacility->SetData(weaponId, std::move(cancelAction), std::move(commitAction));
    UpdateCommandArea();
}

void PanelCharacterHead::HideBuildFacility()
{
    // Has to come before UpdateCommandArea, which reads this visibility to decide whether the
    // commands return.
    BuildFacilityCom->SetVisible(false);
    UpdateCommandArea();
}

// The buttons of the plain screen give way to commands and to a new facility.
void PanelCharacterHead::UpdateCommandArea()
{
    // While a facility is being placed, Cmd is hidden but ShowCommandBar stays on, because the
    // construction panel needs the room too. Otherwise the bar shows only if Cmd stands on its
    // page "commands".
    const bool isBuilding = BuildFacilityCom->IsVisible();
    Cmd->SetVisible(!isBuilding);
    SetPage("ShowCommandBar", isBuilding || Cmd->GetController("state")->GetSelectedPage() == "commands");
}

// --- The map

// A point on the ground counts as nothing. Then there is room for what concerns everybody.
void PanelCharacterHead::OnSelChange()
{
    const auto& selected = Selector::Instance()->Selections();
    const bool isSelected = selected.size() > 1 || (selected.size() == 1 && selected.front().IsObject());
    const bool hasCard = isSelected || (selected.size() == 1 && selected.front().IsPlan());
    SetPage("topPosChange", hasCard);
    // A card outweighs the setting of the battlefield. Once the card goes, the bar comes back
    // where the battlefield has one.
    SetPage("showProducebar", !hasCard && GameUtils::IsShowProduceGoods());
    SetPage("ShowProgress", !isSelected);
    // A change that came from the server must not close the page the player is reading. One made
    // by the player closes a page that hides the commands, so that they can be used at once; the
    // list of troops stays open.
    const bool isOfPlayer = Selector::Instance()->ChangedBy() != SelectedBy::Server;
    if (isSelected && isOfPlayer && HidesCommands(GetState())) SetState(State::Plain);
}

// No value hides the box. The two corners may come in any order, depending on which way the player
// drags, so minimum and maximum are taken for each axis.
void PanelCharacterHead::ShowPickBox(const std::optional<std::pair<Vector2, Vector2>>& box)
{
    PickCom->SetVisible(box.has_value());
    if (!box) return;
    const auto& [one, other] = *box;
    // Dividing by the scale turns pixels into units of the stage, which counts y from the top.
    // With scale 2, a stage 540 high and the corners (300, 800) and (100, 200), low is (50, 100)
    // and high is (150, 400). The box then stands at (50, 140) and measures 100 by 300.
    const Vector2 low = glm::min(one, other) / ui::Stage::GetScale(),
                  high = glm::max(one, other) / ui::Stage::GetScale();
    PickCom->SetPlace({low.x, ui::Stage::GetSize().y - high.y});
    PickCom->SetSize(high - low);
}

void PanelCharacterHead::ShowPanelDialogBox(PanelDialogBoxData data, std::function<void()> closed)
{
    _panelDialogBox->SetData(std::move(data), std::move(closed));
}

// --- Buttons

void PanelCharacterHead::OnCityNavigateClick(ui::Event&)
{
    TerrainCamera::Instance()->CityNavigate();
}

void PanelCharacterHead::OnSelectAllTroopsClick(ui::Event&)
{
    Selector::Instance()->SelectAllVisibleTroops();
}

// Does nothing as long as internal affairs are not open.
void PanelCharacterHead::OnCityClick(ui::Event&)
{
    if (CommonInfoManager::Instance()->GetInternalAffarisIsOpen()) PanelInternalAffaris::OpenUI();
}

void PanelCharacterHead::OnPolicyClick(ui::Event&)
{
    Toggle(State::Policy);
}

void PanelCharacterHead::OnShowFunctionBtnClick(ui::Event&)
{
    Toggle(State::Functions);
}

// Does not toggle: it leads to the plain screen whatever page is open.
void PanelCharacterHead::OnCloseFunctionBtn(ui::Event&)
{
    SetState(State::Plain);
}

// Uses SetState and not Toggle, so another tap leaves the page open instead of closing it.
void PanelCharacterHead::OnCreateGangMarkingClick(ui::Event&)
{
    SetState(State::NewMarking);
}

void PanelCharacterHead::OnGangLeadPointClick(ui::Event&)
{
    UIManager::Instance()->AddPopupPanel<PanelGangLeaderPointMain>();
}

void PanelCharacterHead::OnInstructionClick(ui::Event&)
{
    UIManager::Instance()->AddPopupPanel<PanelPlayDescMain>();
}

// The same window as in the lobby.
void PanelCharacterHead::OnMailClick(ui::Event&)
{
    PanelMessagesMain::Open();
}

void PanelCharacterHead::OnOpenGangPanelClick(ui::Event&)
{
    GameUtils::OpenGangManagePanel();
}

void PanelCharacterHead::OnOfficerClick(ui::Event&)
{
    UIManager::Instance()->AddPopupPanel<PanelOfficerMain>()->SetData(PanelOfficerMain::e_fightOfficer, 0);
}

void PanelCharacterHead::OnTechClick(ui::Event&)
{
    UIManager::Instance()->AddPopupPanel<PanelTechnology>()->SetData(e_all);
}

void PanelCharacterHead::OnBtnTroopLimitClick(ui::Event&)
{
    UIManager::Instance()->AddPopupPanel<PanelTroopsLimitDialog>()->SetData({});
}

void PanelCharacterHead::OnAccountClick(ui::Event&)
{
    CharacterInfoManger::RequestCharacterInfo(Session::RoleId());
}

// The panel is named by a string, so the compiler cannot notice a wrong name.
void PanelCharacterHead::OnBtnLeaderClick(ui::Event&)
{
    UIManager::Instance()->OpenPanel("PanelLeaderImprovementMain");
}

// ReturnLobby is only handed over here; the battle is left when the player confirms.
void PanelCharacterHead::OnLeaveClick(ui::Event&)
{
    Confirm(this, "SETTING_RETURN_LOBBY", Localization::Get("BATTLE_LEAVE"), &Game::ReturnLobby,
            {.yes = "SETTING_RETURN_LOBBY"});
}
