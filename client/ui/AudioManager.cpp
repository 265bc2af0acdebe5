/*
 * Plays the music of lobby and battle in a loop and the effects of the interface and the map.
 * Music is a routine that starts a clip, sleeps for its length and starts the next; _curBgmType
 * notes what is playing, so that EnterBattle and LevelBattle restart it only on a change.
 * Interface effects share one source without a place, while map effects get a source on their
 * emitter and are heard through the listener. ApplyVolumes turns the settings, the momentary mute
 * and the camera's fade into mutes and volumes. OnCreate has to run first, since it makes the two
 * sources that the other methods use.
 */
#include "client/ui/AudioManager.h"

#include "client/core/ConfigSets.h"
#include "client/core/Manager.h"
#include "client/core/Session.h"
#include "client/core/loading/ResourceLoader.h"
#include "config/tables/Lists.h"
#include "config/tables/battlefield.h"
#include "engine/device/Preferences.h"
#include "engine/maths/Random.h"

static constexpr float MUSIC_SCALE = 0.7f;
static constexpr int32_t FarthestLayer = 3; // from there no single unit is heard
static constexpr int32_t LastNear = 1;      // layer; from farther away units are signs on the map

static std::shared_ptr<AudioClip> LoadClip(const char* bundle, const std::string& file)
{
    return ResourceLoader::LoadFromKernelBundle<AudioClip>(bundle, file);
}

Ref<AudioManager> AudioManager::Instance()
{
    static Ref<AudioManager> instance;
    return GameUtils::AddManager(instance);
}

void AudioManager::OnCreate()
{
    // The listener sits on the manager's own object, so UpdateListerPos only has to move that
    // object to the camera.
    Owner().Add<AudioListener>();
    _musicVolume = Preferences::GetFloat("_musicVolume", 0.5f);
    _effectVolume = Preferences::GetFloat("_effectVolume", 1);
    _musicOpen = Preferences::GetInt("_musicOpen", 1) == 1;
    _effectOpen = Preferences::GetInt("_effectOpen", 1) == 1;
    for (auto [source, name] : {std::pair(&_musicAudio, "_musicAudio"), std::pair(&_effectAudio, "_effectAudio")}) {
        *source = Object::Make(name, &Owner())->Add<AudioSource>();
        (*source)->hasPlace = false;
        (*source)->ignoresListener = true;
    }
    // A second warning is dropped while the first still counts as playing; other clips get the
    // default limit of 10.
    _clipNameMap["menu_warning"].maxOverlay = 1;
    ApplyVolumes();
    _musicAudio->volume = _musicVolume;
}

void AudioManager::Init()
{
    // Stopping first keeps a second call from leaving two loops that start music over each other.
    StopRoutines();
    StartRoutine(PlayLobbyMusic());
}

void AudioManager::ApplyVolumes()
{
    // Two separate flags: the end of a momentary mute does not bring back music that the player
    // has switched off.
    _musicAudio->mute = !_musicOpen || _isMusicMuted;
    _effectAudio->volume = _effectVolume;
    _effectAudio->mute = !_effectOpen;
    // The listener carries the camera's fade. Both of the manager's own sources ignore it, so only
    // sounds on the map fade: a volume of 0.8 at a factor of 0.5 gives 0.4, while the interface
    // stays at 0.8.
    AudioListener::SetVolume(_effectOpen ? _effectVolume * _effectFactor : 0);
}

void AudioManager::SetMusicVolume(float volume)
{
    // The unscaled value is stored and returned by MusicVolume(): for 0.5 the source gets 0.5 *
    // 0.7 = 0.35.
    Preferences::SetFloat("_musicVolume", _musicVolume = volume);
    _musicAudio->volume = volume * MUSIC_SCALE;
}

void AudioManager::SetEffectVolume(float volume)
{
    Preferences::SetFloat("_effectVolume", _effectVolume = volume);
    ApplyVolumes();
}

void AudioManager::SetMusicOpen(bool open)
{
    Preferences::SetInt("_musicOpen", _musicOpen = open);
    ApplyVolumes();
}

void AudioManager::SetEffectOpen(bool open)
{
    Preferences::SetInt("_effectOpen", _effectOpen = open);
    ApplyVolumes();
}

// --- Music

void AudioManager::PlayMusic(const std::shared_ptr<AudioClip>& clip)
{
    _musicAudio->Stop();
    _musicAudio->clip = clip;
    _musicAudio->loop = false;
    _musicAudio->Play();
}

void AudioManager::StopMusic()
{
    _musicAudio->Stop();
}

void AudioManager::MuteMusic(bool mute)
{
    _isMusicMuted = mute;
    ApplyVolumes();
}

Routine AudioManager::PlayLobbyMusic()
{
    // Set before the wait, so that LevelBattle, called again meanwhile, sees the lobby's music as
    // already chosen.
    _curBgmType = BgmType::Lobby;
    // The lobby follows the scene that is just ending.
    co_await Until([] { return ResourceLoader::IsReady() && Session::Lobby; });
    const auto clip = LoadClip("bgm", "bgm.mp3");
    // The clip is not set to loop; each round starts it again after its length and one second of
    // silence. If it can't be loaded, the routine ends here.
    while (clip) {
        PlayMusic(clip);
        co_await Seconds(clip->GetLength() + 1);
    }
}

