/*
 * Draws the battlefield in layers: coloured territories, marks for cities and votes, NPC markers,
 * and the outline of the chosen territory. Whenever it's enabled it asks for the diagram, whose
 * answer recolours the picture and rebuilds the city and NPC marks, while Update paints and keeps
 * the result for the next opening. A tap picks the nearest territory and asks about it, and the
 * answer reaches the listeners of OnChosen. Places are shares of the map from the bottom left, so
 * y is turned over wherever they become places in the interface.
 */
#include "client/battle/situation/PanelSituationMap.h"

#include "client/battle/map/SpecialCities.h"
#include "client/battle/map/TerrainDatabase.h"
#include "client/battle/map/Territory.h"
#include "client/battle/situation/PanelNpcRefeshPoint.h"
#include "client/battle/situation/PanelSituationMain.h"
#include "client/battle/situation/PanelSpecialNpcPoint.h"
#include "client/battle/situation/SeenPoints.h"
#include "client/battle/situation/SitutationManager.h"
#include "client/battle/situation/TerritoryPixels.h"
#include "client/core/ConfigSets.h"
#include "client/session/battlefield/BattlefieldSwitches.h"
#include "client/session/battlefield/CurrentBattle.h"
#include "client/ui/panels/ShowIcon.h"
#include "client/ui/panels/SkeinTools.h"
#include "client/ui/waiting/Ask.h"
#include "config/tables/Lists.h"
#include "config/tables/battlefield.h"
#include "config/tables/entry.h"
#include "config/tables/map.h"
#include "config/tables/territory.h"
#include "config/tables/weapon.h"
#include "engine/draw/Texture.h"
#include "toolkit/widgets/Builder.h"
#include "toolkit/widgets/Loader.h"

#include <algorithm>
#include <cmath>

PANEL(PanelSituationMap, nodes(Bg, TexMap, Outline, Npcs));

static constexpr float Reach = 15; // blocks: whoever taps farther away from any territory means none

static const Battlefield* CurrentRow()
{
    return CurrentBattle::Row();
}

// --- Places

Vector2 PanelSituationMap::ShareOf(Vector2 logicPos)
{
    // A plain scale without an offset, so it serves for sizes as well as places. Halfway along a
    // side of 100 blocks is 50 / 100 = 0.5. The max keeps a side of 0 from dividing by zero.
    return logicPos / TerrainDatabase::BlockSide / static_cast<float>(std::max(TerrainDatabase::Side(), 1));
}

Vector2 PanelSituationMap::ShareOfTerritory(int32_t territory)
{
    // Half a block leads from the corner of the block to its middle: block 9 of 100 gives 0.095.
    return (TerrainDatabase::PlaceOf(territory) + 0.5f) / static_cast<float>(std::max(TerrainDatabase::Side(), 1));
}

// --- What is told

void PanelSituationMap::OnCreate()
{
    Listen<SituationDiagramRes>(&PanelSituationMap::OnSituationDiagramRes);
    Listen<CityBelongInfoRes>(&PanelSituationMap::OnCityBelongInfoRes);
}

MapMarks& PanelSituationMap::Marks()
{
    // Made on first use, because others may switch layers or set votes before any diagram has
    // come.
    if (!_marks) _marks = MapMarks::Create(Panel);
    return *_marks;
}

void PanelSituationMap::Start()
{
    if (const Battlefield* battlefield = CurrentRow()) ShowIcon(Bg, battlefield->mapFile(), "局势图");
    Panel->onClick.Add(this, &PanelSituationMap::OnMapClick);
    SetStart();
}

void PanelSituationMap::OnEnable()
{
    AskToShow<SituationDiagramReq, SituationDiagramRes>(this);
}

void PanelSituationMap::OnSituationDiagramRes(const SituationDiagramRes::Data& reply)
{
    Colour(reply.cities);
    CreateIcons(reply.cities);
    // Both kinds of NPC markers share this container, so it's emptied once, before either is
    // added.
    Npcs->RemoveChildren();
    CreateNpcRefreshIcon(reply.npcRefreshList);
    CreateSpecialNpcShow();
}

