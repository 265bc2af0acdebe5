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

// The first with room. Who has a city needs no other.
int32_t PanelSelectArea::Propose() const
{
    constexpr int32_t First = 1;
    if (PlayerManager::MainPlayer().CitiesMine().empty())
        for (const auto& [area, places] : _reply.areaMap)
            if (places->currNum < places->maxNum) return area;
    return First;
}

void PanelSelectArea::UpdateView()
{
    if (_area == 0) _area = Propose();
    ShowUnlockTime();
    const Battlefield* battlefield = CurrentBattle::Row();
    if (!battlefield) return;
    PanelSelectMapArea::Show(*Map, *battlefield, _area, [this](int32_t area) { _area = area; });
    ShowAreas();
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
        item->GetController("status")->SetSelectedIndex(isOnly ? Only : isOpen ? Open : Closed);
        item->GetChild("title")->SetText(ui::Format(Localization::Get(name), {area}));
        item->GetChild("places")->SetText(ui::Format(count, {std::min(places.currNum, places.maxNum), places.maxNum}));
    }
}

void PanelSelectArea::OnConfirmClick(ui::Event&)
{
    if (_area == 0) return SetProtocol(); // the areas haven't been told yet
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
