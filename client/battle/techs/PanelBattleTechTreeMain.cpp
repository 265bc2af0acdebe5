/*
 * Runs the window in which the player picks a tree, looks at a technology and pays for its
 * research with goods or crystals. Start listens for BattleTechTreesRep before it asks for the
 * first one, and the answers to later requests arrive at the same listener. There a reply is
 * compared with the one before, to announce researches that have ended, and then goes into _data,
 * from which tabs, layers, laboratories and details are drawn. _curSelectedTechId links the layers
 * with the details, and Select keeps both in step.
 */
#include "client/battle/techs/PanelBattleTechTreeMain.h"

#include "client/battle/techs/PanelBattleTechLabItem.h"
#include "client/battle/techs/PanelStudySuccessDialog.h"
#include "client/core/ConfigSets.h"
#include "client/core/texts/Localization.h"
#include "client/session/player/PlayerManager.h"
#include "client/ui/PlayerState.h"
#include "client/ui/boxes/Confirm.h"
#include "client/ui/goods/Costs.h"
#include "client/ui/goods/PanelTitleResource.h"
#include "client/ui/panels/SkeinTools.h"
#include "client/ui/panels/UIManager.h"
#include "client/ui/waiting/Ask.h"
#include "config/GoodType.h"
#include "config/tables/Lists.h"
#include "config/tables/tech.h"
#include "toolkit/design/Format.h"
#include "toolkit/widgets/Button.h"

#include <fmt/format.h>

PANEL(PanelBattleTechTreeMain,
      nodes(TabCom, TitleResourceCom, GLayerList, GLabList, GConsumeResList, GConsumeCrystalList, GNameLabel, GDescText,
            GConditionText),
      clicks(OnStudyConsumeResClick, OnStudyConsumeCrystalClick, OnShowDescClick, OnCloseClick),
      controllers(Contro_State));

// In the order of BattlefieldTechType, since ShowTabs uses one index for the name, the tab and the
// enum value. The names become part of text keys, such as "PanelBattlefieldTechMain_Naval", so
// their spelling has to match those keys.
static constexpr const char* treeNames[] = {"GroundForces", "Air_and_AT", "Artilliery_and_AA",
                                            "Naval",        "Building",   "Other"};
// Sent to the server as costType, so the order counts: 0 is crystals, 1 is goods.
enum CostType { Crystals, OfGoods };

void PanelBattleTechTreeMain::SetData(int32_t tree)
{
    _curTechType = static_cast<BattlefieldTechType>(tree);
    TabCom->GetController("tab")->SetSelectedIndex(tree);
    SkeinPanel::SetData();
}

void PanelBattleTechTreeMain::Start()
{
    Listen<BattleTechTreesRep>(&PanelBattleTechTreeMain::OnRecvCheckBattlefieldTechRet);
    TabCom->GetController("tab")->onChange.Add(this, &PanelBattleTechTreeMain::OnChangeTab);
    // The stock grows meanwhile.
    PlayerState::PurseChanged().Add(this, [this] {
        if (_data.IsKnown()) RefreshDetailPart();
    });
    SetProtocol();
    SetStart();
}

void PanelBattleTechTreeMain::SendProtocol()
{
    AskToShow<SelectBattleTechTreesReq, BattleTechTreesRep>(this);
}

void PanelBattleTechTreeMain::OnRecvCheckBattlefieldTechRet(const Shared<BattleTechTreesRep::Data>& reply)
{
    // This has to run before Take, which overwrites the old laboratories. The first reply has
    // nothing to be compared with, and Told() would have no data to return.
    if (_data.IsKnown()) {
        const int32_t before[] = {_data.Told().lable1, _data.Told().lable2}, now[] = {reply->lable1, reply->lable2};
        for (int i = 0; i < 2; i++)
            if (before[i] > 0 && before[i] != now[i]) ShowUpgradeTip(before[i]);
    }
    _data.Take(reply);
    UpdateAfterProtocol();
}

void PanelBattleTechTreeMain::ShowUpgradeTip(int32_t tech)
{
    // If both laboratories finish in one reply, the second call finds the dialog of the first and
    // hands its technology to that one.
    auto dialog = UIManager::Instance()->FindPopup<PanelStudySuccessDialog>();
    if (!dialog) dialog = UIManager::Instance()->AddPopupPanel<PanelStudySuccessDialog>();
    if (dialog) dialog->SetData(tech);
}

