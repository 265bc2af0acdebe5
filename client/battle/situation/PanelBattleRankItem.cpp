/*
 * Fills one row of a ranking, for a player or for an alliance. Each SetData stores one kind of
 * bean and clears the other, and from then on the bean that is set decides the layout, the texts
 * and what a click does. For players the tab also chooses which numbers go into the four value
 * columns. The ranking panel uses the same class for its list and for the player's own row.
 */
#include "client/battle/situation/PanelBattleRankItem.h"

#include "client/alliance/Joining.h"
#include "client/chat/friends/RoleMenu.h"
#include "client/session/battlefield/BattlefieldSwitches.h"
#include "client/session/player/PlayerManager.h"
#include "client/session/reports/Monitor.h"
#include "client/ui/goods/GoodsManager.h"
#include "client/ui/goods/PanelPartGoods.h"
#include "client/ui/panels/SkeinTools.h"
#include "client/ui/panels/UIManager.h"
#include "client/ui/people/PanelGangFlag.h"

#include <fmt/format.h>

#include <algorithm>

PANEL(PanelBattleRankItem,
      nodes(GBgGraph, Rank, RankChange, NameUp, NameDown, Value1, Value2, Value3, Value4, Icon, GoodsIcon), clicks(),
      controllers(rank, rankChange, tab));

void PanelBattleRankItem::SetData(PanelBattleRank::TabName tab, int32_t index, const Shared<LogicMemnberRankInfo>& bean)
{
    _tabName = tab;
    _index = index;
    _bean = bean;
    // A row can be filled again with the other kind, and a bean left over here would make
    // UpdateView show an alliance.
    _gangBean = {};
    SkeinPanel::SetData();
}

void PanelBattleRankItem::SetData(int32_t index, const Shared<LogicGangRankInfo>& bean)
{
    _tabName = PanelBattleRank::PanelWarNews_Rank_Gang;
    _index = index;
    _bean = {};
    _gangBean = bean;
    SkeinPanel::SetData();
}

void PanelBattleRankItem::Start()
{
    GBgGraph->onClick.Add(this, &PanelBattleRankItem::OnItemClick);
    SetStart();
}

void PanelBattleRankItem::UpdateView()
{
    enum Layout { Member, Gang, Product };
    // The alliance's bean is tested before the tab, so this choice agrees with the one below.
    SetPage("tab", _gangBean ? Gang : _tabName == PanelBattleRank::Special_Product_Rank ? Product : Member);
    if (_gangBean)
        ShowGang();
    else
        ShowMember();
}

void PanelBattleRankItem::ShowRank(int32_t change)
{
    enum Trend { Up, Down, Same, New };
    constexpr int32_t Medals = 3;
    // The first three places have a page each and the rest share the fourth: index 1 gives page 1
    // and the text "2", index 7 gives page 3 and the text "8".
    SetPage("rank", std::min(_index, Medals));
    Rank->SetText(std::to_string(_index + 1));
    RankChange->SetText(std::to_string(change));
    // The change is read as a code: 1 is Up, -1 is Down, 0 is Same and 2 is New. Other values
    // leave the page as it is.
    if (change >= -1 && change <= 2)
        SetPage("rankChange", change == 1 ? Up : change == -1 ? Down : change == 0 ? Same : New);
}

void PanelBattleRankItem::ShowMember()
{
    const LogicMemnberRankInfo& member = *_bean;
    ShowRank(member.rankChange);
    SkeinTools::LoadCharacterIcon(Icon, member.roleIcon(), member.headFrame);
    NameUp->SetText(member.name());
    NameDown->SetText(member.gangName());
    // Without an alliance the second line is hidden. The test looks at the stored field, while the
    // text comes from the accessor.
    NameDown->SetVisible(!member._gangName.empty());
    // Sets all four columns at once; what they mean depends on the tab below.
    const auto show = [this](int32_t one, int32_t two, int32_t three, int32_t four) {
        Value1->SetText(std::to_string(one));
        Value2->SetText(std::to_string(two));
        Value3->SetText(std::to_string(three));
        Value4->SetText(std::to_string(four));
    };
    switch (_tabName) {
    case PanelBattleRank::PanelWarNews_Rank_City:
        return show(member.villageNum, member.resNum, member.militaryNum, member.cityNum);
    case PanelBattleRank::PanelWarNews_Rank_Fight:
        return show(member.battleLevel, member.build, member.dead, member.kill);
    case PanelBattleRank::Special_Product_Rank:
        return ShowProduct();
    // This is the commander ranking. Alliances don't get here, as UpdateView sends them to
    // ShowGang.
    default:
        return show(member.battleLevel, member.fightScore, member.cityNum, member.totalScore);
    }
}

void PanelBattleRankItem::ShowProduct()
{
    // The product layout gets a single number, the amount, in the last column.
    Value4->SetText(std::to_string(_bean->goodsNum));
    const int32_t id = GameUtils::GetProduceGoodsId();
    // The icon is made when the battle has a product and the goods table knows it.
    if (id > 0 && GoodsManager::GetGoods(id))
        SkeinManager::CreateGLoaderObject<PanelPartGoods>(GoodsIcon)->SetData(id, 0, true, 0, false);
}

void PanelBattleRankItem::ShowGang()
{
    const LogicGangRankInfo& gang = *_gangBean;
    ShowRank(gang.rankChange);
    // The flag goes into the same loader that holds the portrait for players.
    SkeinManager::CreateGLoaderObject<PanelGangFlag>(Icon)->SetData(gang.gangFlagBean);
    NameUp->SetText(gang.name());
    NameDown->SetText(gang.leader());
    NameDown->SetVisible(true);
    // Battles are shown against their maximum: 3 of 10 gives "3/10".
    Value2->SetText(fmt::format("{}/{}", gang.battleNum, gang.battleMax));
    Value3->SetText(std::to_string(gang.cityNum));
    Value4->SetText(std::to_string(gang.score));
}

// --- What the player can do with whoever stands there

void PanelBattleRankItem::OnItemClick(ui::Event& event)
{
    if (_gangBean) {
        // The alliance is noted for the reports before its panel opens.
        Monitor::context.gangContext = {_gangBean->gangId, _gangBean->name()};
        const bool withBattlefield = true;
        return UIManager::Instance()->OpenPanel("PanelGangInfo", _gangBean->gangId, withBattlefield);
    }
    const PlayerInfo& player = PlayerManager::MainPlayer();
    // A click on the player's own row opens no menu.
    if (_bean->roleId == player._id) return;
    std::vector<std::string> entries{RoleMenu::Details, RoleMenu::PrivateChat, RoleMenu::AddFriend, RoleMenu::Block};
    // An invitation is offered when the player has an alliance and the other one has none.
    if (player._ganId > 0 && _bean->gangId <= 0) entries.push_back(RoleMenu::InviteToGang);
    // The menu keeps the member and not the row, because the row may stand for somebody else by
    // the time an entry is chosen.
    UIManager::Instance()->ShowCommonPopUpMenu(
        event.place, std::move(entries), [member = _bean](int32_t, const std::string& entry) {
            // Joining handles the invitation; the other entries go to RoleMenu.
            if (entry == RoleMenu::InviteToGang) return Joining::InviteInBattle(member->roleId, "PanelBattleRankItem");
            RoleMenu::Choose(entry, {.id = member->roleId, .name = member->name(), .isFromBattle = true});
        });
}
