#pragma once

#include "client/core/Session.h"
#include "client/core/network/SocketWorker.h"
#include "client/ui/panels/SkeinPanel.h"
#include "client/ui/panels/UIManager.h"

#include <optional>

// What a request goes to and carries by itself: requests to the lobby name the session, and the player's role where
// they are about no other.
template <class Request>
constexpr bool IsForLobby = requires(typename Request::Data body)
{
    body._sessionId;
};

template <class Request>
void Identify(typename Request::Data& body)
{
    if constexpr (requires { body.roleId; })
        if (body.roleId == 0) body.roleId = Session::RoleId();
    if constexpr (requires { body._sessionId; }) body._sessionId = Session::SessionId;
}

// For what nobody waits for. It names the role and the session by itself:
//
//     LobbyRequest<LobbyRoomInfoReq>({.roomId = 5});
template <class Request>
void LobbyRequest(typename Request::Data body = {})
{
    Identify<Request>(body);
    SocketWorker::Instance()->SendHttpProtocol<Request>(body);
}

// For whoever has to take something back when nothing comes of it, with or without the server's reason. 0 is silence.
struct IfFailed : std::function<void(int32_t reason)> {
    using function::function;
    template <std::invocable Call>
    IfFailed(Call call) : function([call = std::move(call)](int32_t) { call(); })
    {
    }
};

// For an asker who reads the server's reason himself: he gets replies that refuse too, and the player is told nothing.
//
//     Ask<CityAndResCheckReq, CityAndResCheckRep>(this, {.buildingId = id}, EvenRefused([](const auto& reply) {...}));
template <class Answered>
struct EvenRefused {
    explicit EvenRefused(Answered answered) : answered(std::move(answered)) {}
    void operator()(const auto& reply) const { answered(reply); }

    Answered answered;
};

// What the player has of a question: he waits for the answer and is told why there is none, or he has nothing of it.
enum class Asking { Seen, Quietly };

// A question to a server, whatever it is about.
struct Question {
    Ref<Component> asker;
    NetChannelType channel;
    int32_t request;
    std::function<void(Questions::Answered)> send;
    std::function<bool(const qvio::Body& reply)> handOver; // false: it is no such reply
    IfFailed failed;
    bool readsRefusals;
    Asking how;

    void Once() const;
    void ToShow() const;
};

// Asks once more for what is shown: after silence for all of it, and when the shop closes, in which the player may have
// spent it, for what the lobby has told windows.
void AskAgain(std::optional<NetChannelType> channel = {});

template <class Answered>
constexpr bool ReadsRefusals = requires(Answered answered)
{
    answered.answered;
};

template <class Request>
constexpr NetChannelType ChannelOf = IsForLobby<Request> ? NetChannelType::Lobby : NetChannelType::Battle;

// To a method of the asker, which may take what keeps the reply alive, or to a function.
template <class Owner, class Answered, class Reply>
void HandOver(Owner& owner, const Answered& answered, const Shared<Reply>& reply)
{
    if constexpr (!std::is_member_function_pointer_v<Answered>)
        answered(*reply);
    else if constexpr (std::is_invocable_v<Answered, Owner&, const Shared<Reply>&>)
        std::invoke(answered, owner, reply);
    else
        std::invoke(answered, owner, *reply);
}

template <class Request, class Reply, class Owner, class Answered>
Question MakeQuestion(Owner* owner, typename Request::Data body, Answered answered, IfFailed failed, Asking how,
                      NetChannelType channel = ChannelOf<Request>)
{
    return {owner,
            channel,
            Request::PROTOCOL_TYPE,
            [body = std::move(body), channel](Questions::Answered heard) {
                typename Request::Data sent = body;
                if constexpr (IsForLobby<Request>) Identify<Request>(sent);
                SocketWorker::Instance()->Ask<Request>(sent, channel, Reply::PROTOCOL_TYPE, std::move(heard));
            },
            [owner = Ref<Owner>(owner), answered = std::move(answered)](const qvio::Body& answer) {
                const auto reply = answer.As<Reply>();
                if (reply) HandOver(*owner, answered, reply);
                return bool(reply);
            },
            std::move(failed),
            ReadsRefusals<Answered>,
            how};
}

// Asks a server, and hands the reply to this question to its asker alone, after everybody who listens for such replies.
// Meanwhile the waiting sign shows, until the asker goes. The player is told of a refusal, and of silence. Both end in
// `failed`.
//
//     Ask<LobbyDailySignReq, LobbyDailySignRes>(this, {.sign = true}, &PanelDailyCheckIn::OnClaimed);
//     Ask<LobbyRemoveMailReq, LobbyRemoveMailRes>(this, {.mailIds = ids}, [this, ids](const auto&) { Remove(ids); });
template <class Request, class Reply, class Owner, class Answered>
void Ask(Owner* owner, typename Request::Data body, Answered answered, IfFailed failed = {},
         NetChannelType channel = ChannelOf<Request>)
{
    MakeQuestion<Request, Reply>(owner, std::move(body), std::move(answered), std::move(failed), Asking::Seen, channel)
        .Once();
}

// For what somebody else keeps, and hears as news.
struct ForWhoListens {
    void operator()(const auto&) const {}
};

// The same for what is shown. A new question takes the place of the asker's last one with the same request: only its
// answer is handed over. After silence it is asked once more. When it is refused, or never answered, a window that has
// nothing to show closes; `without` is for one that can do without it. Nobody waits for what a manager keeps.
//
//     AskToShow<LobbyReadMailReq, LobbyReadMailRes>(this, {.mailId = id}, &PanelMailDetail::OnLobbyReadMailRes);
template <class Request, class Reply, class Owner, class Answered = ForWhoListens>
void AskToShow(Owner* owner, typename Request::Data body = {}, Answered answered = {}, IfFailed without = {},
               Asking how = std::is_base_of_v<SkeinPanel, Owner> ? Asking::Seen : Asking::Quietly)
{
    MakeQuestion<Request, Reply>(owner, std::move(body), std::move(answered), std::move(without), how).ToShow();
}

// The same, while the player waits for nothing.
template <class Request, class Reply, class Owner, class Answered = ForWhoListens>
void AskQuietly(Owner* owner, typename Request::Data body = {}, Answered answered = {})
{
    AskToShow<Request, Reply>(owner, std::move(body), std::move(answered), {}, Asking::Quietly);
}
