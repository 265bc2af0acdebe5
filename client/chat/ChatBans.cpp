/*
 * Keeps two sources of chat bans and turns them into a text for the player. The lobby's mute
 * arrives in reply to RequestSelectDisableChat, which is sent when the lobby's remind map reports
 * a mute and again when a mute runs out. The message service's bans come in through OnBans.
 * TextFor checks both.
 */
#include "client/chat/ChatBans.h"

#include "client/core/network/SocketWorker.h"
#include "client/core/texts/Localization.h"
#include "client/core/time/ServerClock.h"
#include "client/core/time/UtilityTools.h"
#include "client/session/player/RemindType.h"
#include "client/session/scenes/GameLobbyManager.h"
#include "client/ui/waiting/Ask.h"
#include "toolkit/design/Format.h"

#include <algorithm>

void ChatBans::OnCreate()
{
    SocketWorker::AddProtListener<LobbySynPoolRep>(this, &ChatBans::OnLobbySynPoolRep);
    SocketWorker::AddProtListener<LobbySelectDisableChatRep>(this, &ChatBans::OnLobbySelectDisableChatRep);
}

std::string ChatBans::TextFor(const ChannelInfoBean& channel) const
{
    // ChatChannel::End in the set stands for all channels.
    const bool isMuted = _muteChannel.contains(channel.chanelType) || _muteChannel.contains(ChatChannel::End);
    const bool isForbidden = std::ranges::any_of(_forbiddenSpeakList, [&](const ChatService::Ban& ban) {
        return ban.channel == std::to_string(channel.channelId) || ban.channel.find("all") != ban.channel.npos;
    });
    if (!isMuted && !isForbidden) return "";
    // The time left is that of the lobby's mute. When none is running, it isn't above 0 and the
    // text without a time is used.
    const int64_t left = (_muteEnd - ServerClock::Now()) / 1000;
    return left > 0 ? ui::Format(Localization::Get("Chat_Mute_Time"), {UtilityTools::SetTimeText(left)})
                    : Localization::Get("Chat_Mute");
}

void ChatBans::RequestSelectDisableChat()
{
    LobbyRequest<LobbySelectDisableChatReq>();
}

void ChatBans::OnLobbySynPoolRep(const LobbySynPoolRep::Data& reply)
{
    if (!GameLobbyManager::IsOfSession(reply)) return;
    const uint8_t* muted = reply.remindMap.Get(static_cast<int32_t>(RemindType::ChatMute));
    if (muted && *muted) RequestSelectDisableChat();
}

void ChatBans::OnLobbySelectDisableChatRep(const LobbySelectDisableChatRep::Data& reply)
{
    enum { WorldAndBattle = 1, Everywhere = 2 };
    _muteChannel.clear();
    // The timer of an earlier mute would otherwise clear the new one too soon.
    _clearMunt.Stop();
    _muteEnd = ServerClock::Now() + reply.disableChatTime;
    // Such a reply lifts the mute, as the set is already empty.
    if (reply.disableChatTime <= 0) return;
    if (reply.disableChatType == Everywhere) _muteChannel = {ChatChannel::End};
    if (reply.disableChatType == WorldAndBattle) _muteChannel = {CHAT_CHANNEL_LOBBY, CHAT_CHANNEL_BATTLE};
    _clearMunt = After(static_cast<double>(reply.disableChatTime / 1000), [this] {
        _muteChannel.clear();
        // The lobby is asked again, so that its answer decides whether the mute is really over.
        RequestSelectDisableChat();
    });
}
