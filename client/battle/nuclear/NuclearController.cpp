/*
 * Moves the rocket on its launcher. News about the city decides whether the rocket stands there,
 * and a strike message sends it up and hides it at the end of its way. The running tween in
 * _launch keeps the two apart: while it lasts, news doesn't touch the rocket.
 */
#include "client/battle/nuclear/NuclearAnnouncementManager.h"
#include "client/battle/nuclear/NuclearStrike.h"
#include "client/core/network/SocketWorker.h"
#include "engine/object/Object.h"
#include "engine/object/Tween.h"
#include "protocol/messages/ls/nuclearcity.h"

namespace {

// The launcher of the nuclear city: its rocket stands there once it is complete, and leaves when it is fired.
class NuclearController : public Component {
public:
    Ref<Object> _rocketObj;
    // Of its way up: how, for how many seconds, and to which height.
    Ease _easeType = Ease::QuadIn;
    float _time = 3, _toY = 200;

protected:
    void OnCreate() override
    {
        // Without a rocket no listener is added, so the other methods can use _rocketObj without
        // checking it.
        if (!_rocketObj) return;
        // The resting place has to be noted before the first launch moves the rocket.
        _rocketPosition = _rocketObj->LocalPosition();
        SocketWorker::AddProtListener<LogicNuclearBombAttackRes>(this, &NuclearController::OnLogicNuclearBombAttackRes);
        if (const auto manager = NuclearAnnouncementManager::Instance())
            manager->nuclearCityInfoChangeEvent.Add(this, &NuclearController::NuclearCityInfoChangeEvent);
        // Takes over news that came before this launcher existed, as no event will be raised for
        // it again. The next line does the same for a strike.
        NuclearCityInfoChangeEvent();
        if (NuclearStrike::IsUnderWay()) Launch();
    }

private:
    void NuclearCityInfoChangeEvent()
    {
        // News during the flight would otherwise put the rocket back on its stand, or hide it in
        // mid-air.
        if (_launch.IsRunning()) return;
        const auto manager = NuclearAnnouncementManager::Instance();
        const bool isReady =
            manager && (manager->NuclearCityInfo().resource >= 100 || manager->NuclearCityInfo().restTime > 0);
        // After a flight the rocket is still up at _toY, so it is set back before it may be shown
        // again.
        _rocketObj->SetLocalPosition(_rocketPosition);
        _rocketObj->SetActive(isReady);
    }

    void OnLogicNuclearBombAttackRes(const LogicNuclearBombAttackRes::Data&) { Launch(); }
    void Launch()
    {
        _rocketObj->SetActive(true);
        // The flight changes the height alone and keeps x and z of the start. _toY is a height in
        // the world, not a distance above the stand.
        const Vector3 start = _rocketObj->Position();
        _launch = Tween::Run(_rocketObj.Get(), "height", start.y, _toY, _time,
                             [this, start](float height) {
                                 _rocketObj->SetPosition({start.x, height, start.z});
                             })
                      .SetEase(_easeType)
                      .OnEnd([this] { _rocketObj->SetActive(false); });
    }

    Vector3 _rocketPosition{0};
    Tween _launch;
};

COMPONENT(NuclearController, _rocketObj, _easeType, _time, _toY);

}