// By the upper four bits of what the server tells of a city.
static engine::Colour GetColorByType(int32_t owner)
{
    static const engine::Colour colours[] = {
        engine::Colour::FromBytes(255, 0, 0),     // an enemy
        engine::Colour::FromBytes(0, 255, 0),     // a friend
        engine::Colour::FromBytes(0, 0, 255),     // the player
        engine::Colour::FromBytes(255, 235, 4),   // nobody
        engine::Colour::FromBytes(255, 52, 110),  // hostile NPCs
        engine::Colour::FromBytes(140, 182, 130), // friendly NPCs
        engine::Colour::FromBytes(51, 204, 255),  // a friendly alliance
        engine::Colour::FromBytes(255, 255, 255), // one that has surrendered
    };
    constexpr auto Unknown = static_cast<int32_t>(std::size(colours));
    // The four bits go up to 15, and a territory the server left out comes as -1; whatever has no
    // colour of its own turns grey.
    return owner >= 0 && owner < Unknown ? colours[owner] : engine::Colour::FromBytes(135, 137, 143);
}

// The next opening paints only what has changed since.
void PanelSituationMap::KeepPicture()
{
    // Picture and cities belong together: ShowKeptPicture reads the colours of the kept pixels
    // back from the cities.
    SituationDatas& kept = SitutationManager::Instance()->SituationData;
    kept.colorArray.Replace(_picture.GetTexture()->ToPng());
    kept.situationMap = _cities;
}

void PanelSituationMap::ShowKeptPicture()
{
    const SituationDatas& kept = SitutationManager::Instance()->SituationData;
    if (kept.colorArray.Size() == 0) return;
    std::unordered_map<int32_t, engine::Colour> colours;
    for (const auto& [territory, city] : kept.situationMap)
        colours[territory] = GetColorByType(city >> 4);
    _picture.Continue(Texture::FromPng(kept.colorArray.View()), std::move(colours));
    TexMap->SetTexture(_picture.GetTexture());
}

void PanelSituationMap::Colour(const Map<int32_t, uint8_t>& cities)
{
    // Goes before the loop, so that the new colours are set on top of the kept ones rather than
    // replaced by them.
    if (!_picture.GetTexture()) ShowKeptPicture();
    _cities = cities;
    for (const auto& [territory, pixels] : SitutationManager::SubAreaCuts()) {
        if (!IsCityLand(territory)) continue;
        // A byte of 33 is 2 * 16 + 1: owner 2, the player, and kind 1, which IconOf turns into the
        // capital's icon.
        const uint8_t* city = cities.Get(territory);
        _picture.SetColour(territory, GetColorByType(city ? *city >> 4 : -1));
    }
}

void PanelSituationMap::Update()
{
    if (!_picture.Paint()) return;
    TexMap->SetTexture(_picture.GetTexture());
    KeepPicture();
}

// --- Marks

// By the lower four bits, which also tell what NPCs hold. Ordinary cities have none.
static const char* IconOf(int64_t kind)
{
    switch (kind) {
    case 1:
        return "IconCapital";
    case 2:
        return "IconGang";
    case 3:
        return "IconMonument";
    case 5:
        return GameUtils::IsHideSurrender() ? nullptr : "IconSurrender";
    case 10:
        return "IconNPC10";
    case 11:
        return "IconNPC11";
    case 12:
        return "IconNPC12";
    case 13:
        return "GNuclearCityIcon";
    default:
        return nullptr;
    }
}

static int64_t BelongOf(int32_t territory)
{
    const TerDepictInfo* place = TerrainDatabase::MapSet()->_subarea.terDepictInfo.Get(territory);
    // Only the NPC kinds 10 to 12 count here; a belong of 3 gives 0 and so no icon, though the
    // server's kind 3 is a monument.
    return place && place->belong >= 10 && place->belong <= 12 ? place->belong : 0;
}

void PanelSituationMap::CreateIcons(const Map<int32_t, uint8_t>& cities)
{
    Marks().Clear(MapMarks::City);
    Marks().Clear(MapMarks::SpecialCity);
    const Battlefield* battlefield = CurrentRow();
    const std::string mapFile = battlefield ? battlefield->mapFile() : "";
    const auto& places = Config<TMapDataEditor>();
    for (const auto& [territory, pixels] : SitutationManager::SubAreaCuts()) {
        if (!IsCityLand(territory)) continue;
        const auto add = [&, at = ShareOfTerritory(territory)](MapMarks::Layer layer, const std::string& icon) {
            Marks().Add(layer, icon, at);
        };
        const MapDataEditor* place = places.Get({mapFile, territory});
        const auto* rule = Config<TSpecialCityRules>().Get(GameUtils::GetCityRuleId(territory));
        const uint8_t* city = cities.Get(territory);
        // For a city the server tells of, the map's icon counts only if the map also has a text
        // about it; else the kind in the lower bits decides. A byte of 18 then gives 18 & 15 = 2,
        // the gang's icon. Cities it doesn't tell of need no such text.
        const bool hasIcon = place && !place->_cityIcon.empty() && (!city || !place->_cityInfo.empty());
        if (rule && !rule->_thumbnailIcon.empty())
            add(MapMarks::SpecialCity, rule->thumbnailIcon());
        else if (hasIcon)
            add(MapMarks::City, place->cityIcon());
        else if (const char* icon = IconOf(city ? *city & 15 : BelongOf(territory)))
            add(MapMarks::City, icon);
    }
}

