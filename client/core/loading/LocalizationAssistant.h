#pragma once

#include "client/names.h"
#include "engine/object/Component.h"
#include "protocol/codec/Type.h"

#include <string>

// Asks the lobby where the texts of the battlefields are, and tells it the player's language.
class LocalizationAssistant : public Component {
public:
    static Ref<LocalizationAssistant> Instance();

    Routine LoadAllMapVersions();
    // Of the last request; empty after success.
    const std::string& Error() const { return _errLoadAllMap; }

    // After the login, once in a run.
    void OnLoginOk();

private:
    void OnAllMapVersionRep(const qvio::Body& reply, const std::string& error);

    std::string _errLoadAllMap;
    bool _hasSynLanguageOnLoginOk = false;
};
