/*
 * Flies the camera along a trip stored with the map and gives the view back afterwards.
 * PlayCameraTripByID looks the trip up and starts a routine, which waits for the battle, remembers
 * the view and launches an object along the stops; Update makes the camera follow that object. The
 * end of the flight, a skip and a newly asked trip meet in EndCameraTrip, which clears up and
 * calls the callback.
 */
#include "client/battle/trips/CameraTripManage.h"

#include "client/battle/camera/TerrainCamera.h"
#include "client/battle/map/TerrainDatabase.h"
#include "client/battle/select/CommandManager.h"
#include "client/battle/select/Selector.h"
#include "client/battle/trips/PanelCameraTrip.h"
#include "client/battle/view/effects/PathFly.h"
#include "client/session/battlefield/BattleScreen.h"
#include "client/session/scenes/Game.h"
#include "client/ui/panels/SkeinManager.h"
#include "client/ui/panels/UIManager.h"
#include "config/tables/map.h"
#include "protocol/messages/ls/view.h"

#include <algorithm>

Ref<CameraTripManage> CameraTripManage::_instance;

void CameraTripManage::PlayCameraTripByID(int32_t id, std::function<void()> callback)
{
    // Ends the old trip before the new callback is stored; otherwise the new one would be called
    // for the end of the old trip.
    if (_isPlaying) EndCameraTrip();
    _callback = std::move(callback);
    static const std::vector<CameraTripBean> none;
    const auto& trips = TerrainDatabase::MapSet() ? TerrainDatabase::MapSet()->_camTrip.cameraTrips : none;
    const auto trip = std::ranges::find(trips, id, &CameraTripBean::id);
    // _isPlaying is still false here, and EndCameraTrip reports back at once. An empty path has to
    // stop here, because PosesOf needs at least one stop.
    if (trip == trips.end() || trip->path.empty()) return EndCameraTrip();
    _isPlaying = true;
    _playing = StartRoutine(PlayCameraTrip(*trip));
}

// A stop's time is that until the next one; the last one shows as long.
static std::vector<PathFly::MyTransform> PosesOf(const CameraTripBean& trip)
{
    std::vector<PathFly::MyTransform> poses;
    float seconds = 0;
    for (const CameraTripNode& stop : trip.path) {
        const auto vector = [](const Vec3& value) { return Vector3(value.x, value.y, value.z); };
        // Each pose carries the time it takes to reach it. Stops with 2, 3 and 4 become poses with
        // 0, 2, 3 and, for the repeated last stop, 4.
        poses.push_back({vector(stop.position), FromEuler(vector(stop.rotation)), seconds});
        seconds = stop.frametime;
    }
    poses.push_back({poses.back().position, poses.back().rotation, seconds});
    poses.front().EaseIO.x = 0.3f;
    // The last real stop, just before its repetition. With a single stop this is the front pose as
    // well.
    poses[poses.size() - 2].EaseIO.y = 0.7f;
    return poses;
}

// It goes on working meanwhile.
static void ShowHud(bool isShown)
{
    if (const auto hud = BattleScreen::Current()) hud->Panel->SetAlpha(isShown);
}

Routine CameraTripManage::PlayCameraTrip(const CameraTripBean& trip)
{
    if (const auto commands = CommandManager::Instance()) commands->StopCurrentCommand();
    if (const auto selector = Selector::Instance()) selector->ClearSelection();
    TerrainCamera::Instance()->FreezingCamera(true);
    // Worked out before the first wait; nothing after it reads trip again.
    const auto poses = PosesOf(trip);
    co_await Until([] { return Game::Instance()->IsEnterWorld; });
    // Remembered once the world has been entered and before the flight moves the camera. A trip
    // ended while still waiting has no view to restore.
    _goBack = [view = TerrainCamera::Instance()->GetViewParam()] {
        TerrainCamera::Instance()->SetViewParam(view);
        TerrainCamera::Instance()->RequestCameraViewSet();
    };
    ShowHud(false);
    _screen =
        SkeinManager::OpenPanelByScriptName<PanelCameraTrip>(ui::Depth::Window, UIManager::Instance()->GetMaxOrder());
    _flight = Object::Make("CameraTrip", &Owner())->Add<PathFly>();
    // Update sends the camera to this object, so it is put at the first stop before it flies.
    _flight->Owner().SetPosition(poses.front().position);
    _flight->Owner().SetRotation(poses.front().rotation);
    _flight->StartFly(poses, [this] { EndCameraTrip(); });
    // Each stop shows another part of the map.
    co_await NextFrame();
    for (const PathFly::MyTransform& stop : poses) {
        // The waits run alongside the flight with the same times, so that each request falls on
        // about the arrival at a stop.
        co_await Seconds(stop._time);
        TerrainCamera::Instance()->RequestCameraViewSet();
    }
}

void CameraTripManage::Update()
{
    if (_flight) TerrainCamera::Instance()->FlyTo(_flight->Owner().Position(), _flight->Owner().Rotation());
}

void CameraTripManage::EndCameraTrip()
{
    // Stopped first, so that a skip during one of its waits doesn't let the routine go on and
    // build the flight or the screen later.
    _playing.Stop();
    _isPlaying = false;
    if (_flight) _flight->Owner().Destroy();
    if (_screen) _screen->Owner().Destroy();
    ShowHud(true);
    // Emptied as it is called, so a second ending doesn't set an old view again.
    if (_goBack) std::exchange(_goBack, nullptr)();
    TerrainCamera::Instance()->FreezingCamera(false);
    // Whoever is told may begin the next one.
    if (const auto callback = std::exchange(_callback, nullptr)) callback();
}
