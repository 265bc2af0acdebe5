/*
 * Checks how loud the sounds and music of AudioManager are as the view changes layer, settings
 * change and battles begin and end. Effects are measured at the listener and music at its own
 * source, and time is passed on by hand so that fades can finish.
 */
#include "client/ui/AudioManager.h"

#include "client/core/Session.h"
#include "engine/device/Preferences.h"
#include "tests/fixtures/ClientTest.h"

TEST_F(ClientTest, SoundsOfTheMapFadeWithTheView)
{
    const Ref<AudioManager> audio = AudioManager::Instance();
    audio->SetEffectVolume(0.8f);
    audio->OnLayerChange(1, 2);
    Pass(2.1);
    EXPECT_FLOAT_EQ(AudioListener::GetVolume(), 0);
    audio->OnLayerChange(2, 1);
    Pass(2.1);
    EXPECT_FLOAT_EQ(AudioListener::GetVolume(), 0.8f);
    audio->SetEffectOpen(false);
    EXPECT_FLOAT_EQ(AudioListener::GetVolume(), 0);

    // Instance makes a new manager after this, so what it knows of the settings has to come from
    // where they were stored.
    audio->Owner().DestroyNow();
    EXPECT_FALSE(AudioManager::Instance()->EffectOpen());
    EXPECT_FLOAT_EQ(AudioManager::Instance()->EffectVolume(), 0.8f);
}

// Its camera begins near the ground, wherever the last one has been.
TEST_F(ClientTest, ANewBattleIsHeard)
{
    const Ref<AudioManager> audio = AudioManager::Instance();
    audio->SetEffectVolume(0.8f);
    audio->OnLayerChange(1, 2);
    audio->OnLayerChange(2, 3);
    Pass(1);
    // The view was left on layer 3, where the map is silent; without a reset the next battle would
    // begin unheard.
    audio->LevelBattle();
    audio->EnterBattle();
    Pass(2);
    EXPECT_FLOAT_EQ(AudioListener::GetVolume(), 0.8f);
}

TEST_F(ClientTest, MusicIsSofterOnceItsVolumeIsChosen)
{
    const Ref<AudioManager> audio = AudioManager::Instance();
    const Ref<AudioSource> music = audio->Owner().Find("_musicAudio")->Get<AudioSource>();
    audio->SetEffectOpen(true);
    EXPECT_FLOAT_EQ(music->volume, 0.5f);
    audio->SetMusicVolume(1);
    EXPECT_FLOAT_EQ(music->volume, 0.7f);
}

struct SceneRoot : Component {};

TEST_F(ClientTest, TheLobbyHasItsMusicAgainAfterABattleWithoutAny)
{
    const Ref<AudioManager> audio = AudioManager::Instance();
    const Ref<AudioSource> music = audio->Owner().Find("_musicAudio")->Get<AudioSource>();
    Session::Battle = Object::Make("Battle")->Add<SceneRoot>();
    // This battle brings no music, so the clip has to be gone.
    audio->EnterBattle();
    Settle();
    EXPECT_FALSE(music->clip);
    audio->LevelBattle();
    Session::Battle = nullptr;
    Settle();
    Session::Lobby = Object::Make("Lobby")->Add<SceneRoot>();
    Settle();
    EXPECT_TRUE(music->clip);
    Session::Lobby = nullptr;
}
