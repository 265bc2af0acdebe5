/*
 * Asks the server which alliance holds which territories, then colours the map and fills the list
 * from the same reply. The alliances are sorted by score first, and from there on one index stands
 * for the alliance, its colour and its place in the list. The colours are set on the territory
 * picture in the reply, while Update paints it and passes the texture on.
 */
#include "client/battle/situation/PanelGangSituationMap.h"

#include "client/battle/situation/PanelGangSituationMapRankItem.h"
#include "client/battle/situation/SitutationManager.h"
#include "client/core/ConfigSets.h"
#include "client/ui/panels/ListRows.h"
#include "client/ui/panels/ShowIcon.h"
#include "client/ui/waiting/Ask.h"
#include "config/tables/battlefield.h"
#include "config/tables/map.h"
#include "config/tables/settings.h"
#include "engine/maths/Random.h"

#include <algorithm>
#include <unordered_map>

PANEL(PanelGangSituationMap, nodes(GRankList, GMapNameText, GMapIdText, GBGLoader, GStituationLoader),
      controllers(isNull));

static constexpr Colour Nobody{0.5f, 0.5f, 0.5f, 1};

void PanelGangSituationMap::Start()
{
    // The battle's data must be there before this panel opens, as it is used without a test.
    const auto& battle = *Session::EnterBattleData;
    GMapNameText->SetText(SitutationManager::Instance()->BattleName());
    GMapIdText->Fill({battle.id});
    if (const Battlefield* battlefield = Config<TBattlefield>().Get(battle.battleId))
        ShowIcon(GBGLoader, battlefield->mapFile(), "局势图");
    SetPage("isNull", "some"); // until the server says that there is none
    RequestMap();
    SetStart();
}

void PanelGangSituationMap::RequestMap()
{
    const auto& battle = *Session::EnterBattleData;
    AskToShow<GangSituationMapReq, GangSituationMapRes>(this, {.battleId = battle.battleId, .sceneId = battle.id},
                                                        &PanelGangSituationMap::OnGangSituationMapRes);
}

static std::vector<Colour> ReadPalette()
{
    std::vector<Colour> palette;
    // Rows whose text isn't a colour are left out, so the palette can be shorter than the table.
    for (const ColorNumber& row : Config<TColorNumber>()._data)
        if (const auto colour = Colour::FromText(row.serialNumber())) palette.push_back(*colour);
    return palette;
}

static Colour AnyColour()
{
    // Whole numbers from 0 to 255 become parts from 0 to 1.
    const auto part = [] { return static_cast<float>(RandomBelow(256)) / 255; };
    return {part(), part(), part(), 1};
}

void PanelGangSituationMap::OnGangSituationMapRes(const GangSituationMapRes::Data& reply)
{
    // This is a copy, because the reply is constant and the list has to be sorted.
    auto gangs = reply.gangSituationMapList;
    // The highest score comes first, and equal scores keep the server's order.
    std::ranges::stable_sort(gangs, std::greater(), [](const auto& gang) { return gang->score; });
    std::vector<Colour> colours = ReadPalette();
    // Both the map and the list look colours up by the alliance's index, so there must be at least
    // as many as alliances. With 10 in the palette and 12 alliances, the last two get random ones.
    while (colours.size() < gangs.size())
        colours.push_back(AnyColour());

    // The holder's colour by territory. If two alliances name the same territory, the later one,
    // with no higher score, has it.
    std::unordered_map<int32_t, Colour> held;
    for (size_t i = 0; i < gangs.size(); i++)
        // What belongs to the map's own inhabitants stays without a colour.
        if (!gangs[i]->_gangName.starts_with("##MAP_MAP_"))
            for (const int32_t territory : gangs[i]->terIdList)
                held[territory] = colours[i];
    // Goes through all territories of the map and not just the held ones, so that those without a
    // holder turn grey.
    for (const auto& [territory, pixels] : SitutationManager::SubAreaCuts()) {
        const auto holder = held.find(territory);
        _picture.SetColour(territory, holder == held.end() ? Nobody : holder->second);
    }
    SetPage("isNull", !gangs.empty());
    // The list is sorted, so its front has the highest score; an empty list has no front.
    const int32_t highest = gangs.empty() ? 0 : gangs.front()->score;
    SetGListRows<PanelGangSituationMapRankItem>(GRankList, gangs.size(),
                                                [gangs, highest, colours](auto& item, int32_t index) {
                                                    item.SetData(index + 1, highest, colours[index], *gangs[index]);
                                                });
}

void PanelGangSituationMap::Update()
{
    // The loader is given the texture when Paint returns true, and is left alone otherwise.
    if (_picture.Paint()) GStituationLoader->SetTexture(_picture.GetTexture());
}
