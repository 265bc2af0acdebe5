/*
 * Shows one other alliance with its place, leader, numbers and relation. A tap opens a menu of
 * relations, the choice leads to a question, and only a yes there reaches ChangeRelation of the
 * owning page. Changes to the row itself come with the next SetData.
 */
#include "client/alliance/battle/PanelGangDiplomacySituationItem.h"

#include "client/alliance/battle/PanelGangDiplomacy.h"
#include "client/alliance/battle/PanelGangDiplomacyApplyItem.h"
#include "client/core/texts/Localization.h"
#include "client/session/battlefield/BattlefieldSwitches.h"
#include "client/ui/boxes/Confirm.h"
#include "client/ui/panels/UIManager.h"
#include "protocol/messages/common/kinds.h"
#include "toolkit/widgets/RichText.h"

PANEL(PanelGangDiplomacySituationItem, nodes(Index, GangName, LeaderName, MemberNum), clicks(),
      controllers(rank, Relation_State));

void PanelGangDiplomacySituationItem::Start()
{
    Panel->onClick.Add(this, &PanelGangDiplomacySituationItem::OnItemClick);
    SetStart();
}

void PanelGangDiplomacySituationItem::SetData(int32_t place, const Shared<LogicDipSituation>& data,
                                              Ref<PanelGangDiplomacy> owner)
{
    _index = place;
    _gang = data;
    _page = owner;
    SkeinPanel::SetData();
}

void PanelGangDiplomacySituationItem::UpdateView()
{
    constexpr int32_t Medals = 3;
    // The places 0 to 2 have pages of their own; all later ones share page 3.
    SetPage("rank", std::min(_index, Medals));
    Index->SetText(std::to_string(_index + 1));
    GangName->SetText(_gang->name());
    LeaderName->SetText(_gang->leader());
    MemberNum->SetText(ui::Format("{0}/{1}", {_gang->num, _gang->limitNum}));
    // Pages count from Hostile, which is page 0; the other relations follow by their distance from
    // it.
    SetPage("Relation_State", _gang->relationType - RelationType::Hostile);
}

static void AskFor(const Ref<PanelGangDiplomacy>& page, const Shared<LogicDipSituation>& gang, int32_t relation)
{
    // The wording depends on the relation held now as well as on the one wanted, so it is looked
    // up before the name is filled in.
    const std::string question = PanelGangDiplomacyApplyItem::GetDipMsg(gang->relationType, relation, "Send");
    Confirm(page.Get(), "", ui::RichText::Format(question, {gang->name()}),
            [page, gang, relation] { page->ChangeRelation(*gang, relation); });
}

void PanelGangDiplomacySituationItem::OnItemClick(ui::Event& event)
{
    if (GameUtils::IsHideCommandInBattle(GameUtils::HideInBattle::GangDiplomacy)) return;
    // The menu keeps its own page and alliance, since the row may be given another alliance while
    // it is open.
    UIManager::Instance()->ShowCommonPopUpMenu(
        event.place, {"WarNews_ChangeDiplomacy_2", "WarNews_ChangeDiplomacy_3", "WarNews_ChangeDiplomacy_1"},
        [page = _page, gang = _gang](int32_t entry, const std::string&) {
            // This order has to match the menu texts above: entry 0 asks for Alliance and entry 2
            // for Hostile. A negative entry means nothing was chosen.
            constexpr int32_t Offered[] = {RelationType::Alliance, RelationType::Neutrality, RelationType::Hostile};
            if (entry >= 0) AskFor(page, gang, Offered[entry]);
        });
}
