#pragma once

#include "client/core/Session.h"
#include "client/core/network/SocketWorker.h"
#include "client/ui/panels/ShownData.h"
#include "client/ui/panels/SkeinPanel.h"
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
    explicit operator bool() const { return bool(_call); }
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

// What the player has of a question: he waits for the answer, or for nothing. What is asked again he isn't told of.
enum class Asking { Seen, Quietly, Again };

// The player's side of a question: he waits for as long as it lives, and is told why there is nothing to hand out.
class AskedByPlayer {
public:
    AskedByPlayer(Ref<const Component> asker, bool readsRefusals, Asking how);
    // Gives the server's reason when it refuses.
    int32_t End(const qvio::Body& answer, bool isAskerThere);

private:
    Waiting _waiting;
    bool _readsRefusals;
    Asking _how;
};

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
    if constexpr (IsForLobby<Request>) Identify<Request>(body);
    SocketWorker::Instance()->Ask<Request>(
        body, channel, Reply::PROTOCOL_TYPE,
        [owner = Ref<Owner>(owner), answered, failed = std::move(failed),
         player = AskedByPlayer(owner, ReadsRefusals<Answered>, Asking::Seen)](const qvio::Body& answer) mutable {
            const int32_t refusal = player.End(answer, bool(owner));
            if (!owner) return;
            const auto reply = answer.As<Reply>();
            if (!reply || refusal != 0) return failed(refusal);
            HandOver(*owner, answered, reply);
        });
}

// For what somebody else keeps, and hears as news.
struct ForWhoListens {
    template <class Reply>
    void operator()(const Reply&) const
    {
    }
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
    const auto send = [owner = Ref<Owner>(owner), body, answered, without, how](int32_t number, bool isAgain) {
        typename Request::Data question = body;
        if constexpr (IsForLobby<Request>) Identify<Request>(question);
        SocketWorker::Instance()->Ask<Request>(
            question, ChannelOf<Request>, Reply::PROTOCOL_TYPE,
            [owner, answered, without, number, isAgain,
             player = AskedByPlayer(owner, ReadsRefusals<Answered>, isAgain ? Asking::Again : how)](
                const qvio::Body& answer) mutable {
                const int32_t refusal = player.End(answer, bool(owner));
                if (!owner || !ShownData::End(number)) return;
                const auto reply = answer.As<Reply>();
                if (reply && refusal == 0) return HandOver(*owner, answered, reply);
                if (!answer && !isAgain) return;
                without(refusal);
                if constexpr (std::is_base_of_v<SkeinPanel, Owner>)
                    if (!without) owner->GoWithout();
            });
    };
    ShownData::Ask(*owner, ChannelOf<Request>, Request::PROTOCOL_TYPE, send);
}

// The same, while the player waits for nothing.
template <class Request, class Reply, class Owner, class Answered = ForWhoListens>
void AskQuietly(Owner* owner, typename Request::Data body = {}, Answered answered = {})
{
    AskToShow<Request, Reply>(owner, std::move(body), std::move(answered), {}, Asking::Quietly);
}
