#pragma once

#include "client/names.h"
#include "engine/object/Tween.h"
#include "engine/sound/AudioSource.h"

#include <map>

// All sound of the client: music of the lobby and of battles, effects of the interface and on the map.
class AudioManager : public Component {
public:
    enum class LoopType : int32_t { Loop, Once };

    static Ref<AudioManager> Instance();
    void Init();

    // From 0 to 1. Kept on the device, as are the switches.
    float MusicVolume() const { return _musicVolume; }
    float EffectVolume() const { return _effectVolume; }
    bool MusicOpen() const { return _musicOpen; }
    bool EffectOpen() const { return _effectOpen; }
    void SetMusicVolume(float volume);
    void SetEffectVolume(float volume);
    void SetMusicOpen(bool open);
    void SetEffectOpen(bool open);

    void EnterBattle();
    void LevelBattle();
    void PlayMusic_WarEnd();
    void PlayMusic(const std::shared_ptr<AudioClip>& clip);
    void StopMusic();
    // For a moment; what the player has chosen stays as it is.
    void MuteMusic(bool mute);

    // The same everywhere. Sounds of commands, which begin with "cmd", are not played by name.
    void PlayEffect(const std::string& clipName);
    void PlayEffect(const std::shared_ptr<AudioClip>& clip);
    // On the map. Without `overlap` it takes the place of what the emitter plays.
    void PlayEffect(const std::shared_ptr<AudioClip>& clip, Object& emitter, LoopType loop, bool overlap);
    void StopEffect();
    void StopEffect(const Object& emitter);

    // Where the battle's camera is, and how far it has zoomed out: from layer 0 to 3.
    void UpdateListerPos(Vector3 position);
    void OnLayerChange(int32_t from, int32_t to);

protected:
    void OnCreate() override;

private:
    enum class BgmType { Lobby, Battle, BattleEnd };
    // The same sound many times at once is only noise.
    struct AudioClipItem {
        int32_t maxOverlay = 10;
        int32_t overlay = 0;
    };

    void ApplyVolumes();
    void Count(const std::shared_ptr<AudioClip>& clip);
    Routine PlayLobbyMusic();
    Routine PlayBattleMusic();

    Ref<AudioSource> _musicAudio;
    Ref<AudioSource> _effectAudio;
    std::map<std::string, AudioClipItem> _clipNameMap;
    float _musicVolume = 0;
    float _effectVolume = 0;
    bool _musicOpen = true;
    bool _isMusicMuted = false;
    bool _effectOpen = true;
    // Of the sounds on the map, by the layer of the battle's camera.
    float _effectFactor = 1;
    int32_t _layerIndex = 0;
    Tween _fade;
    BgmType _curBgmType = BgmType::Lobby;
};
