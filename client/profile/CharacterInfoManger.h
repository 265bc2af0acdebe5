#pragma once

#include "protocol/codec/Map.h"

#include "client/names.h"
#include "engine/object/Ref.h"

#include <string>

class PanelCharacterInfo;

// Opens the profile of a role, from wherever its name stands. There is one window: the next role takes the place of the
// last, and whoever closes it is back at the first that is still open.
class CharacterInfoManger {
public:
    // Below 1 the window stands over all others.
    static void RequestCharacterInfo(int64_t roleId, const std::string& roleName = {}, int32_t depth = 0);

private:
    struct CharacterInfoData {
        std::string RoleName;
        int32_t Depth = 0; // of the window when it showed this role
    };
    static void Show(int64_t roleId, CharacterInfoData role);
    static void OnClosed(int64_t roleId);

    static Ref<PanelCharacterInfo> _panel;
    static Map<int64_t, CharacterInfoData> _characterInfo;
};
