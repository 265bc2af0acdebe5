/*
 * Fills the common parts of a row in a list of alliances and opens the alliance's own panel on a
 * tap. Derived rows pass their data to Show as Facts and their place to ShowRank.
 */
#include "client/alliance/join/GangRow.h"

#include "client/core/ConfigSets.h"
#include "client/session/reports/Monitor.h"
#include "client/ui/panels/SkeinManager.h"
#include "client/ui/panels/UIManager.h"
#include "client/ui/people/PanelGangFlag.h"
#include "config/tables/role.h"

void GangRow::Start()
{
    Panel->onClick.Add(this, &GangRow::OnGangItemClick);
    SetStart();
}

void GangRow::ShowRank(int32_t rank)
{
    constexpr int32_t Medals = 3;
    // Ranks count from 1: 1 gives page 0 and 3 gives page 2. Zero, negative ranks and 4 or more
    // all give page 3.
    SetPage("Contro_Rank", rank >= 1 && rank <= Medals ? rank - 1 : Medals);
    RankText->SetText(rank < 0 ? "--" : std::to_string(rank));
}

void GangRow::Show(const Facts& gang)
{
    // Only id and name are kept, for the tap. The rest is drawn at once, as the flag in Facts is a
    // mere reference.
    _id = gang.id;
    _name = gang.name;
    if (const auto flag = SkeinManager::CreateGLoaderObject<PanelGangFlag>(BadgeLoader)) flag->SetData(gang.flag);
    GangNameText->SetText(gang.name);
    LeaderNameText->SetText(gang.leader);
    MemberText->SetText(ui::RichText::Format("{0}/{1}", {gang.members, gang.most}));
    ScoreText->SetText(std::to_string(gang.score));
    const LobbyRoleLevel* level = Config<TLobbyRoleLevel>().Get(gang.lowestLevel);
    // A level the table doesn't know leaves the requirement blank.
    RequirementText->SetText(level ? "≥" + level->name() : "");
    constexpr int32_t WaitsForApproval = 2;
    // An application already made outweighs the need for approval.
    SetPage("Contro_IsApply", gang.applyState == 1                     ? "applied"
                              : gang.applyStrategy == WaitsForApproval ? "approval"
                                                                       : "open");
}

void GangRow::OnGangItemClick(ui::Event&)
{
    Monitor::context.gangContext = {_id, _name};
    const bool withBattlefield = true;
    UIManager::Instance()->OpenPanel("PanelGangInfo", _id, withBattlefield);
}
