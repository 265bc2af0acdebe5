/*
 * Posts a failure as JSON to the configured address, together with the player and battle it
 * happened in. With no address, or with the CloseReport switch on, nothing is sent. The reply is
 * only logged, so callers never learn whether a report arrived.
 */
#include "client/core/network/ErrorReport.h"

#include "client/core/CommonConfig.h"
#include "client/core/GameSwitches.h"
#include "client/core/Session.h"
#include "engine/Log.h"
#include "engine/assets/Download.h"

#include <nlohmann/json.hpp>

void SendErrorReport(int32_t type, const std::string& errMsg)
{
    const std::string url = GameUtils::Switch("ErrorReportUrl", CommonConfig::Instance().Get("errorReportUrl", ""));
    if (url.empty() || GameUtils::HasSwitch("CloseReport")) return;

    // Outside a battle there is no such data, and the three ids are sent as 0.
    const auto& battle = Session::EnterBattleData;
    nlohmann::ordered_json report;
    report["userId"] = battle ? battle->userId : 0;
    report["type"] = type;
    report["errMsg"] = errMsg;
    report["sceneId"] = battle ? battle->id : 0;
    report["battleId"] = battle ? battle->battleId : 0;
    // Bytes that are not valid UTF-8 are replaced; by default dump would throw on them.
    const std::string text = report.dump(-1, ' ', false, nlohmann::json::error_handler_t::replace);
    Download::PostJson(url, text, {.headers = {{"Accept", "application/json"}}}, [url](Download& reply) {
        if (reply.Error().empty())
            Log::Info("上报错误成功: {}", reply.Body());
        else
            Log::Error("上报错误失败：{} 错误: {}", url, reply.Error());
    });
}
