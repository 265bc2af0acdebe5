/*
 * Fills the record panel from a single server reply. Start picks the page and asks for the record
 * of the current battle; the reply's handler then sets the texts, the flag and two lists of names.
 * Members arrive as a map from name to position, which the helper functions split by position.
 */
#include "client/battle/situation/PanelPlotRecord.h"

#include "client/core/texts/Localization.h"
#include "client/core/time/UtilityTools.h"
#include "client/session/battlefield/CurrentBattle.h"
#include "client/ui/panels/SkeinManager.h"
#include "client/ui/people/PanelGangFlag.h"
#include "client/ui/waiting/Ask.h"

PANEL(PanelPlotRecord, nodes(Info1, Info2, Info3, Info4, RootList, GangFlag), clicks(OnCloseClick),
      controllers(window));

// Values of a record's members.
enum Position : int32_t { Leader = 1, Second, Third };

void PanelPlotRecord::Start()
{
    // A panel that has a parent shows as a page, one without as a popup.
    SetPage("window", Panel->GetParent() ? "page" : "popup");
    AskToShow<LobbyBattlePlotRecordReq, LobbyBattlePlotRecordRep>(this, {.battleId = CurrentBattle::Id()},
                                                                  &PanelPlotRecord::OnLobbyBattlePlotRecordRep);
    SetStart();
}

static std::vector<std::string> GetNamesByPosition(const Map<std::string, int32_t>& members, Position wanted)
{
    // Without a record the block gets eight dashed rows. A record that merely has nobody at this
    // position gives an empty list instead.
    if (members.empty()) return std::vector<std::string>(8, "- - - - - - - - - - - - - -");
    std::vector<std::string> names;
    for (const auto& [name, position] : members)
        if (position == wanted) names.push_back(name);
    return names;
}

// One of the blocks of names below each other.
static void ShowNames(const Ref<ui::Node>& block, const char* title, const std::vector<std::string>& names)
{
    const auto component = block.As<ui::Container>();
    component->GetChild("n0")->SetText(Localization::Get(title));
    const auto list = component->GetChild<ui::List>("n2");
    // Rows from before would otherwise stay above the new ones.
    list->ReturnItems();
    for (const std::string& name : names)
        list->AddItem()->SetText(name);
}

void PanelPlotRecord::OnLobbyBattlePlotRecordRep(const LobbyBattlePlotRecordRep::Data& reply)
{
    // With no members the four texts stay as they are, while the flag and the dashed lists are
    // still set.
    if (!reply.members.empty()) {
        const auto leaders = GetNamesByPosition(reply.members, Leader);
        Info1->SetText(ui::Format("{0:yyyy-MM-dd HH:mm:ss}Z", {ui::Moment{UtilityTools::UtcToServerTime(reply.time)}}));
        Info2->SetText(UtilityTools::TimeParseTod_h_m_s(reply.costTime));
        Info3->SetText(reply.gangName());
        Info4->SetText(leaders.empty() ? "" : leaders.front());
    }
    SkeinManager::CreateGLoaderObject<PanelGangFlag>(GangFlag)->SetData(reply.gangFlagBean);
    ShowNames(RootList->GetChild(0), "BATTLE_PLOT_RECORD_INFO5", GetNamesByPosition(reply.members, Second));
    ShowNames(RootList->GetChild(1), "BATTLE_PLOT_RECORD_INFO6", GetNamesByPosition(reply.members, Third));
}

void PanelPlotRecord::OnCloseClick(ui::Event&)
{
    Close();
}
