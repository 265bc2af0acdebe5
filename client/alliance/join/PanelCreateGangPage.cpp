/*
 * Founds an alliance from a name, a badge and a joining rule. SetData stores the price and the
 * first badge, and the dialog opened by OnChooseFlagClick may replace that badge through
 * BadgeChanged. OnCreateGangClick checks the name, packs the player's choices into a Founding and
 * sends it to the battlefield or the lobby. The Founding travels with the request, because the
 * reply handlers take just the new id from the reply. Both handlers report the founding, record
 * the membership and show a box whose closing leads to the management panel.
 */
#include "client/alliance/join/PanelCreateGangPage.h"

#include "client/alliance/join/PanelJoinGangMain.h"
#include "client/chat/ForbidenPhaseManager.h"
#include "client/core/Session.h"
#include "client/core/texts/Localization.h"
#include "client/session/player/Membership.h"
#include "client/session/player/PlayerShortcuts.h"
#include "client/session/reports/Monitor.h"
#include "client/ui/PlayerState.h"
#include "client/ui/boxes/OkOrNo.h"
#include "client/ui/panels/SkeinManager.h"
#include "client/ui/people/PanelGangFlag.h"
#include "client/ui/waiting/Ask.h"

PANEL(PanelCreateGangPage, nodes(GangName, JoinGangTypeBox, ConditionBox, BadgeLoader, ConsumeText),
      clicks(OnCreateGangClick, OnChooseFlagClick), controllers(IsFirstJoin));

// Each call puts the first badge back, so an earlier choice doesn't outlast it. The fields are set
// before SkeinPanel::SetData because UpdateView reads them.
void PanelCreateGangPage::SetData(int32_t consume)
{
    _consumeMoney = consume;
    _selectedBadgeData = PanelChangeBadgeDialog::FirstBadge();
    SkeinPanel::SetData();
}

void PanelCreateGangPage::UpdateView()
{
    // The field is handed over as its own new value: the assignment changes nothing, and the badge
    // gets drawn.
    BadgeChanged(_selectedBadgeData);
    JoinRule::Fill(*JoinGangTypeBox, *ConditionBox);
    ConsumeText->SetText(std::to_string(_consumeMoney));
    SetPage("IsFirstJoin", Session::RoleData->firstJoinGang == 0);
}

void PanelCreateGangPage::OnChooseFlagClick(ui::Event&)
{
    // The dialog holds a Ref and tests it, since this page may be gone by the time a badge is
    // chosen.
    UIManager::Instance()->AddPopupPanel<PanelChangeBadgeDialog>()->SetData([self = Ref(this)](const ItemData& badge) {
        if (self) self->BadgeChanged(badge);
    });
}

void PanelCreateGangPage::BadgeChanged(const ItemData& selectedBadgeData)
{
    _selectedBadgeData = selectedBadgeData;
    if (const auto flag = SkeinManager::CreateGLoaderObject<PanelGangFlag>(BadgeLoader))
        flag->SetData({._gangIcon = _selectedBadgeData.gangFlagBean._gangIcon});
}

void PanelCreateGangPage::OnCreateGangClick(ui::Event&)
{
    const std::string name = GangName->GetText();
    if (name.empty())
        return Confirm(
            this, "GANG_TIPS", Localization::Get("GANG_NAME_EMPTY_TIP"), [] {}, OkOrNo);
    // A forbidden name isn't sent: the input gets the name without the forbidden parts, and the
    // player has to click again.
    if (ForbidenPhaseManager::CheckHasForbidenPhase(name, true))
        return GangName->SetText(ForbidenPhaseManager::RemoveForbidenPhase(name));

    // A copy of all choices, since the input is cleared below and the badge can still change
    // before the reply. The callbacks capture the copy by value; the reference to its badge serves
    // just to build the request.
    const Founding asked{name, _selectedBadgeData, JoinRule::ReadFrom(*JoinGangTypeBox, *ConditionBox)};
    const std::string& badge = asked.badge.gangFlagBean._gangIcon;
    // The name has been copied by now. A second click before the reply finds an empty input and
    // stops at the tip above.
    GangName->SetText("");
    if (GameUtils::IsInBattle())
        Ask<LogicPlayerCreateGangReq, LogicPlayerCreateGangRes>(
            this,
            {._name = name, ._badgeId = badge, .strategy = asked.rule.strategy, .strategyLevel = asked.rule.level},
            [this, asked](const auto& reply) { OnLogicPlayerCreateGangRes(reply, asked); });
    else
        Ask<LobbyCreateGangReq, LobbyCreateGangRep>(
            this,
            {._name = name, ._badgeId = badge, .strategy = asked.rule.strategy, .strategyLevel = asked.rule.level},
            [this, asked](const auto& reply) { OnLobbyCreateGangRep(reply, asked); });
}

// The box stays when the window is closed below it.
static void ShowSuccess(std::function<void()> closed)
{
    Tell("GANG_TIPS", Localization::Get("GANG_SUCESS_CREAT"), "MESSAGEBOX_YES", std::move(closed));
}

// Takes nothing from the page, which is a tab of the window removed here and may be gone when the
// box closes.
static void ShowNewGang()
{
    UIManager::Instance()->RemovePopupPanel<PanelJoinGangMain>();
    GameUtils::OpenGangManagePanel();
}

void PanelCreateGangPage::OnLobbyCreateGangRep(const LobbyCreateGangRep::Data& reply, const Founding& asked)
{
    Monitor::CreateGang(reply.gangId, asked.name, asked.badge.index,
                        static_cast<EGangOptionJoinType>(asked.rule.strategy), asked.rule.level);
    Membership::Set(reply.gangId, asked.name, asked.badge.gangFlagBean._gangIcon);
    ShowSuccess([] {
        // The role is asked for again when the player closes the box, not when the reply comes.
        LobbyRequest<LobbySynRoleInfoReq>();
        ShowNewGang();
    });
}

void PanelCreateGangPage::OnLogicPlayerCreateGangRes(const LogicPlayerCreateGangRes::Data& reply, const Founding& asked)
{
    // The gems are synchronised here, a step that the lobby's handler doesn't have; in turn, no
    // role info is requested when the box closes.
    GameUtils::SynPlayerGem();
    Monitor::CreateGang(reply.gangId, asked.name, asked.badge.index,
                        static_cast<EGangOptionJoinType>(asked.rule.strategy), asked.rule.level);
    Membership::SetInBattle(reply.gangId, asked.name, asked.badge.gangFlagBean._gangIcon);
    ShowSuccess(ShowNewGang);
}
