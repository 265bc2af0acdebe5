/*
 * Turns commands about small groups into JSON text and back. ToText writes what the sender holds;
 * Read takes nothing for granted, refuses what is no group command and trims the rest to
 * ChatLimits. Both spell out the same keys, so a key changed in one has to change in the other.
 */
#include "client/chat/ChatCmdMessage.h"

#include "client/chat/ChatLimits.h"

#include <nlohmann/json.hpp>

using nlohmann::ordered_json;

std::string ChatCmdMessage::ToText() const
{
    const ordered_json text = {{"type", static_cast<int32_t>(type)},
                               {"channelType", static_cast<int32_t>(channelType)},
                               {"info",
                                {{"channelId", info.channelId},
                                 {"channelName", info.channelName},
                                 {"chanelType", static_cast<int32_t>(info.chanelType)},
                                 {"orderId", info.orderId},
                                 {"members", info.members},
                                 {"unReadNum", 0},
                                 {"manageID", info.manageID},
                                 {"isLoadHistory", info.isLoadHistory}}}};
    // A name with broken UTF-8 gets replacement characters here; by default dump would throw.
    return text.dump(-1, ' ', false, ordered_json::error_handler_t::replace);
}

// Missing, fractional or quoted numbers all give 0, which as a channelId fails IsGroupId.
static int64_t Number(const ordered_json& object, const char* name)
{
    const auto found = object.find(name);
    return found != object.end() && found->is_number_integer() ? found->get<int64_t>() : 0;
}

std::optional<ChatCmdMessage> ChatCmdMessage::Read(const std::string& text)
{
    // With exceptions off, broken text parses to a discarded value, which is no object and is
    // refused below.
    const auto read = ordered_json::parse(text, nullptr, false);
    const auto info = read.is_object() ? read.find("info") : read.end();
    if (!read.is_object() || info == read.end() || !info->is_object()) return {};
    const int64_t type = Number(read, "type");
    const int64_t channelId = Number(*info, "channelId");
    // The id's high 32 bits must be those of FirstGroup: 2^57 + 5 passes, 5 doesn't.
    if (type < 0 || type > static_cast<int32_t>(ChatCmdType::UpdateInfoEnd) || !ChatLimits::IsGroupId(channelId))
        return {};

    ChatCmdMessage message{.type = static_cast<ChatCmdType>(type)};
    message.info.channelId = channelId;
    message.info.chanelType = CHAT_CHANNEL_SMALL_GROUP;
    message.info.orderId = Number(*info, "orderId");
    message.info.manageID = Number(*info, "manageID");
    if (const auto name = info->find("channelName"); name != info->end() && name->is_string())
        message.info.channelName = ChatLimits::Line(name->get<std::string>(), ChatLimits::Name);
    // Elements that aren't integers are skipped, and those beyond the first 500 are dropped.
    if (const auto members = info->find("members"); members != info->end() && members->is_array())
        for (const ordered_json& member : *members)
            if (member.is_number_integer() && message.info.members.size() < ChatLimits::Members)
                message.info.members.push_back(member.get<int64_t>());
    return message;
}
