/*
 * Declares the battle screen as a BattleScreen, so that other panels can turn its pages or open
 * its parts through that base class alone. OnCreate stores the object in the shared current, from
 * which Instance gives it back with its full type. The private methods fall into two groups: one
 * for parts, input and pages, the other, from ListenForStatus on, for the numbers and marks that
 * show how the player stands.
 */
#pragma once

#include "client/battle/hud/PanelDialogBox.h"
#include "client/names.h"
#include "client/session/battlefield/BattleScreen.h"
#include "client/session/player/RedPoints.h"
#include "protocol/messages/ls/battlefield.h"
#include "protocol/messages/ls/bubble.h"
#include "toolkit/widgets/Button.h"
#include "toolkit/widgets/Label.h"

#include <functional>
#include <optional>
#include <utility>

// Declaring these is enough here, since the header only holds references to them. The source file
// that attaches them includes their headers.
class PanelPolicy;
class PanelSelectInfoMain;
class PanelSelectToBuildFacility;
class PanelSelectTroopList;
class PanelViewGangMarking;

// The screen of a battle. It stays as long as the battle and holds everything that stands before the map: what is
// selected, what it can do, how the player stands. Each part is a panel of its own.
class PanelCharacterHead : public BattleScreen {
public:
    // Takes the gestures on the map; TouchManager is tied to it in Start and let go in OnDestroy.
    Ref<ui::Container> TouchCom;
    // The box drawn around what the player is about to select, placed by ShowPickBox.
    Ref<ui::Node> PickCom;
    // Below: what is selected, what it can do, what else can be done.
    Ref<ui::Container> SelectInfo, Cmd, BuildFacilityCom, FuntionBtnCom, SituationAndChat, ChatLines, Troops, Policy,
        FriendCom;
    // Two of these buttons also tell something: City carries the mark for internal affairs, and
    // JoinGang wears the badge of the gang.
    Ref<ui::Button> City, GOfficerBtn, TechBtn, JoinGang;
    // Above: how the player stands and what happens.
    Ref<ui::Container> Avatar, TitleResourceCom, AnnouncementCom, NuclearProgressCom, RankInfoCom, Buff,
        ActivityEntries;
    // UpdateView fills the first three. BattleTime follows the rank data and PingText the socket,
    // each through its own handler.
    Ref<ui::Label> LbTroops, LbLeadPoint, LbGangLeaderPoint, BattleTime, PingText;
    Ref<ui::Button> MessageBtn, GMoreFuncBtn;
    Ref<ui::Container> GBubbleCom, Mission, SpecialProduct, CityReward;
    Ref<ui::Container> MarkPoint, CreateGangMarking, ViewGangMarking;
    void OnCityClick(ui::Event& event);
    void OnCityNavigateClick(ui::Event& event);
    void OnSelectAllTroopsClick(ui::Event& event);
    void OnPolicyClick(ui::Event& event);
    void OnShowFunctionBtnClick(ui::Event& event);
    void OnCloseFunctionBtn(ui::Event& event);
    void OnCreateGangMarkingClick(ui::Event& event);
    void OnGangLeadPointClick(ui::Event& event);
    void OnInstructionClick(ui::Event& event);
    void OnMailClick(ui::Event& event);
    void OnOpenGangPanelClick(ui::Event& event);
    void OnOfficerClick(ui::Event& event);
    void OnTechClick(ui::Event& event);
    void OnBtnTroopLimitClick(ui::Event& event);
    void OnAccountClick(ui::Event& event);
    void OnBtnLeaderClick(ui::Event& event);
    void OnLeaveClick(ui::Event& event);

    // None outside a battle.
    static Ref<PanelCharacterHead> Instance() { return current.As<PanelCharacterHead>(); }

    void SetState(State state) override;
    void ShowGangMarking(const PointMark& mark) override;
    // Commands stay hidden while the construction container is visible, so whoever opens it has to
    // call HideBuildFacility at the end.
    void ShowBuildFacility(int32_t weaponId, std::function<void()> cancelAction,
                           std::function<void()> commitAction) override;
    void HideBuildFacility() override;
    void ShowPanelDialogBox(PanelDialogBoxData data, std::function<void()> closed) override;
    // May be called without checking first; it does nothing if a type is chosen already or this is
    // not the first entry.
    void OfferTechTree() override;

protected:
    void OnCreate() override { current = this; }
    void Start() override;
    void OnDestroy() override;
    void UpdateView() override;

private:
    void Listen();
    void AddParts();
    void Ask();

    State GetState() const;
    void Toggle(State state);
    void OnStateChanged(ui::Event& event);
    void OnClickGround(Vector2 place);
    void OnMarksChange();
    void OnSelChange();
    // Has to run after each change to the visibility of BuildFacilityCom or to the page of Cmd.
    void UpdateCommandArea();
    // Two corners, in pixels from the bottom left.
    void ShowPickBox(const std::optional<std::pair<Vector2, Vector2>>& box);
    void OnDayRewardRes(const BattlefiledDayRewardRes::Data& reward);
    void OnChooseTechTreesDiamondRep(const ChooseTechTreesDiamondRep::Data& reply);

    void ListenForStatus();
    void UpdateGangInfo();
    void FreshAffarisBuildPad();
    void OnSynLogicRankData();
    RedPoints GetRedPoints() const;
    void OnLayerChange(int32_t from, int32_t to);
    void ShowPing(int32_t milliseconds);

    // Set by AddParts during Start. The overrides above that use these panels must not be called
    // before that.
    Ref<PanelDialogBox> _panelDialogBox;
    Ref<PanelSelectToBuildFacility> _panelSelectToBuildFacility;
    Ref<PanelSelectTroopList> _panelSelectTroop;
    Ref<PanelSelectInfoMain> _panelSelectInfo;
    Ref<PanelPolicy> _panelPolicy;
    Ref<PanelViewGangMarking> _panelViewGangMarking;
};
