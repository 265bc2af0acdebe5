/*
 * Plays a nuclear strike on the map: a warning first, then the explosion, with the music muted
 * from start to end. The message notes the moment of impact, which IsUnderWay compares with the
 * clock, and starts a routine if the area has a place.
 */
#include "client/battle/nuclear/NuclearStrike.h"

#include "client/battle/view/effects/NuclearExplode.h"
#include "client/core/ConfigSets.h"
#include "client/core/loading/ResourceLoader.h"
#include "client/core/network/SocketWorker.h"
#include "client/session/battlefield/CurrentBattle.h"
#include "client/ui/AudioManager.h"
#include "config/tables/battlefield.h"
#include "engine/Clock.h"
#include "engine/Log.h"
#include "engine/assets/Prefab.h"

static constexpr double UntilImpact = 3, AfterImpact = 3;

Ref<NuclearStrike> NuclearStrike::_instance;

bool NuclearStrike::IsUnderWay()
{
    // False too before the first strike, as _impact starts at 0, and when no instance exists.
    return _instance && Clock::Now() < _instance->_impact;
}

void NuclearStrike::OnCreate()
{
    _instance = this;
    SocketWorker::AddProtListener<LogicNuclearBombAttackRes>(this, &NuclearStrike::OnLogicNuclearBombAttackRes);
}

// The scene may end before the silence does.
void NuclearStrike::OnDestroy()
{
    AudioManager::Instance()->MuteMusic(false);
}

void NuclearStrike::OnLogicNuclearBombAttackRes(const LogicNuclearBombAttackRes::Data& strike)
{
    // Set before the checks below, so that a strike counts as under way even where its effect
    // can't be shown.
    _impact = Clock::Now() + UntilImpact;
    const int32_t battle = CurrentBattle::Id();
    const InitGConfig* settings = Config<TInitGConfig>().Get(battle);
    // Areas count from 1. A battle without settings or without a strike order ends here quietly,
    // while an area missing from an existing order is logged as an error.
    if (strike.areaId < 1 || !settings || settings->missileStrikeOrder().empty()) return;
    if (const auto place = settings->StrikePlace(strike.areaId))
        StartRoutine(PlayNuclearEffect({place->first, 0, place->second}, strike.areaId));
    else
        Log::Error("There is no place for the strike on area {}: {}", strike.areaId, settings->missileStrikeOrder());
}

Routine NuclearStrike::PlayNuclearEffect(Vector3 position, int32_t area)
{
    AudioManager::Instance()->MuteMusic(true);
    AudioManager::Instance()->PlayEffect("nuclear_warning");
    // The same span that set _impact, so the explosion appears about when IsUnderWay turns false.
    co_await Seconds(UntilImpact);
    if (const auto effect = ResourceLoader::LoadFromKernelBundle<Prefab>("zhengce", "nuclear_effect.prefab")) {
        const Ref<Object> strike = effect->Make();
        strike->SetPosition(position);
        if (const auto explosions = strike->Get<NuclearExplode>()) explosions->NuClearFireAreaId = area;
    }
    // The music comes back 6 seconds after the warning began, whether or not the effect could be
    // loaded.
    co_await Seconds(AfterImpact);
    AudioManager::Instance()->MuteMusic(false);
}