// One of those that the battlefield names.
static std::string ChooseTrack()
{
    const Battlefield* row =
        Session::EnterBattleData ? Config<TBattlefield>().Get(Session::EnterBattleData->battleId) : nullptr;
    const std::vector<std::string> tracks = config::Split(row ? row->bgMusic() : "", '|');
    return tracks[RandomBelow(tracks.size())];
}

Routine AudioManager::PlayBattleMusic()
{
    // Each round draws a track anew. Without a track or clip it waits one second and tries again,
    // so the loop gives way in every round. Session::Battle must be set when the routine first
    // runs, or it ends at once.
    while (Session::Battle) {
        _curBgmType = BgmType::Battle;
        const std::string track = ChooseTrack();
        const auto clip = track.empty() ? nullptr : LoadClip("bgm", track + ".mp3");
        if (clip) PlayMusic(clip);
        co_await Seconds(clip ? clip->GetLength() + 1 : 1);
    }
}

void AudioManager::EnterBattle()
{
    // The new camera begins near the ground, and tells only of changes.
    _fade.Stop();
    // The fade is stopped before this reset, as one still running would write its own factor over
    // the 1.
    _effectFactor = 1;
    _layerIndex = 0;
    ApplyVolumes();
    if (_curBgmType == BgmType::Battle) return;
    StopRoutines();
    StartRoutine(PlayBattleMusic());
}

void AudioManager::LevelBattle()
{
    if (_curBgmType == BgmType::Lobby) return;
    StopRoutines();
    StartRoutine(PlayLobbyMusic());
}

void AudioManager::PlayMusic_WarEnd()
{
    // In the lobby, or when the end music has been chosen already, nothing changes. The type is
    // set only once the clip is there, so a failed load leaves the state as it was.
    if (Session::Lobby || _curBgmType == BgmType::BattleEnd) return;
    const auto clip = LoadClip("bgm_warEnd", "bgm_warEnd.mp3");
    if (!clip) return;
    _curBgmType = BgmType::BattleEnd;
    PlayMusic(clip);
}

// --- Effects

void AudioManager::PlayEffect(const std::string& clipName)
{
    if (clipName.empty() || clipName.starts_with("cmd")) return;
    PlayEffect(LoadClip("Audio", clipName + ".wav"));
}

void AudioManager::PlayEffect(const std::shared_ptr<AudioClip>& clip)
{
    if (!clip) return;
    // The first play of a clip makes its entry here, with the default limit.
    const AudioClipItem& item = _clipNameMap[clip->name];
    if (item.overlay >= item.maxOverlay) return;
    Count(clip);
    _effectAudio->PlayOnce(clip);
}

// One more until it has ended. No routine: those end with the music.
void AudioManager::Count(const std::shared_ptr<AudioClip>& clip)
{
    // Three plays of a two-second clip bring the count to 3, and each timer takes one off again.
    // The count may have been set to 0 in between, by StopEffect or a sound that replaces another;
    // the check for more than 0 keeps late timers from pushing it below.
    _clipNameMap[clip->name].overlay++;
    After(clip->GetLength(), [this, name = clip->name] {
        if (int32_t& overlay = _clipNameMap[name].overlay; overlay > 0) overlay--;
    });
}

void AudioManager::PlayEffect(const std::shared_ptr<AudioClip>& clip, Object& emitter, LoopType loop, bool overlap)
{
    if (!clip) return;
    AudioClipItem& item = _clipNameMap[clip->name];
    if (item.overlay >= item.maxOverlay) return;
    const Ref<AudioSource> source = emitter.Add<AudioSource>();
    source->nearest = 100;
    source->farthest = 500;
    // Read once, when the sound starts: layers 0 to 2 give 1, layer 3 gives 0. A later change of
    // layer leaves this value alone and works through the listener.
    source->volume = _layerIndex < FarthestLayer ? 1 : 0;
    // Only a single, overlapping sound is counted. A loop goes the other way even with overlap
    // set: it resets the count and replaces the source's clip.
    if (loop == LoopType::Once && overlap) {
        Count(clip);
        return source->PlayOnce(clip);
    }
    item.overlay = 0;
    source->Stop();
    source->clip = clip;
    source->loop = loop == LoopType::Loop;
    source->Play();
}

void AudioManager::StopEffect()
{
    _effectAudio->Stop();
}

void AudioManager::StopEffect(const Object& emitter)
{
    const Ref<AudioSource> source = emitter.Get<AudioSource>();
    if (!source) return;
    if (source->clip) _clipNameMap[source->clip->name].overlay = 0;
    source->Stop();
}

void AudioManager::UpdateListerPos(Vector3 position)
{
    Owner().SetPosition(position);
}

void AudioManager::OnLayerChange(int32_t from, int32_t to)
{
    _layerIndex = to;
    // Only crossing the border between layers 1 and 2 starts a fade: from 1 to 2 the factor runs
    // from 1 to 0, from 2 to 1 back again, and from 2 to 3 nothing happens.
    const bool wasNear = from <= LastNear, isNear = to <= LastNear;
    if (wasNear == isNear) return;
    _fade = Tween::Run(this, "effects", isNear ? 0.f : 1.f, isNear ? 1.f : 0.f, 2, [this](float factor) {
        _effectFactor = factor;
        ApplyVolumes();
    });
}