void PanelSituationMap::SetVotes(const DeclareWinInfoRep::Data& vote)
{
    // An answer without votes leaves the marks of the last one in place.
    if (vote.layoutMap.empty()) return;
    constexpr int32_t Yes = 1, No = 2;
    constexpr Vector2 BesideTheCity{26, -26};
    Marks().Clear(MapMarks::Vote);
    for (const auto& [territory, choice] : vote.layoutMap)
        if (choice == Yes || choice == No)
            Marks().Add(MapMarks::Vote, choice == Yes ? "IconYes" : "IconNo", ShareOfTerritory(territory),
                        BesideTheCity);
}

// --- NPCs

// "X|Y" in whole numbers.
static std::optional<Vector2> ReadPlace(const std::string& text)
{
    // "120|80" gives two parts and so a place, while "120" gives none.
    const auto parts = config::ReadInts(text, '|');
    if (parts.size() != 2) return {};
    return PanelSituationMap::ShareOf({parts[0], parts[1]});
}

// A marker of its own class, with its middle there.
template <class Marker>
static Ref<Marker> AddMarker(const Ref<ui::Container>& map, Vector2 share)
{
    const auto marker = SkeinTools::CreateGComponentWithScript<Marker>(map);
    // SetPlace takes the top left corner, hence half the size is taken off. On a map of 1000 by
    // 800, a marker of 40 by 40 at share (0.25, 0.75) goes to (230, 180).
    marker->Panel->SetPlace(Vector2(share.x, 1 - share.y) * map->GetSize() - marker->Panel->GetSize() / 2.f);
    return marker;
}

void PanelSituationMap::CreateNpcRefreshIcon(const std::vector<Shared<NpcRefreshBean>>& points)
{
    std::string shown;
    for (const auto& point : points) {
        const NpcRefresh* row = Config<TNpcRefresh>().Get({point->id, CurrentBattle::Id()});
        if (!row || row->displayOnMap == 0) continue;
        const auto born = ReadPlace(point->_bornPos), attacked = ReadPlace(point->_attackPos);
        if (born && attacked && row->atkpathshow == 1) CreateNpcAttackPath(*born, *attacked);
        if (born) AddMarker<PanelNpcRefeshPoint>(Npcs, *born)->SetData(*row);
        shown += std::to_string(point->id) + "|";
    }
    // The list is captured by value, as the local is gone when this runs. Points 7 and 12 are kept
    // as "7|12|".
    After(1, [shown] { SeenPoints::Keep(SeenPoints::NpcRefresh, shown); });
}

void PanelSituationMap::CreateNpcAttackPath(Vector2 from, Vector2 to)
{
    constexpr float Gap = 10; // the arrow doesn't cover what it leads to
    const Vector2 size = Npcs->GetSize(), start = Vector2(from.x, 1 - from.y) * size,
                  way = Vector2(to.x, 1 - to.y) * size - start;
    const auto path =
        ui::Builder::CreateFrom(SkeinManager::GetLocalUrl("局势图", "npcRefreshAttackPath"), &Npcs->Owner());
    Npcs->AddChild(path);
    // From (200, 500) to (500, 100) the way is (300, -400), 500 long, so the arrow becomes 490
    // long and is turned by about -53 degrees. It's centred on the middle of the way, which leaves
    // 5 free at each end, and turns about its own middle. The size must be set before the place,
    // which is reckoned from it.
    path->SetSize({std::max(glm::length(way) - Gap, 0.f), path->GetHeight()});
    path->SetPivot({0.5f, 0.5f});
    path->SetPlace(start + (way - path->GetSize()) / 2.f);
    path->SetRotation(glm::degrees(std::atan2(way.y, way.x)));
}

