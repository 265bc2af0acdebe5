/*
 * Lets the player choose between enmity, neutrality and friendship towards a role or a gang.
 * SetData keeps the target, and UpdateView picks the pages that fit it. The three buttons meet in
 * Choose, which sends the request for the gang or for the role; the reply comes back to End, which
 * reports it and closes the panel.
 */
#include "client/battle/relations/PanelDiplomacy.h"

#include "client/alliance/battle/PanelGangDiplomacy.h"
#include "client/ui/waiting/ErrCodeManager.h"
#include "protocol/messages/common/kinds.h"

PANEL(PanelDiplomacy, nodes(GContentText), clicks(OnEnemyClick, OnNeutralClick, OnFriendClick, OnCloseClick),
      controllers(State, Relation));

void PanelDiplomacy::SetData(Target data)
{
    _target = std::move(data);
    SkeinPanel::SetData();
}

void PanelDiplomacy::UpdateView()
{
    SetPage("State", _target.isGangs ? "gangs" : "roles");
    if (_target.isGangs) GContentText->Fill({_target.role, _target.gang});
    if (_target.relation == DiplomacyType::Friend) SetPage("Relation", "friend");
    if (_target.relation == DiplomacyType::Neutral) SetPage("Relation", "neutral");
    if (_target.relation == DiplomacyType::Enemy) SetPage("Relation", "enemy");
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
    // The reply for a role brings the old and the new relation. For gangs only its code is used,
    // so the old one comes from _target and the new one is what was asked.
    if (_target.isGangs)
        DiplomacyManager::ChangeGangRelation(this, _target.gangId, relation, [this, relation](const auto& reply) {
            End(reply.retCode, static_cast<int32_t>(_target.relation), relation);
        });
    else
        DiplomacyManager::ChangeRelation(this, _target.role, relation, [this](const auto& reply) {
            End(reply.retCode, reply.fromRelationType, reply.typeId);
        });
}

void PanelDiplomacy::End(int32_t refusal, int32_t before, int32_t now)
{
    ErrCodeManager::ShowServerError(refusal);
    // Any code but 0 is a refusal: no change is announced then, yet the panel still closes.
    if (refusal == 0) PanelGangDiplomacy::ShowMessage_ChangeDiplogmacy(before, now, _target.isGangs);
    Close();
}
