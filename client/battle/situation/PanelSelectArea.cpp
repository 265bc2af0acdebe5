#include "client/battle/situation/PanelSelectArea.h"

#include "client/battle/camera/TerrainCamera.h"
#include "client/battle/map/TerrainDatabase.h"
#include "client/battle/situation/Leaving.h"
#include "client/battle/situation/PanelSelectMapArea.h"
#include "client/battle/situation/SitutationManager.h"
#include "client/core/ConfigSets.h"
#include "client/core/texts/Localization.h"
#include "client/core/time/ServerClock.h"
#include "client/session/battlefield/BattlefieldSwitches.h"
#include "client/session/battlefield/CurrentBattle.h"
#include "client/session/player/PlayerManager.h"
#include "client/session/reports/Monitor.h"
#include "client/session/scenes/Game.h"
#include "client/ui/Countdown.h"
#include "client/ui/PlayerState.h"
#include "client/ui/Utility.h"
#include "client/ui/boxes/Confirm.h"
#include "client/ui/waiting/Ask.h"
#include "config/tables/battlefield.h"
#include "config/tables/map.h"

#include <algorithm>

PANEL(PanelSelectArea, nodes(Map, ItemList, UnlockTime), clicks(OnConfirmClick, OnCloseClick), controllers(Unlock));

void PanelSelectArea::OnCreate()
{
    Listen<NotifyURKicked>(&PanelSelectArea::OnNotifyURKicked);
    Listen<QuitBattlefieldRes>(&PanelSelectArea::OnQuitBattlefieldRes);
}

void PanelSelectArea::Start()
{
    ItemList->onItemClick.Add(this, [this](ui::Event& event) { Select(_shown.at(event.origin->GetIndex())); });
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
    _unlocked = ServerClock::Now() + reply.nolimitTime * int64_t{1000};
    UpdateAfterProtocol();
}

// Where the player's capital stands; 0: nowhere.
static int32_t OwnArea()
{
    const MapDataSet* map = TerrainDatabase::MapSet();
    const auto capital = PlayerManager::Instance()->GetCapitalCityAttr();
    const uint8_t* area = map && capital ? map->_subarea.subarea.Get(GameUtils::GetTerrainId(capital->pos)) : nullptr;
    return area ? *area : 0;
}

// The only one that is open, else the first with room where the player isn't yet.
int32_t PanelSelectArea::Propose() const
{
    constexpr int32_t First = 1;
    if (_reply.limitArea >= First) return _reply.limitArea;
    int32_t elsewhere = First; // a full one refuses him, and he keeps what he has
    for (const auto& [area, places] : _reply.areaMap) {
        if (area == OwnArea()) continue;
        if (places->currNum < places->maxNum) return area;
        elsewhere = area;
    }
    return elsewhere;
}

void PanelSelectArea::Select(int32_t area)
{
    _area = area;
    if (const auto picture = Map->GetComponent()) picture->GetController("select")->SetSelectedIndex(area);
    const auto row = std::ranges::find(_shown, area);
    ItemList->SetSelectedIndex(row == _shown.end() ? -1 : static_cast<int>(row - _shown.begin()));
}

void PanelSelectArea::UpdateView()
{
    if (_area == 0) _area = Propose();
    ShowUnlockTime();
    const Battlefield* battlefield = CurrentBattle::Row();
    if (!battlefield) return;
    PanelSelectMapArea::Show(*Map, *battlefield, _area, [this](int32_t area) { Select(area); });
    ShowAreas();
    Select(_area);
}

// Asks again when all areas have opened.
void PanelSelectArea::ShowUnlockTime()
{
    SetPage("Unlock", _reply.nolimitTime < 1);
    if (_reply.nolimitTime < 1) return Countdown::Stop(UnlockTime);
    Countdown::Show(
        UnlockTime, _unlocked, [this] { SetProtocol(); },
        [text = UnlockTime->GetDesigned()](int64_t seconds) {
            return ui::Format(text, {Utility::SecondsToTimeLeftString(static_cast<double>(seconds))});
        });
}

void PanelSelectArea::ShowAreas()
{
    enum Status { Only, Open, Closed }; // pages of "status"
    constexpr int32_t NoLimit = -1;
    ItemList->ReturnItems();
    _shown.clear();
    const MapDataSet* map = TerrainDatabase::MapSet();
    if (!map) return;
    for (const auto& [area, description] : map->_subarea.areaDepictInfo) {
        const auto known = _reply.areaMap.find(area);
        if (area < 1 || known == _reply.areaMap.end()) continue;
        const AreaInfo& places = *known->second;
        const bool isOnly = area == _reply.limitArea, isAllowed = isOnly || _reply.limitArea == NoLimit;
        const bool isOpen = isAllowed && places.currNum < places.maxNum;
        const char* name = isOpen ? "SELECT_AREA_INFO" : isOnly ? "SELECT_AREA_INFO_FULL" : "SELECT_AREA_INFO_LOCK";
        const std::string count = isOpen ? "{0}/{1}" : Localization::Get("SELECT_AREA_INFO_CITY_NUMBER_ERROR");

        const Ref<ui::Container> item = ItemList->AddItem();
        _shown.push_back(area);
        item->GetController("own")->SetSelectedIndex(area == OwnArea());
        item->GetController("status")->SetSelectedIndex(isOnly ? Only : isOpen ? Open : Closed);
        item->GetChild("title")->SetText(ui::Format(Localization::Get(name), {area}));
        item->GetChild("places")->SetText(ui::Format(count, {std::min(places.currNum, places.maxNum), places.maxNum}));
    }
}

void PanelSelectArea::OnConfirmClick(ui::Event&)
{
    if (_area == 0) return SetProtocol(); // the areas haven't been told yet
    // Troops are left when the last city has fallen.
    const PlayerInfo& player = PlayerManager::MainPlayer();
    if (player.CitiesMine().empty() && player._curArmyNum == 0) return Join();
    Confirm(this, "LEAVE_AREA", Localization::Get("LEAVE_AREA_TEXT"), [this] { Join(); });
}

void PanelSelectArea::Join()
{
    Monitor::ChooseSection();
    // Who is refused sees what is still open.
    Ask<AreaJoinReq, AreaJoinRep>(this, {.index = _area}, &PanelSelectArea::OnAreaJoinRep, [this] { SetProtocol(); });
}

void PanelSelectArea::OnAreaJoinRep(const AreaJoinRep::Data& reply)
{
    Monitor::Rebirth(SecondsSinceBattleStart());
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
