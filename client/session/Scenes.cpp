/*
 * Gives each scene the function that makes its first objects: the logo, the lobby with its
 * adverts, or the battle's managers and its drawn scene.
 */
#include "client/session/Scenes.h"

#include "client/session/AdvertisementPopPanelManager.h"
#include "client/session/BattleScene.h"
#include "client/session/Game.h"
#include "client/session/GameLobbyManager.h"
#include "client/session/Logo.h"
#include "client/session/PlayerManager.h"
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
        // Comes last, because Build expects PlayerManager and Game to exist already.
        BattleScene::Current().Build();
    });
}
