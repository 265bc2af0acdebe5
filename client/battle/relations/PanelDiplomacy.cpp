#include "client/battle/relations/PanelDiplomacy.h"

#include "client/alliance/battle/PanelGangDiplomacy.h"
#include "client/core/texts/Localization.h"
#include "client/ui/waiting/ErrCodeManager.h"
#include "protocol/messages/common/kinds.h"

PANEL(PanelDiplomacy, nodes(GContentText), clicks(OnEnemyClick, OnNeutralClick, OnFriendClick, OnCloseClick),
      controllers(State, Relation));

void PanelDiplomacy::OnCreate()
{
    Listen<AddRelationRes>(&PanelDiplomacy::OnAddRelationRes);
    Listen<LogicDipRelationChangeRes>(&PanelDiplomacy::OnLogicDipRelationChangeRes);
}

void PanelDiplomacy::SetData(Target data)
{
    target = std::move(data);
    SkeinPanel::SetData();
}

void PanelDiplomacy::UpdateView()
{
    SetPage("State", target.isGangs ? "gangs" : "roles");
    if (target.isGangs)
        GContentText->Fill({target.role, target.gang});
    else
        GContentText->SetText(ui::RichText::Format(Localization::Get("DIPLOMACY_ROLE"), {target.role}));
    if (target.relation == DiplomacyType::Friend) SetPage("Relation", "friend");
    if (target.relation == DiplomacyType::Neutral) SetPage("Relation", "neutral");
    if (target.relation == DiplomacyType::Enemy) SetPage("Relation", "enemy");
}

void PanelDiplomacy::OnEnemyClick(ui::Event&)
{
    Choose(RelationType::Hostile);
}

void PanelDiplomacy::OnNeutralClick(ui::Event&)
{
    Choose(RelationType::Neutrality);
}

void PanelDiplomacy::OnFriendClick(ui::Event&)
{
    Choose(RelationType::Alliance);
}

void PanelDiplomacy::Choose(int32_t relation)
{
    chosen = relation;
    if (target.isGangs)
        DiplomacyManager::Instance()->ChangeGangRelation(target.gangId, relation);
    else
        DiplomacyManager::Instance()->ChangeRelation(target.role, relation);
}

// Other windows change relations too.

void PanelDiplomacy::OnAddRelationRes(const AddRelationRes::Data& reply)
{
    if (chosen == 0 || target.isGangs) return;
    ErrCodeManager::ShowServerError(reply.retCode);
    if (reply.retCode == 0)
        PanelGangDiplomacy::ShowMessage_ChangeDiplogmacy(reply.fromRelationType, reply.typeId, false);
    Close();
}

void PanelDiplomacy::OnLogicDipRelationChangeRes(const LogicDipRelationChangeRes::Data& reply)
{
    if (chosen == 0 || !target.isGangs) return;
    ErrCodeManager::ShowServerError(reply.retCode);
    if (reply.retCode == 0)
        PanelGangDiplomacy::ShowMessage_ChangeDiplogmacy(static_cast<int32_t>(target.relation), chosen, true);
    Close();
}