void PanelSituationMap::CreateSpecialNpcShow()
{
    const auto window = PanelSituationMain::Instance();
    if (!window) return;
    std::string shown;
    // The window's list is read anew with each diagram, so one that arrives later shows at the
    // next.
    for (const auto& npc : window->NpcShowList()) {
        const CombatWeaponInfo* weapon = Config<TCombatWeaponInfo>().Get(npc->weaponId);
        if (!weapon || weapon->_npcMapIcon.empty()) continue;
        AddMarker<PanelSpecialNpcPoint>(Npcs, ShareOf({npc->dest.x, npc->dest.y}))
            ->SetData(npc, [this, weapon](const NpcPosBean& npc) {
                // Letting the territory go also makes OnCityBelongInfoRes drop an answer still on
                // its way, which would replace this NPC's description.
                Select(0);
                const CityBelongInfoRes::Data place{.terId = GameUtils::GetTerrainId(npc.dest),
                                                    ._cityName = weapon->name()};
                OnChosen.Raise(&place, weapon->description());
            });
        shown += SeenPoints::NameOf(npc->id) + "|";
    }
    After(1, [shown] { SeenPoints::Keep(SeenPoints::SpecialNpc, shown); });
}

// --- What the player chooses

void PanelSituationMap::OnMapClick(ui::Event& event)
{
    const Vector2 part = Panel->FromStage(event.place) / Panel->GetSize();
    // A tap 30% from the left and 25% from the top, on a side of 100 blocks, is block (30, 75).
    const Vector2 block = Vector2(part.x, 1 - part.y) * static_cast<float>(TerrainDatabase::Side());
    int32_t nearest = 0;
    float away = Reach;
    for (const auto& [territory, pixels] : SitutationManager::SubAreaCuts()) {
        const float distance = glm::distance(TerrainDatabase::PlaceOf(territory), block);
        // The first territory may lie exactly at Reach, but later ones must be strictly nearer, so
        // a tie stays with the one found first.
        if (nearest == 0 ? distance <= away : distance < away) {
            nearest = territory;
            away = distance;
        }
    }
    // A second tap lets it go.
    Select(nearest == _lastTerId ? 0 : nearest);
    if (_lastTerId == 0) return OnChosen.Raise(nullptr, "");
    AskQuietly<CityBelongInfoReq, CityBelongInfoRes>(this, {.terId = _lastTerId});
}

// Another map may have asked, or the player has gone on.
void PanelSituationMap::OnCityBelongInfoRes(const CityBelongInfoRes::Data& reply)
{
    if (_lastTerId != 0 && reply.terId == _lastTerId) OnChosen.Raise(&reply, "");
}

// Its outline lies on a picture of its own, as large as the territory.
void PanelSituationMap::Select(int32_t territory)
{
    _lastTerId = territory;
    const auto pixels = TerritoryPixels::Of(territory);
    Outline->SetVisible(!pixels.empty());
    if (pixels.empty()) return;
    glm::ivec2 low(TerritoryPicture::MAP_SIZE), high(0);
    for (const int32_t packed : pixels) {
        const TerritoryPixels::Pixel pixel(packed);
        low = glm::min(low, {pixel.x, pixel.y});
        high = glm::max(high, {pixel.x, pixel.y});
    }
    high = glm::min(high, TerritoryPicture::MAP_SIZE - 1);
    // Both ends count: columns 10 to 29 are 29 - 10 + 1 = 20 wide.
    const glm::ivec2 size = glm::max(high - low + 1, 1);
    const auto drawing = std::make_shared<Texture>(size.x, size.y);
    for (const int32_t packed : pixels) {
        const TerritoryPixels::Pixel pixel(packed);
        if (pixel.kind != TerritoryPixels::Inside) drawing->SetPixel(pixel.x - low.x, pixel.y - low.y, {});
    }
    const Vector2 scale = Panel->GetSize() / static_cast<float>(TerritoryPicture::MAP_SIZE);
    Outline->SetTexture(drawing);
    // Pixel rows count from the bottom and places from the top, so the highest row decides: if
    // that is 59, the outline begins MAP_SIZE - 60 rows down. The scale turns pixels of the
    // picture into units of the panel.
    Outline->SetPlace(Vector2(low.x, TerritoryPicture::MAP_SIZE - 1 - high.y) * scale);
    Outline->SetSize(Vector2(size) * scale);
}