void PanelBattleTechTreeMain::OnChangeTab(ui::Event&)
{
    _curTechType = static_cast<BattlefieldTechType>(TabCom->GetController("tab")->GetSelectedIndex());
    // The old selection belongs to another tree. With 0, ShowLayers picks the first technology of
    // the new one.
    _curSelectedTechId = 0;
    TryUpdateView();
    GLayerList->GetScroll()->ScrollToTop();
}

// --- The window

void PanelBattleTechTreeMain::UpdateView()
{
    SkeinManager::AddComponentScript<PanelTitleResource>(TitleResourceCom)->SetData();
    ShowTabs();
    ShowLayers();
    ShowLabs();
}

void PanelBattleTechTreeMain::ShowTabs()
{
    for (int i = 0; i < std::ssize(treeNames); i++)
        if (const auto tab = TabCom->GetChildOf<ui::Button>(i))
            tab->SetText(fmt::format("{} ({})",
                                     Localization::Get(std::string("PanelBattlefieldTechMain_") + treeNames[i]),
                                     _data.CountResearchedTechs(static_cast<BattlefieldTechType>(i))));
}

void PanelBattleTechTreeMain::ShowLayers()
{
    // The number goes along with the technologies, because empty layers are left out and the
    // position in the list would not tell it: of layers 1, 2 and 4, the last is at position 2.
    std::vector<std::pair<int32_t, PanelBattleTreeLayer::Techs>> layers;
    for (int32_t layer = 1; layer <= BattleTechs::TECH_BRANCH_NUM; layer++)
        if (auto techs = BattleTechs::GetTechsByTypeVsBranch(_curTechType, layer); !techs.empty())
            layers.emplace_back(layer, std::move(techs));
    // A selection that exists is kept, so a reply doesn't throw the player back to the first
    // technology. Both calls of front() find something, as no empty layer was added.
    if (_curSelectedTechId == 0 && !layers.empty()) _curSelectedTechId = layers.front().second.front()->id;
    _csLayerList.clear();
    SkeinTools::SetGListData<PanelBattleTreeLayer>(GLayerList, layers, [this](auto& item, const auto& layer, int32_t) {
        item.SetData(layer.first, layer.second, _data, [this](int32_t tech) { Select(tech); });
        _csLayerList.push_back(Ref(&item));
    });
    // Comes after the list is filled, since Select goes through _csLayerList, and also draws the
    // details from the new state.
    Select(_curSelectedTechId);
}

void PanelBattleTechTreeMain::ShowLabs()
{
    static constexpr int32_t labs[] = {0, 1};
    SkeinTools::SetGListData<PanelBattleTechLabItem>(GLabList, labs, [this](auto& lab, int32_t index, int32_t) {
        // When the time is over, the server is asked again. Its reply, not the clock here, decides
        // whether the research has ended.
        lab.SetData(index, _data, [this] { SetProtocol(); });
    });
}

void PanelBattleTechTreeMain::OnShowDescClick(ui::Event&)
{
    UIManager::Instance()->ShowTextDialog("PanelBattlefieldTech_Intro");
}

// --- The selected technology

void PanelBattleTechTreeMain::Select(int32_t tech)
{
    _curSelectedTechId = tech;
    // The layers without this technology are told as well, since one of them may hold the former
    // selection.
    for (const auto& layer : _csLayerList)
        layer->OnSelected(tech);
    RefreshDetailPart();
}

// Paid from the capital.
static std::vector<ConsumeData> GoodsFor(const BattleTechTreesCost& cost)
{
    const auto capital = PlayerManager::Instance()->GetCapitalCityAttr();
    const auto city = capital ? PlayerManager::MainPlayer().TryGetCityInfo(capital->id) : Shared<CityInfo>();
    // The first entry names no goods and carries the research time; the goods follow it.
    std::vector<ConsumeData> costs{{.ConsumeCount = cost.costTime}};
    // Here '|' parts the goods and ',' the id from its count, the reverse of the layer limits:
    // "5,100|7,20" is 100 of 5 and 20 of 7.
    for (const auto& [id, count] : config::ReadGoods(cost.costGoods(), '|', ',')) {
        const auto* stock = city ? city->resMap.Get(id) : nullptr;
        // Without a capital, or without such goods in it, the stock counts as 0.
        costs.push_back({id, count, stock ? (*stock)->num : 0});
    }
    return costs;
}

