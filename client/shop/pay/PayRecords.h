#pragma once

#include <cstdint>
#include <optional>
#include <string>

// What the client and the pay server tell each other, as JSON. The members' names are those of the fields.
namespace qv {

struct PayOrderReq {
    std::string user_id;
    std::string server_id = "qel1";
    std::string pay_channel_id;
    std::string lg_channel_id = "qel_fen5ii";
    std::string currency;
    double price = 0;
    int32_t item_id = 0;
    std::string app_id;
    std::string platform = "Android";
    std::string language = "zh_cn";
    std::string role_id;
    std::optional<std::string> var_str1, var_str2, var_str3;
    bool is_test = false;

    std::string ToJson() const;
};

// Most of it is for ways to pay other than the store.
struct PayOrderRes {
    static constexpr int32_t SUCCESS = 1;

    int32_t state_code = 0;
    std::string order_id;
    double price = 0;
    std::string notify, message;
    double parities = 0;
    std::string token, sign, prepayId, partnerid, noncestr, timestamp, extends_info_data, game_area, game_orderid,
        game_currency, game_price;
    int32_t game_guid = 0;
    std::string notify_id, subject, game_sign, game_access_version;

    // None when it is no such record.
    static std::optional<PayOrderRes> Read(const std::string& json);
};

struct PayTransactionValidateReq {
    std::string orderId;
    std::string verify_data; // what the store says about the purchase

    std::string ToJson() const;
};

struct PayTransactionValidateRes {
    static constexpr int32_t SUCCESS = 1;

    int32_t state_code = 0;
    std::string message, transaction_id;

    static std::optional<PayTransactionValidateRes> Read(const std::string& json);
};

}
