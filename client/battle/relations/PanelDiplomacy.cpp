#include "client/battle/relations/PanelDiplomacy.h"

#include "client/alliance/battle/PanelGangDiplomacy.h"
#include "client/core/texts/Localization.h"
#include "client/ui/waiting/Ask.h"
#include "client/ui/waiting/ErrCodeManager.h"
#include "protocol/messages/common/kinds.h"

PANEL(PanelDiplomacy, nodes(GContentText), clicks(OnEnemyClick, OnNeutralClick, OnFriendClick, OnCloseClick),
      controllers(State, Relation, Right));

void PanelDiplomacy::Start()
{
    DiplomacyManager::Instance()->OnDiplomacyChange.Add(this, &PanelDiplomacy::ShowRelation);
    SetStart();
}

void PanelDiplomacy::SetData(Target data)
{
    _target = std::move(data);
    SkeinPanel::SetData();
}

void PanelDiplomacy::UpdateView()
{
    SetPage("State", _target.isGangs ? "gangs" : "roles");
    if (_target.isGangs)
        GContentText->Fill({_target.role, _target.gang});
    else
        GContentText->SetText(ui::RichText::Format(Localization::Get("DIPLOMACY_ROLE"), {_target.role}));
    ShowRelation();
    if (_target.isGangs)
        AskQuietly<LogicDipSituationReq, LogicDipSituationRep>(
            this, {}, [this](const auto& reply) { SetPage("Right", reply.right); });
}

DiplomacyType PanelDiplomacy::Relation() const
{
    return DiplomacyManager::Instance()->GetDiplomacy(_target.roleId, _target.gangId);
}

void PanelDiplomacy::ShowRelation()
{
    const DiplomacyType relation = Relation();
    if (relation == DiplomacyType::Friend) SetPage("Relation", "friend");
    if (relation == DiplomacyType::Neutral) SetPage("Relation", "neutral");
    if (relation == DiplomacyType::Enemy) SetPage("Relation", "enemy");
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
    if (_target.isGangs)
        DiplomacyManager::ChangeGangRelation(this, _target.gangId, relation,
                                             [this, relation, before = static_cast<int32_t>(Relation())](
                                                 const auto& reply) { End(reply.retCode, before, relation); });
    else
        DiplomacyManager::ChangeRelation(this, _target.role, relation, [this](const auto& reply) {
            End(reply.retCode, reply.fromRelationType, reply.typeId);
        });
}

void PanelDiplomacy::End(int32_t refusal, int32_t before, int32_t now)
{
    ErrCodeManager::ShowServerError(refusal);
    if (refusal == 0) PanelGangDiplomacy::ShowMessage_ChangeDiplogmacy(before, now, _target.isGangs);
    Close();
}