void PanelBattleTechTreeMain::RefreshDetailPart()
{
    const auto* tech = Config<TBattleTechTreesInfo>().Get(_curSelectedTechId);
    const auto* cost = Config<TBattleTechTreesCost>().Get(_curSelectedTechId);
    // With nothing selected, or a row lacking in either table, the details stay as they were.
    if (!tech || !cost) return;
    const auto* effect = Config<TBattleTechTreesLevel>().Get(tech->id);
    GNameLabel->SetText(tech->name());
    GDescText->SetText(tech->content() + (effect ? "\n" + effect->note() : ""));

    enum { Locked, GoodsLacking, Ready, Researching, Researched };
    const BattleTechState state = _data.GetTechState(*tech);
    const std::vector<ConsumeData> goods = GoodsFor(*cost);
    ShowCosts(GConsumeResList, goods);
    ShowCosts(GConsumeCrystalList, CrystalsFor(*cost));
    // The state goes first and the stock matters only for a technology that is ready. None, a
    // lacking level and a shut layer all show as Locked. Too few crystals don't change the page,
    // as only the goods are checked.
    SetPage("Contro_State", state == BattleTechState::Researched      ? Researched
                            : state == BattleTechState::Researching   ? Researching
                            : state != BattleTechState::ReadyResearch ? Locked
                            : IsEnough(goods)                         ? Ready
                                                                      : GoodsLacking);
    if (state == BattleTechState::LevelNotEnough)
        GConditionText->SetText(ui::Format(Localization::Get("PanelBattlefieldTechMain_TreeLimit"), {tech->roleLevel}));
    if (state == BattleTechState::UnlockNumNotEnough)
        GConditionText->SetText(PanelBattleTreeLayer::ConditionOf(_data.UnlockOf(tech->branch), tech->branch));
}

// To begin it, or to end it at once.
std::vector<ConsumeData> PanelBattleTechTreeMain::CrystalsFor(const BattleTechTreesCost& cost) const
{
    const int32_t owned = PlayerManager::MainPlayer()._crystal;
    // During the research only the price for ending it is listed, without a time.
    if (const BattleTechs::Lab* lab = _data.FindLab(cost.techId)) return {{GT_CRYSTAL, lab->crystals, owned}};
    return {{.ConsumeCount = cost.costTime}, {GT_CRYSTAL, cost.costCrystal, owned}};
}

// --- Researching it

void PanelBattleTechTreeMain::Study(int32_t tech, int32_t costType)
{
    // Tested here for both ways of paying. With crystals this comes after the box is confirmed,
    // when the laboratories may have filled up meanwhile.
    if (!_data.HasFreeLab()) return Tell("PanelBattlefieldTech_NotMoreLab");
    Ask<UnlockBattleTechTreesReq, BattleTechTreesRep>(this, {.id = tech, .costType = costType}, [](const auto&) {});
}

void PanelBattleTechTreeMain::OnStudyConsumeResClick(ui::Event&)
{
    const ETechTreeType needed = _data.GetTechTreeType(_curSelectedTechId);
    // Only payment in goods depends on the tree chosen in the lobby; the crystal button doesn't
    // test it.
    if (needed != ETechTreeType::None) return Tell("PanelBattlefieldTechMain_TipRelyOn" + NameOf(needed));
    Study(_curSelectedTechId, OfGoods);
}

void PanelBattleTechTreeMain::OnStudyConsumeCrystalClick(ui::Event&)
{
    // The same button ends a research that is under way and begins one that is not.
    if (_data.FindLab(_curSelectedTechId))
        return PanelBattleTechLabItem::OfferFinish(Ref(this), _data, _curSelectedTechId);
    const auto* cost = Config<TBattleTechTreesCost>().Get(_curSelectedTechId);
    if (!cost) return;
    UIManager::Instance()->ShowCrystalCostBox(Localization::Get("PanelBattlefieldTech_NotEnoughCrystal"),
                                              cost->costCrystal, [window = Ref(this), tech = _curSelectedTechId] {
                                                  if (window) window->Study(tech, Crystals);
                                              });
}
