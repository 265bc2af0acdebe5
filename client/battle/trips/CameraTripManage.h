#pragma once

#include "client/names.h"
#include "engine/object/Object.h"

#include <functional>

class PanelCameraTrip;
class PathFly;
namespace qv {
struct CameraTripBean;
struct ViewParam;
}

// Shows the player a part of the map: the camera goes its own way, as the map has it. A tap ends that.
class CameraTripManage : public Component {
public:
    // None outside a battle.
    static Ref<CameraTripManage> Instance() { return _instance; }

    // From the moment in which it was asked for; it may still wait for the battle to begin.
    bool IsPlayingTrip() const { return _isPlaying; }
    // Calls when it has ended: at once for a trip that the map doesn't have. A trip that plays ends before.
    void PlayCameraTripByID(int32_t id, std::function<void()> callback = {});
    void SkipCameraTrip() { EndCameraTrip(); }

    void Update() override;

protected:
    void OnCreate() override { _instance = this; }

private:
    Routine PlayCameraTrip(const CameraTripBean& trip);
    void EndCameraTrip();

    static Ref<CameraTripManage> _instance;
    bool _isPlaying = false;
    std::function<void()> _callback;
    Routine _playing;
    Ref<PathFly> _flight; // that the camera follows
    std::function<void()> _goBack;
    Ref<PanelCameraTrip> _screen;
};
