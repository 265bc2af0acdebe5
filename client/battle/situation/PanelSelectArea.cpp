/*
 * Lets the player pick an area of the battlefield and join it. The reply to the area check is kept
 * in _reply, and from it come the proposed area, the time until the limit falls and the list of
 * areas. _area is the state shared by all steps: the proposal sets it, a tap on the map replaces
 * it, and confirming sends it. Once the server has answered the join, the camera goes to the new
 * place and the panel closes.
 */
#include "client/battle/situation/PanelSelectArea.h"

#include "client/battle/camera/TerrainCamera.h"
#include "client/battle/map/TerrainDatabase.h"
#include "client/battle/situation/Leaving.h"
#include "client/battle/situation/PanelSelectMapArea.h"
#include "client/battle/situation/SitutationManager.h"
#include "client/core/ConfigSets.h"
#include "client/core/Session.h"
#include "client/core/loading/MapFiles.h"
#include "client/core/texts/Localization.h"
#include "client/session/battlefield/CurrentBattle.h"
#include "client/session/player/PlayerManager.h"
#include "client/session/reports/Monitor.h"
#include "client/session/scenes/Game.h"
#include "client/ui/PlayerState.h"
#include "client/ui/Utility.h"
#include "client/ui/waiting/Ask.h"
#include "config/tables/battlefield.h"
#include "config/tables/map.h"
#include "engine/device/Device.h"
#include "engine/draw/Window.h"
#include "engine/files/Files.h"

#include <algorithm>

PANEL(PanelSelectArea, nodes(Map, ItemList, UnlockTime), clicks(OnConfirmClick, OnCloseClick), controllers(Unlock));

void PanelSelectArea::OnCreate()
{
    Listen<NotifyURKicked>(&PanelSelectArea::OnNotifyURKicked);
    Listen<QuitBattlefieldRes>(&PanelSelectArea::OnQuitBattlefieldRes);
    Device::OtherKey().Add(this, &PanelSelectArea::Press);
}

void PanelSelectArea::Start()
{
    SitutationManager::Instance()->ResetLastTime();
    SetData();
    SetProtocol();
    SetStart();
}

void PanelSelectArea::SendProtocol()
{
    AskToShow<AreaCheckReq, AreaCheckRep>(this, {}, &PanelSelectArea::OnAreaCheckRep);
}

void PanelSelectArea::OnAreaCheckRep(const AreaCheckRep::Data& reply)
{
    _reply = reply;
    UpdateAfterProtocol();
}

// The first with room. Who has a city needs no other.
void PanelSelectArea::Propose()
{
    if (!PlayerManager::MainPlayer().CitiesMine().empty()) return;
    const auto open = std::ranges::find_if(_reply.areaMap,
                                           [](const auto& area) { return area.second->currNum < area.second->maxNum; });
    // When all areas are full, _area keeps its former value, which is 1 at first.
    if (open != _reply.areaMap.end()) _area = open->first;
}

void PanelSelectArea::UpdateView()
{
    // Has to come before the map is shown, which marks _area as chosen.
    Propose();
    SetPage("Unlock", _reply.nolimitTime < 1);
    UnlockTime->Fill({Utility::SecondsToTimeLeftString(_reply.nolimitTime)});
    const Battlefield* battlefield = CurrentBattle::Row();
    // Without the battlefield's row neither map nor list is drawn, but the time above is already
    // set.
    if (!battlefield) return;
    // A tap just stores the area here; nothing goes to the server before OnConfirmClick.
    PanelSelectMapArea::Show(*Map, *battlefield, _area, [this](int32_t area) { _area = area; });
    ShowAreas();
}

