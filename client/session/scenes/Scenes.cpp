/*
 * Registers for each scene a function that makes its root objects when the scene is loaded; their
 * components carry on from there.
 */
#include "client/session/scenes/Scenes.h"

#include "client/session/battlefield/BattleScene.h"
#include "client/session/notices/AdvertisementPopPanelManager.h"
#include "client/session/player/PlayerManager.h"
#include "client/session/scenes/Game.h"
#include "client/session/scenes/GameLobbyManager.h"
#include "client/session/scenes/Logo.h"
#include "engine/Scene.h"

void Scenes::Define()
{
    Scene::Define(Start, [] { Object::Make("Logo")->Add<Logo>(); });
    Scene::Define(Lobby, [] {
        const Ref<Object> lobby = Object::Make("GameLobbyManager");
        lobby->Add<GameLobbyManager>();
        lobby->Add<AdvertisementPopPanelManager>();
    });
    Scene::Define(Battle, [] {
        Object::Make("PlayerManager")->Add<PlayerManager>();
        Object::Make("Game")->Add<Game>();
        // Comes last, so that PlayerManager and Game are already there when the battlefield is
        // built.
        BattleScene::Current().Build();
    });
}
