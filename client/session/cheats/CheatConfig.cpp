/*
 * Compares the MD5 digest of a typed code with two configured digests: one match flips the view
 * flag, the other calls the battle's refresh.
 */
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
    const CommonConfig& config = CommonConfig::Instance();
    const std::string digest = Utils::MD5Hash(code);
    const bool isAllView = digest == config.Get("allViewCode", "");
    const bool isRefresh = digest == config.Get("refreshMapCode", "");
    // The same code typed again turns it off.
    if (isAllView) _bOpenAllView = !_bOpenAllView;
    if (isRefresh) RefreshSituationMap();
    return isAllView || isRefresh;
}
