#pragma once

#include "client/names.h"
#include "client/ui/SessionActions.h"
#include "engine/object/Component.h"

// Sets up once what the client has in every scene, and gives the UI what it asks of the session.
class SessionShell : public Component, public SessionActions {
public:
    static Ref<SessionShell> Instance();

    void Reload() override;
    void Reload(const std::string& title, const std::string& text, const std::string& button) override;
    Routine ReLogin() override;
    void ReturnLobby() override;
    bool HasContactUs() override;
    void ShowContactUs() override;

protected:
    void OnCreate() override;
    void OnDestroy() override;
};
