/*
 * Turns the requests to the pay server into JSON text and its answers back into records. Each Read
 * function gives ReadRecord a function that fills a fresh record, mostly through Take. A text that
 * is no JSON object, or a member of the wrong type, gives no record at all, so a caller doesn't
 * get a half-filled one and has no exception to catch.
 */
#include "client/shop/pay/PayRecords.h"

#include <nlohmann/json.hpp>

using nlohmann::ordered_json;

namespace qv {

// A member that is missing or null keeps its default.
template <class T>
static void Take(const ordered_json& record, const char* member, T& value)
{
    const auto found = record.find(member);
    // A null price leaves 0, but a price given as the text "6" makes get throw, and ReadRecord
    // then returns none.
    if (found != record.end() && !found->is_null()) value = found->get<T>();
}

template <class Record, class Fill>
static std::optional<Record> ReadRecord(const std::string& text, Fill fill)
{
    // With false as the last argument a broken text gives a discarded value instead of an
    // exception. That is no object either, so the one check below covers both.
    const auto read = ordered_json::parse(text, nullptr, false);
    if (!read.is_object()) return {};
    try {
        Record record;
        fill(read, record);
        return record;
    } catch (const ordered_json::exception&) {
        return {};
    }
}

static ordered_json OrNull(const std::optional<std::string>& text)
{
    // A text that isn't set is sent as null: the member is neither left out nor turned into an
    // empty text.
    return text ? ordered_json(*text) : ordered_json();
}

// What is no UTF-8 is replaced: a name may come broken from the lobby.
static std::string Write(const ordered_json& record)
{
    return record.dump(-1, ' ', false, ordered_json::error_handler_t::replace);
}

std::string PayOrderReq::ToJson() const
{
    // A list of pairs that begin with a text becomes a JSON object, and ordered_json writes its
    // members in the order given here.
    return Write({{"user_id", user_id},
                  {"server_id", server_id},
                  {"pay_channel_id", pay_channel_id},
                  {"lg_channel_id", lg_channel_id},
                  {"currency", currency},
                  {"price", price},
                  {"item_id", item_id},
                  {"app_id", app_id},
                  {"platform", platform},
                  {"language", language},
                  {"role_id", role_id},
                  {"var_str1", OrNull(var_str1)},
                  {"var_str2", OrNull(var_str2)},
                  {"var_str3", OrNull(var_str3)},
                  {"is_test", is_test}});
}

std::optional<PayOrderRes> PayOrderRes::Read(const std::string& json)
{
    return ReadRecord<PayOrderRes>(json, [](const auto& from, PayOrderRes& order) {
        // Without a state_code the record is still read, but its 0 differs from SUCCESS.
        Take(from, "state_code", order.state_code);
        Take(from, "order_id", order.order_id);
        Take(from, "price", order.price);
        Take(from, "notify", order.notify);
        Take(from, "message", order.message);
        Take(from, "parities", order.parities);
        Take(from, "token", order.token);
        Take(from, "sign", order.sign);
        Take(from, "prepayId", order.prepayId);
        Take(from, "partnerid", order.partnerid);
        Take(from, "noncestr", order.noncestr);
        Take(from, "timestamp", order.timestamp);
        Take(from, "extends_info_data", order.extends_info_data);
        Take(from, "game_area", order.game_area);
        Take(from, "game_orderid", order.game_orderid);
        Take(from, "game_currency", order.game_currency);
        Take(from, "game_price", order.game_price);
        Take(from, "game_guid", order.game_guid);
        Take(from, "notify_id", order.notify_id);
        Take(from, "subject", order.subject);
        Take(from, "game_sign", order.game_sign);
        Take(from, "game_access_version", order.game_access_version);
    });
}

std::string PayTransactionValidateReq::ToJson() const
{
    return Write({{"orderId", orderId}, {"verify_data", verify_data}});
}

std::optional<PayTransactionValidateRes> PayTransactionValidateRes::Read(const std::string& json)
{
    return ReadRecord<PayTransactionValidateRes>(json, [](const auto& from, PayTransactionValidateRes& answer) {
        // A null throws here as well, unlike in Take, so it also ends as none.
        answer.state_code = from.at("state_code"); // without it this is no verdict: something on the way has answered
        Take(from, "message", answer.message);
        Take(from, "transaction_id", answer.transaction_id);
    });
}

}