void PanelSelectArea::ShowAreas()
{
    enum Status { Only, Open, Closed }; // pages of "status"
    constexpr int32_t NoLimit = -1;
    ItemList->ReturnItems();
    const MapDataSet* map = TerrainDatabase::MapSet();
    if (!map) return;
    for (const auto& [area, description] : map->_subarea.areaDepictInfo) {
        const auto known = _reply.areaMap.find(area);
        // Left out are numbers below 1 and areas that the reply does not mention.
        if (area < 1 || known == _reply.areaMap.end()) continue;
        const AreaInfo& places = *known->second;
        // A limitArea of -1 allows all areas, any other value just the one it names. With
        // limitArea 3, area 3 at 10 of 10 is allowed but not open, so it gets the "FULL" text on
        // page Only. Area 5 at 2 of 10 is not allowed and gets the "LOCK" text on page Closed.
        const bool isOnly = area == _reply.limitArea, isAllowed = isOnly || _reply.limitArea == NoLimit;
        const bool isOpen = isAllowed && places.currNum < places.maxNum;
        const char* name = isOpen ? "SELECT_AREA_INFO" : isOnly ? "SELECT_AREA_INFO_FULL" : "SELECT_AREA_INFO_LOCK";
        const std::string count = isOpen ? "{0}/{1}" : Localization::Get("SELECT_AREA_INFO_CITY_NUMBER_ERROR");

        const Ref<ui::Container> item = ItemList->AddItem();
        item->GetController("status")->SetSelectedIndex(isOnly ? Only : isOpen ? Open : Closed);
        item->GetChild("title")->SetText(ui::Format(Localization::Get(name), {area}));
        // The cap matters just for areas that are not open, since an open one has currNum below
        // maxNum.
        item->GetChild("places")->SetText(ui::Format(count, {std::min(places.currNum, places.maxNum), places.maxNum}));
    }
}

void PanelSelectArea::OnConfirmClick(ui::Event&)
{
    Monitor::ChooseSection();
    Ask<AreaJoinReq, AreaJoinRep>(this, {.index = _area}, &PanelSelectArea::OnAreaJoinRep);
}

void PanelSelectArea::OnAreaJoinRep(const AreaJoinRep::Data& reply)
{
    Monitor::Rebirth(SecondsSinceBattleStart());
    // The reply's place is flat, so its y becomes the third coordinate of the logic position.
    TerrainCamera::Instance()->LookAtLogicPos({reply.pos.x, 0, reply.pos.y});
    Close();
}

void PanelSelectArea::OnQuitBattlefieldRes(const QuitBattlefieldRes::Data& answer)
{
    ShowQuitAnswer(answer);
}

void PanelSelectArea::OnNotifyURKicked(const NotifyURKicked::Data&)
{
    Game::ReturnLobby();
}

void PanelSelectArea::OnCloseClick(ui::Event&)
{
    Close();
}

// --- For those who build maps

void PanelSelectArea::Press(engine::Key key)
{
    if (key != engine::Key::Left && key != engine::Key::Right) return;
    const auto& rows = Config<TBattlefield>()._data;
    const bool isBack = key == engine::Key::Left;
    // Compared with a number, isBack counts as 1 or 0. The row shown is the one _preview held
    // before the step: the first press of the right key shows row 0 and leaves _preview at 1.
    if (_preview >= isBack && _preview < static_cast<int32_t>(rows.size()))
        Preview(rows[static_cast<size_t>(_preview)]);
    _preview += isBack ? -1 : 1;
}

void PanelSelectArea::Preview(const Battlefield& battlefield)
{
    // The empty last part ends the path with a separator, so that a file name can be appended
    // directly.
    const std::string folder = (Files::DataFolder() / "Resources" / "map" / "").string();
    const auto archive = Files::Read(folder + battlefield.mapFile() + ".zip");
    std::shared_ptr<MapDataSet> map;
    // If the archive can't be read or yields no map, the present map and picture stay.
    if (!archive || !MapFiles::SaveCachedMap(*archive, folder, battlefield.mapFile(), map) || !map) return;
    // The picture looks up tapped areas in TerrainDatabase, so map and picture have to change
    // together.
    TerrainDatabase::ChangeMap(map);
    Session::EnterBattleData->battleId = battlefield.id;
    PanelSelectMapArea::Show(*Map, battlefield, _area, [this](int32_t area) { _area = area; });
}
