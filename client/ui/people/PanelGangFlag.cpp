/*
 * Shows an alliance's badge on a ground chosen by its flag level, with up to three stars for its
 * battle score. SetData stores the flag and UpdateView draws it; without a badge it only switches
 * the page. A tap leads to the player's own alliance, or to joining one. The drawing of the stars
 * is static, so that other windows can use it on their own lists.
 */
#include "client/ui/people/PanelGangFlag.h"

#include "client/core/ConfigSets.h"
#include "client/core/Session.h"
#include "client/ui/PlayerState.h"
#include "client/ui/goods/CostList.h"
#include "client/ui/panels/ShowIcon.h"
#include "client/ui/panels/UIManager.h"
#include "config/tables/gang.h"
#include "engine/Log.h"

PANEL(PanelGangFlag, nodes(GangIcon, BgBadage, StartList), controllers(League_IsHave, HaveLight));

namespace {

struct Ground {
    int32_t flagLevel;
    const char* picture;
    bool glows;
};

constexpr Ground Grounds[] = {
    {1001, "bg_gang_purple", true}, {1002, "bg_gang_purple", false}, {10011, "bg_gang_org", true},
    {10012, "bg_gang_org", false},  {10021, "bg_gang_gold", true},   {10022, "bg_gang_gold", false},
};

// Looks for an exact match. A level that isn't listed gets the red ground without light: 1001 is
// purple with light, 1003 is red.
Ground GroundOf(int32_t flagLevel)
{
    for (const Ground& each : Grounds)
        if (each.flagLevel == flagLevel) return each;
    return {flagLevel, "bg_gang_red", false};
}

}

void PanelGangFlag::SetData(const GangFlagBean& flag, bool isNeedClick)
{
    _bean = flag;
    _isNeedClick = isNeedClick;
    SkeinPanel::SetData();
}

void PanelGangFlag::SetData()
{
    SetData(GangFlagBean{});
}

void PanelGangFlag::Start()
{
    // Added once at the start, while the flag is read at each tap, so a later SetData can switch
    // tapping on or off.
    Panel->onClick.Add(this, [this](ui::Event&) {
        if (_isNeedClick) ShowGangPanel();
    });
    SetStart();
}

// That of the player's own alliance, whatever flag is shown.
void PanelGangFlag::ShowGangPanel()
{
    const int64_t gangId = Session::EnterBattleData->gangId;
    const auto manager = UIManager::Instance();
    if (gangId < 1) return manager->OpenPanel("PanelJoinGangDialog");
    manager->OpenPanel(GameUtils::IsInBattle() ? "PanelManageGang" : "PanelLobbyManageGang", gangId);
}

void PanelGangFlag::UpdateView()
{
    const std::string badge = _bean.gangIcon();
    const bool isNone = badge.empty() || badge == "nobadge";
    Panel->GetController("League_IsHave")->SetSelectedIndex(isNone);
    // The other nodes keep their last pictures, which is why the page must be set before.
    if (isNone) return;
    const Ground ground = GroundOf(_bean.flagLevel);
    ShowIcon(GangIcon, badge);
    ShowIcon(BgBadage, ground.picture);
    Panel->GetController("HaveLight")->SetSelectedIndex(ground.glows);
    UpdateScoreLevelView(StartList, _bean.scoreLevel);
}

std::string PanelGangFlag::UpdateScoreLevelView(const Ref<ui::List>& stars, int32_t scoreLevel)
{
    constexpr int32_t First = 2; // with a star
    const auto& levels = Config<TLobbyGangBattlescoreLevel>();
    // Levels below 2 borrow the row of level 2 for their star pictures, as a level without stars
    // still shows three grey ones.
    const LobbyGangBattlescoreLevel* level = levels.Get(std::max(scoreLevel, First));
    if (!level) {
        Log::Error("在LobbyGangBattlescoreLevel里找不到军团战绩等级的数据，key = {}", scoreLevel);
        return {};
    }
    int32_t lit = 0;
    // Fills in the number of lit stars.
    GameUtils::GetScoreLevel(scoreLevel, lit);
    for (int32_t i = 0; i < std::min(3, stars->CountChildren()); i++) {
        ShowIcon(stars->GetChild(i), level->icon());
        // With 2 lit, the items 0 and 1 keep their colour and item 2 turns grey.
        stars->GetChild(i)->SetGrey(i >= lit);
    }
    // The name isn't borrowed: level 1 has the pictures of row 2 but the name of row 0.
    const LobbyGangBattlescoreLevel* named = scoreLevel < First ? levels.Get(0) : level;
    return named ? named->name() : "";
}
