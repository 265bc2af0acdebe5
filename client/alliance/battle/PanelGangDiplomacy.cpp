/*
 * Lists the other alliances of a battlefield by their relation to the player's, one tab for each
 * relation, with a last tab for applications. Start asks for the whole situation, and UpdateView
 * filters the stored reply by tab, so changing tabs needs no request. Rows call back into
 * ChangeRelation or OnBtnApproveHandle. Answered applications are taken out of the stored reply
 * here, without asking for it again.
 */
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
#include "protocol/messages/common/kinds.h"
#include "toolkit/design/Format.h"

#include <algorithm>

PANEL(PanelGangDiplomacy, nodes(TabCom, ItemSituationList, ItemApplyList), clicks(), controllers(List_Change, Tips));

static constexpr int32_t Applications = 3; // the last tab

void PanelGangDiplomacy::Start()
{
    // UpdateView reads _situation without a test, and there is none until the reply has come, so a
    // tab change goes through TryUpdateView.
    TabCom->GetController("Selected")->onChange.Add(this, [this](ui::Event&) {
        TryUpdateView();
        ItemSituationList->GetScroll()->ScrollToTop();
    });
    SetStart();
    AskToShow<LogicDipSituationReq, LogicDipSituationRep>(this, {}, &PanelGangDiplomacy::OnLogicDipSituationRep);
}

void PanelGangDiplomacy::OnLogicDipSituationRep(const LogicDipSituationRep::Data& reply)
{
    _situation = Share(reply);
    SetData();
}

void PanelGangDiplomacy::UpdateView()
{
    // The order has to match the tabs: 0 is Hostile, 1 Alliance and 2 Neutrality.
    constexpr int32_t Relations[] = {RelationType::Hostile, RelationType::Alliance, RelationType::Neutrality};
    const int32_t tab = TabCom->GetController("Selected")->GetSelectedIndex();
    SetPage("List_Change", tab == Applications);
    std::vector<Shared<LogicDipSituation>> gangs;
    // The test for the last tab must come first, since index 3 would read past the end of
    // Relations.
    for (const auto& gang : _situation->dipSituationList)
        if (tab != Applications && gang->relationType == Relations[tab]) gangs.push_back(gang);
    // The page is 1 when the current tab has something to list and 0 when it is empty.
    SetPage("Tips", tab == Applications ? !_situation->foreignApplyList.empty() : !gangs.empty());
    SkeinTools::SetGListData<PanelGangDiplomacySituationItem>(
        ItemSituationList, gangs, [this](PanelGangDiplomacySituationItem& item, const auto& gang, int32_t index) {
            item.SetData(index, gang, this);
        });
    // Applications are filled in on every tab, while the other list gets no rows on the last one.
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
    // The old relation is copied when the request is made, as gang is only a reference and may be
    // gone when the reply comes. Asking for the relation that already holds shows no message.
    Ask<LogicDipRelationChangeReq, LogicDipRelationChangeRes>(
        this, {.selfGangId = GameUtils::GangId(), .gangId = gang.gangId, .relationType = relation},
        [from = gang.relationType, relation](const auto&) {
            if (from != relation) ShowMessage_ChangeDiplogmacy(from, relation, true);
        });
}

static std::string HostileDelay(bool isGang)
{
    constexpr int32_t Hour = 60;
    // The setting is in minutes and is passed on in seconds: 60 becomes 3600. It is widened first
    // so that the product can't overflow 32 bits.
    const int32_t minutes = Config<TClientConfig>().Int(isGang ? "eHostileDelay_Gang" : "eHostileDelay_Personal", Hour);
    return UtilityTools::TimeParseToDayOrHourOrMinute(int64_t{minutes} * 60);
}

// An alliance, or peace after hostility, is announced as sent. Going from Alliance to Neutrality
// has words of its own, and turning Hostile tells the delay before it counts. From Neutrality to
// Neutrality nothing is said.
void PanelGangDiplomacy::ShowMessage_ChangeDiplogmacy(int32_t from, int32_t to, bool isGang)
{
    const bool isNeutral = to == RelationType::Neutrality;
    if (to == RelationType::Alliance || (isNeutral && from == RelationType::Hostile))
        Tell("WarNews_ChangeDiplomacy_Tip_Sent");
    else if (isNeutral && from == RelationType::Alliance)
        Tell("WarNews_ChangeDiplomacy_Tip_Neutrality");
    else if (to == RelationType::Hostile)
        UIManager::Instance()->ShowErrorMessage(
            ui::Format(Localization::Get("WarNews_ChangeDiplomacy_Tip_Hostile"), {HostileDelay(isGang)}));
}

// --- What others ask for

// An answer that has come to the player's alliance is only taken note of.
void PanelGangDiplomacy::OnBtnApproveHandle(const Shared<ForeignApplyBean>& apply, bool isAgree)
{
    // Only a question needs an answer sent to the battle; other entries just leave the list.
    if (apply->type == PanelGangDiplomacyApplyItem::OPERRATIONTYPE)
        SocketWorker::Instance()->SendProtocol<LogicDipRelationChangeConfirmReq>({.selfGangId = GameUtils::GangId(),
                                                                                  .gangId = apply->gangId,
                                                                                  .relationType = apply->relationType,
                                                                                  .result = isAgree});
    // The argument must not refer to an element of this very list, which changes during the
    // erasing. The row passes a copy of its own pointer.
    std::erase(_situation->foreignApplyList, apply);
    TryUpdateView();
}
