#pragma once

#include "client/names.h"
#include "engine/object/Component.h"
#include "protocol/messages/lobby/common.h"
#include "protocol/messages/lobby/login.h"

#include <functional>
#include <vector>

namespace qv {
struct PromptWindow;
}

// Opens the adverts of the prompt windows' table in the lobby: those of this time after the login, others when the
// lobby asks for them.
class AdvertisementPopPanelManager : public Component {
public:
    // One is open, or others are still to come.
    static bool HavePrompt();

protected:
    void OnCreate() override;

private:
    void OnLobbyLoginRep(const LobbyLoginRep::Data& reply);
    void OnLobbySynPoolRep(const LobbySynPoolRep::Data& reply);
    // In their order, in place of those that are still to come.
    void Show(const std::function<bool(const PromptWindow&)>& isWanted);
    Routine ShowEach(std::vector<const PromptWindow*> rows);

    Timer _afterLogin;
    Routine _showing;
    Ref<Object> _shown;
};
