#pragma once

#include "client/names.h"
#include "engine/object/Component.h"
#include "protocol/messages/lobby/common.h"
#include "protocol/messages/lobby/login.h"

#include <functional>

namespace qv {
struct PromptWindow;
}

// Opens the adverts of the prompt windows' table in the lobby: those of this time after the login, others when the
// lobby asks for them.
class AdvertisementPopPanelManager : public Component {
protected:
    void OnCreate() override;

private:
    void OnLobbyLoginRep(const LobbyLoginRep::Data& reply);
    void OnLobbySynPoolRep(const LobbySynPoolRep::Data& reply);
    static void Show(const std::function<bool(const PromptWindow&)>& isWanted);
};
