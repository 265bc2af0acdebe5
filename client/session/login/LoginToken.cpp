/*
 * Packs a role, a user and a time into base64 for the lobby, and reads the role and user out of
 * the lobby's answer. The two directions use separate settings: Make joins with tokenSeparator,
 * Read looks for roleIdMarker.
 */
#include "client/session/login/LoginToken.h"

#include "client/core/CommonConfig.h"

#include <openssl/evp.h>

#include <charconv>

static std::string Encode(const std::string& text)
{
    // Three bytes become four letters, and OpenSSL writes a closing zero, hence the + 1: 10 bytes
    // need 16 + 1. The resize then drops that zero.
    std::string base64((text.size() + 2) / 3 * 4 + 1, '\0');
    base64.resize(EVP_EncodeBlock(reinterpret_cast<uint8_t*>(base64.data()),
                                  reinterpret_cast<const uint8_t*>(text.data()), static_cast<int>(text.size())));
    return base64;
}

static std::string Decode(const std::string& base64)
{
    std::string text(base64.size() / 4 * 3 + 3, '\0');
    const int size = EVP_DecodeBlock(reinterpret_cast<uint8_t*>(text.data()),
                                     reinterpret_cast<const uint8_t*>(base64.data()), static_cast<int>(base64.size()));
    if (size < 0) return {};
    // What fills up the last group is decoded to zeros.
    text.resize(size);
    return text.substr(0, text.find('\0'));
}

// The whole text must be one number that fits the type: "12x", an empty text and an overflow all
// fail.
template <class Number>
static bool Parse(std::string_view text, Number& number)
{
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
    return error == std::errc() && end == text.data() + text.size();
}

std::optional<LoginToken> LoginToken::Read(const std::string& base64)
{
    const std::string& marker = CommonConfig::Instance().Get("roleIdMarker");
    const std::string text = Decode(base64);
    const size_t at = text.find(marker);
    if (at == text.npos) return {};
    // With "M" as the marker, "57M12M99" gives at = 2 and role 57; user is "12M99" here and "12"
    // after the next cut. Without a second marker the whole rest is the user.
    std::string_view user = std::string_view(text).substr(at + marker.size());
    user = user.substr(0, user.find(marker));
    LoginToken token;
    const bool isRead = Parse(std::string_view(text).substr(0, at), token.roleId) && Parse(user, token.userId);
    return isRead ? std::optional(token) : std::nullopt;
}

std::string LoginToken::Make(int64_t time) const
{
    const std::string& separator = CommonConfig::Instance().Get("tokenSeparator");
    return Encode(std::to_string(roleId) + separator + std::to_string(userId) + separator + std::to_string(time));
}
