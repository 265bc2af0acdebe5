#include "client/alliance/battle/PanelGangDiplomacy.h"

#include "client/alliance/battle/PanelGangDiplomacyApplyItem.h"
#include "client/alliance/battle/PanelGangDiplomacySituationItem.h"
#include "client/core/ConfigSets.h"
#include "client/core/texts/Localization.h"
#include "client/core/time/UtilityTools.h"
#include "client/session/player/PlayerShortcuts.h"
#include "client/ui/boxes/Confirm.h"
#include "client/ui/panels/SkeinTools.h"
#include "client/ui/waiting/Ask.h"
#include "config/tables/settings.h"
#include "engine/device/Preferences.h"
#include "protocol/messages/common/kinds.h"
#include "toolkit/design/Format.h"

#include <fmt/format.h>

#include <algorithm>

PANEL(PanelGangDiplomacy, nodes(TabCom, ItemSituationList, ItemApplyList), clicks(),
      controllers(List_Change, Tips, Right));

static constexpr int32_t Applications = 3; // the last tab

void PanelGangDiplomacy::OnCreate()
{
    Listen<NotifyGangRelationshipChange>(&PanelGangDiplomacy::OnRelationChanged);
    Listen<LogicDipHaveNew>(&PanelGangDiplomacy::OnProposal);
    Listen<LobbySelfGangInfoRep>(&PanelGangDiplomacy::OnMembersChanged);
}

void PanelGangDiplomacy::Start()
{
    TabCom->GetController("Selected")->onChange.Add(this, [this](ui::Event&) {
        TryUpdateView();
        ItemSituationList->GetScroll()->ScrollToTop();
    });
    SetStart();
    Request();
}

// For an answer that the player has taken note of: the battle goes on telling it.
static std::string ReadMark(const ForeignApplyBean& answer)
{
    return fmt::format("ReadAnswer_{}_{}_{}_{}_{}", Session::RoleId(), Session::EnterBattleData->id, answer.gangId,
                       answer.id, answer.time);
}

void PanelGangDiplomacy::Request()
{
    const auto show = [this](LogicDipSituationRep::Data reply) {
        std::erase_if(reply.foreignApplyList, [](const auto& each) {
            return each->type != PanelGangDiplomacyApplyItem::OPERRATIONTYPE && Preferences::Has(ReadMark(*each));
        });
        // Rows that stay the same aren't taken from under the player's finger.
        if (_situation && qvio::ToBytes(*_situation) == qvio::ToBytes(reply)) return;
        _situation = Share(reply);
        SetData();
    };
    // Whoever reads is not held up by news.
    AskToShow<LogicDipSituationReq, LogicDipSituationRep>(this, {}, show, {},
                                                          _situation ? Asking::Quietly : Asking::Data);
}

void PanelGangDiplomacy::OnProposal(const LogicDipHaveNew::Data&)
{
    if (IsStart()) Request();
}

// The player may have another duty now.
void PanelGangDiplomacy::OnMembersChanged(const LobbySelfGangInfoRep::Data&)
{
    if (_situation) Request();
}

// Either side may have asked for it, or agreed to it.
void PanelGangDiplomacy::OnRelationChanged(const NotifyGangRelationshipChange::Data& change)
{
    const int64_t own = GameUtils::GangId();
    if (!_situation || (own != change.srcGangId && own != change.dstgetGangId)) return;
    const int64_t other = own == change.srcGangId ? change.dstgetGangId : change.srcGangId;
    for (const auto& gang : _situation->dipSituationList)
        if (gang->gangId == other) gang->relationType = change.type;
    TryUpdateView();
}

void PanelGangDiplomacy::UpdateView()
{
    constexpr int32_t Relations[] = {RelationType::Hostile, RelationType::Alliance, RelationType::Neutrality};
    const int32_t tab = TabCom->GetController("Selected")->GetSelectedIndex();
    SetPage("List_Change", tab == Applications);
    SetPage("Right", _situation->right);
    std::vector<Shared<LogicDipSituation>> gangs;
    for (const auto& gang : _situation->dipSituationList)
        if (tab != Applications && gang->relationType == Relations[tab]) gangs.push_back(gang);
    SetPage("Tips", tab == Applications ? !_situation->foreignApplyList.empty() : !gangs.empty());
    SkeinTools::SetGListData<PanelGangDiplomacySituationItem>(
        ItemSituationList, gangs, [this](PanelGangDiplomacySituationItem& item, const auto& gang, int32_t index) {
            item.SetData(index, gang, this);
        });
    SkeinTools::SetGListData<PanelGangDiplomacyApplyItem>(
        ItemApplyList, _situation->foreignApplyList,
        [this](PanelGangDiplomacyApplyItem& item, const auto& apply, int32_t) {
            item.SetData(_situation->right, apply,
                         [this](const auto& answered, bool isAgree) { OnBtnApproveHandle(answered, isAgree); });
        });
}

// --- A new relation

void PanelGangDiplomacy::ChangeRelation(const LogicDipSituation& gang, int32_t relation)
{
    Ask<LogicDipRelationChangeReq, LogicDipRelationChangeRes>(
        this, {.selfGangId = GameUtils::GangId(), .gangId = gang.gangId, .relationType = relation},
        [this, from = gang.relationType, relation](const auto&) {
            if (from != relation) ShowMessage_ChangeDiplogmacy(from, relation, true);
            Request();
        });
}

static void TellOfWar(bool isGang)
{
    constexpr int32_t Hour = 60;
    const int32_t minutes = Config<TClientConfig>().Int(isGang ? "eHostileDelay_Gang" : "eHostileDelay_Personal", Hour);
    if (minutes <= 0) return Tell("DIPLOMACY_NOW_ENEMY");
    UIManager::Instance()->ShowErrorMessage(
        ui::Format(Localization::Get("WarNews_ChangeDiplomacy_Tip_Hostile"),
                   {UtilityTools::TimeParseToDayOrHourOrMinute(int64_t{minutes} * 60)}));
}

void PanelGangDiplomacy::ShowMessage_ChangeDiplogmacy(int32_t from, int32_t to, bool isGang)
{
    const bool isNeutral = to == RelationType::Neutrality;
    if (to == RelationType::Alliance || (isNeutral && from == RelationType::Hostile))
        Tell("WarNews_ChangeDiplomacy_Tip_Sent");
    else if (isNeutral && from == RelationType::Alliance)
        Tell("WarNews_ChangeDiplomacy_Tip_Neutrality");
    else if (to == RelationType::Hostile)
        TellOfWar(isGang);
}

// --- What others ask for

// An answer that has come to the player's alliance is only taken note of.
void PanelGangDiplomacy::OnBtnApproveHandle(const Shared<ForeignApplyBean>& apply, bool isAgree)
{
    if (apply->type == PanelGangDiplomacyApplyItem::OPERRATIONTYPE)
        SocketWorker::Instance()->SendProtocol<LogicDipRelationChangeConfirmReq>({.selfGangId = GameUtils::GangId(),
                                                                                  .gangId = apply->gangId,
                                                                                  .relationType = apply->relationType,
                                                                                  .result = isAgree});
    else
        Preferences::SetInt(ReadMark(*apply), 1);
    std::erase(_situation->foreignApplyList, apply);
    TryUpdateView();
}
