#pragma once

#include "client/shop/pay/PayFinishedEventArgs.h"
#include "client/shop/pay/PayRecords.h"
#include "engine/object/Component.h"

#include <string>

// What the makers' SDK wants to know of a role and an order, and what it tells.
namespace qfsdk {

struct GameRoleInfo {
    std::string serverName, serverID, gameRoleName, gameRoleID, gameRoleBalance, vipLevel, gameRoleLevel, partyName,
        roleCreateTime, gameRoleGender, gameRolePower, partyId, professionId, profession, partyRoleId, partyRoleName,
        friendlist;
};

struct OrderInfo {
    std::string srcGoodsId, goodsID, goodsName, goodsDesc, quantifier, cpOrderID, callbackUrl, extrasParams;
    double price = 0, amount = 0;
    int32_t count = 0;
    qv::PayOrderRes payOrderRes;
};

struct ErrorMsg {
    std::string errMsg;
};
struct UserInfo : ErrorMsg {
    std::string uid, userName, token;
};
struct HMSInfo : UserInfo {
    std::string timeStr, playerLevel;
};
struct PayResult {
    std::string orderId, cpOrderId, extraParam;
};

class QfSdk {
public:
    // Of the role that is logged in.
    static GameRoleInfo GetGameRoleInfo();
    static OrderInfo GetOrderInfo(int32_t goodsId, int32_t productNum, const std::string& orderId,
                                  const qv::GemItemBean& item, const ProductInfo& product,
                                  const qv::PayOrderRes& reply);
};

// The SDK calls the methods that take a text, with JSON in it; a build that has the SDK fills in the others.
class QfSDKListener : public engine::Component {
public:
    void onInitSuccess(const std::string& json);
    void onInitFailed(const std::string& json);
    void onLoginSuccess(const std::string& json);
    void onSwitchAccountSuccess(const std::string& json);
    void onLoginFailed(const std::string& json);
    void onLogoutSuccess(const std::string& json);
    void onPaySuccess(const std::string& json);
    void onPayFailed(const std::string& json);
    void onPayCancel(const std::string& json);
    void onExitSuccess(const std::string& json);

protected:
    virtual void onInitSuccess() = 0;
    virtual void onInitFailed(const ErrorMsg& message) = 0;
    virtual void onLoginSuccess(const UserInfo& user) = 0;
    virtual void onSwitchAccountSuccess(const UserInfo& user) = 0;
    virtual void onLoginFailed(const ErrorMsg& message) = 0;
    virtual void onLogoutSuccess() = 0;
    virtual void onPaySuccess(const PayResult& result) = 0;
    virtual void onPayFailed(const PayResult& result) = 0;
    virtual void onPayCancel(const PayResult& result) = 0;
    virtual void onExitSuccess() = 0;
};

}
