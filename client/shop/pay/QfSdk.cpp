/*
 * Puts together what the SDK is told of a role and an order, and turns the JSON texts it calls
 * back with into typed values. Each listener method that takes a text passes on to the overload of
 * the same name that a subclass implements. Where the text is read, one that is no JSON object
 * throws out of the listener method. The calls for a finished start, logout, cancelled payment and
 * exit ignore their text and can't fail that way.
 */
#include "client/shop/pay/QfSdk.h"

#include "client/core/Session.h"
#include "client/shop/pay/Catalogue.h"
#include "engine/Log.h"

#include <nlohmann/json.hpp>

namespace qfsdk {

GameRoleInfo QfSdk::GetGameRoleInfo()
{
    // These values are the same for each role. The other members stay empty until a role is known.
    GameRoleInfo info{.serverName = "COMMAND",
                      .serverID = "666",
                      .vipLevel = "0",
                      .gameRoleGender = "男",
                      .professionId = "0",
                      .profession = "统帅",
                      .friendlist = "无"};
    // Both are dereferenced below, so both must be there. Otherwise the caller gets the fixed
    // values alone.
    if (!Session::RoleData || !Session::EnterBattleData) {
        engine::Log::Error("Nobody is logged in whom the SDK could be told about");
        return info;
    }
    const auto& role = *Session::RoleData;
    const auto& entry = *Session::EnterBattleData;
    constexpr int64_t Second = 1000;
    info.gameRoleName = info.partyRoleName = entry._userName;
    info.gameRoleID = info.partyRoleId = std::to_string(entry.roleId);
    info.gameRoleBalance = std::to_string(role.gem);
    info.gameRoleLevel = std::to_string(role.battleScoreLevel);
    info.partyName = entry._gangName;
    info.partyId = std::to_string(entry.gangId);
    // Whole seconds, rounded down: 1700000000999 becomes 1700000000.
    info.roleCreateTime = std::to_string(role.registerTime / Second);
    info.gameRolePower = std::to_string(role.honorInfo.curScore);
    return info;
}

OrderInfo QfSdk::GetOrderInfo(int32_t goodsId, int32_t productNum, const std::string& orderId,
                              const qv::GemItemBean& item, const ProductInfo& product, const qv::PayOrderRes& reply)
{
    // Goods 12 go out as 100000012, while srcGoodsId keeps the plain 12. The sum is made in 64
    // bits, so a large goodsId can't overflow it.
    constexpr int64_t First = 100000000;
    // The f matters: the double is the widened float, about 0.1000000015, and not the double
    // nearest to 0.1.
    constexpr double EachPrice = 0.1f;
    // The price is the same for all goods; what depends on the product is the amount.
    return {.srcGoodsId = std::to_string(goodsId),
            .goodsID = std::to_string(goodsId + First),
            .goodsName = item.name(),
            .goodsDesc = item.desc(),
            .quantifier = "个",
            .cpOrderID = orderId,
            .callbackUrl = reply.notify,
            .extrasParams = "qel",
            .price = EachPrice,
            .amount = Catalogue::ParsePrice(product),
            .count = productNum,
            .payOrderRes = reply};
}

// --- What the SDK tells

// A member that is missing, or no text, is empty. None of a text that is no object.
static std::string Read(const std::string& text, const char* member)
{
    const auto object = nlohmann::json::parse(text, nullptr, false);
    if (!object.is_object()) throw std::runtime_error("the SDK says \"" + text + "\"");
    const auto found = object.find(member);
    return found != object.end() && found->is_string() ? found->get<std::string>() : std::string();
}

static UserInfo ReadUser(const std::string& json)
{
    // errMsg belongs to the base struct, which designated initializers can't name, so the members
    // are set one by one.
    UserInfo user;
    user.errMsg = Read(json, "msg");
    user.uid = Read(json, "userId");
    user.userName = Read(json, "userName");
    user.token = Read(json, "userToken");
    return user;
}

static PayResult ReadPayResult(const std::string& json)
{
    // orderId stays empty, so a listener has cpOrderId to find the order by.
    return {.cpOrderId = Read(json, "arg0"), .extraParam = Read(json, "arg2")};
}

void QfSDKListener::onInitSuccess(const std::string&)
{
    onInitSuccess();
}
void QfSDKListener::onInitFailed(const std::string& json)
{
    onInitFailed(ErrorMsg{Read(json, "msg")});
}
void QfSDKListener::onLoginSuccess(const std::string& json)
{
    onLoginSuccess(ReadUser(json));
}
void QfSDKListener::onSwitchAccountSuccess(const std::string& json)
{
    onSwitchAccountSuccess(ReadUser(json));
}
void QfSDKListener::onLoginFailed(const std::string& json)
{
    onLoginFailed(ErrorMsg{Read(json, "msg")});
}
void QfSDKListener::onLogoutSuccess(const std::string&)
{
    onLogoutSuccess();
}
void QfSDKListener::onPaySuccess(const std::string& json)
{
    onPaySuccess(ReadPayResult(json));
}
void QfSDKListener::onPayFailed(const std::string& json)
{
    onPayFailed(ReadPayResult(json));
}
void QfSDKListener::onPayCancel(const std::string&)
{
    // The result is empty: a listener isn't told which order was cancelled.
    onPayCancel(PayResult());
}
void QfSDKListener::onExitSuccess(const std::string&)
{
    onExitSuccess();
}

}
