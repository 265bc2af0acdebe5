#pragma once

#include "client/core/Session.h"
#include "client/core/network/SocketWorker.h"
#include "client/ui/panels/UIManager.h"
#include "toolkit/stage/Host.h"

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

// For whoever has to take something back when nothing comes of it, with or without the server's reason. 0 is silence.
class IfFailed {
public:
    IfFailed() = default;
    template <std::invocable<int32_t> Call>
    IfFailed(Call call) : _call(std::move(call))
    {
    }
    template <std::invocable Call>
    IfFailed(Call call) : _call([call = std::move(call)](int32_t) { call(); })
    {
    }
    void operator()(int32_t reason) const
    {
        if (_call) _call(reason);
    }

private:
    std::function<void(int32_t reason)> _call;
};

// For an asker who reads the server's reason himself: he gets replies that refuse too, and the player is told nothing.
//
//     Ask<CityAndResCheckReq, CityAndResCheckRep>(this, {.buildingId = id}, EvenRefused([](const auto& reply) {...}));
template <class Answered>
struct EvenRefused {
    explicit EvenRefused(Answered answered) : answered(std::move(answered)) {}
    Answered answered;

    template <class Reply>
    void operator()(const Reply& reply) const
    {
        answered(reply);
    }
};

// The player's side of a question: he waits for as long as it lives, and is told why there is nothing to hand out.
class AskedByPlayer {
public:
    // What is only asked for to be shown does nothing, and so is not told as something that may have been done.
    AskedByPlayer(bool readsRefusals, bool isData);
    // Gives the server's reason when it refuses.
    int32_t End(const qvio::Body& answer, bool isAskerThere);

private:
    Waiting _waiting{UIWaitingEndType::Never};
    bool _readsRefusals;
    bool _isData;
};

// Asks a server, and hands the reply to this question to its asker alone, after everybody who listens for such replies.
// Meanwhile the waiting indicator shows, also when the asker is gone. The player is told of a refusal, and of silence:
// then nobody knows whether it was done, and what he sees is asked for anew. Both end in `failed`.
//
//     Ask<LobbyMailDetailReq, LobbyMailDetailRep>(this, {.mailId = id}, &PanelMail::OnDetail);
//     Ask<LobbyMailDelReq, LobbyRequestRes>(this, {.mailId = id}, [this, id](const auto&) { Remove(id); });
template <class Request, class Reply, class Owner, class Answered>
void Ask(Owner* owner, typename Request::Data body, Answered answered, IfFailed failed = {},
         NetChannelType channel = IsForLobby<Request> ? NetChannelType::Lobby : NetChannelType::Battle,
         bool isData = SocketWorker::Instance()->GetQuestions().IsFollowed())
{
    if constexpr (IsForLobby<Request>) Identify<Request>(body);
    constexpr bool readsRefusals = requires
    {
        answered.answered;
    };
    SocketWorker::Instance()->Ask<Request>(
        body, channel, Reply::PROTOCOL_TYPE,
        [owner = Ref<Owner>(owner), answered, failed = std::move(failed),
         player = AskedByPlayer(readsRefusals, isData)](const qvio::Body& answer) mutable {
            const int32_t refusal = player.End(answer, bool(owner));
            if (!owner) return;
            const auto reply = answer.As<Reply>();
            if (!reply || refusal != 0) return failed(refusal);
            if constexpr (std::is_member_function_pointer_v<Answered>)
                std::invoke(answered, *owner, *reply);
            else
                answered(*reply);
        });
}

// Calls once the server answers again, if the owner is still there.
void WhenAnswered(Component* owner, std::function<void()> call);

// The same for what is only to be shown: after silence it is asked for once more as soon as the server answers.
template <class Request, class Reply, class Owner, class Answered>
void Fetch(Owner* owner, typename Request::Data body, Answered answered, IfFailed failed = {})
{
    constexpr auto Channel = IsForLobby<Request> ? NetChannelType::Lobby : NetChannelType::Battle;
    const auto again = [owner, body, answered, failed] {
        Ask<Request, Reply>(owner, body, answered, failed, Channel, true);
    };
    const auto failedFirst = [owner, again, failed](int32_t reason) {
        reason == 0 ? WhenAnswered(owner, again) : failed(reason);
    };
    Ask<Request, Reply>(owner, body, answered, failedFirst, Channel, true);
}

// For what a panel is there to show. When it is refused, a window closes, and a page shows that there is nothing; after
// silence the panel asks again.
template <class Request, class Reply, class Panel, class Answered>
void AskToShow(Panel* panel, typename Request::Data body, Answered answered)
{
    panel->AskForData([panel, body, answered] {
        Ask<Request, Reply>(panel, body, [panel, answered](const typename Reply::Data& reply) {
            panel->DataCame();
            if constexpr (std::is_member_function_pointer_v<Answered>)
                std::invoke(answered, *panel, reply);
            else
                answered(reply);
        });
    });
}
