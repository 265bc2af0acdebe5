#include "client/session/cheats/CheatConfig.h"

#include "client/core/Archive.h"
#include "client/core/CommonConfig.h"

CheatConfig& CheatConfig::Instance()
{
    static CheatConfig config;
    return config;
}

bool CheatConfig::SetCheatCode(const std::string& code)
{
    const std::string allView = CommonConfig::Instance().Get("allViewCode", "");
    if (Utils::MD5Hash(code) != allView) return false;
    _bOpenAllView = !_bOpenAllView;
    return true;
}
