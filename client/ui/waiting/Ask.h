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

// A general result can be the reply itself: it says how it went.
template <class Reply>
bool IsRefusal(const Reply& reply)
{
    if constexpr (requires { reply.reqType + reply.ret; }) return reply.ret != 0;
    return false;
}

// Asks a server, and hands the reply to this question to its asker alone, after everybody who listens for such replies.
// Meanwhile the waiting indicator shows, for as long as something is asked, also when the asker is gone. A refusal as a
// general result is told to the player, and so is silence; then `failed` is called, for whoever has to take something
// back.
//
//     Ask<LobbyMailDetailReq, LobbyMailDetailRep>(this, {.mailId = id}, &PanelMail::OnDetail);
//     Ask<LobbyMailDelReq, LobbyRequestRes>(this, {.mailId = id}, [this, id](const auto&) { Remove(id); });
template <class Request, class Reply, class Owner, class Answered>
void Ask(Owner* owner, typename Request::Data body, Answered answered, std::function<void()> failed = {},
         NetChannelType channel = IsForLobby<Request> ? NetChannelType::Lobby : NetChannelType::Battle)
{
    if constexpr (IsForLobby<Request>) Identify<Request>(body);
    SocketWorker::Instance()->Ask<Request>(
        body, channel, Reply::PROTOCOL_TYPE,
        [owner = Ref<Owner>(owner), answered, failed = std::move(failed),
         waiting = Waiting(UIWaitingEndType::Close)](const qvio::Body& answer) mutable {
            waiting = {};
            if (!owner) return;
            const auto reply = answer.As<Reply>();
            if (!reply || IsRefusal(*reply)) return failed ? failed() : void();
            if constexpr (std::is_member_function_pointer_v<Answered>)
                std::invoke(answered, *owner, *reply);
            else
                answered(*reply);
        },
        true);
}

// For what a panel is there to show. When it can't be had, a window closes, and a page shows that there is nothing.
template <class Request, class Reply, class Panel, class Answered>
void AskToShow(Panel* panel, typename Request::Data body, Answered answered)
{
    Ask<Request, Reply>(panel, std::move(body), answered, [panel] {
        if (panel->Owner().template Get<ui::Host>())
            UIManager::Instance()->RemovePopupPanel(&panel->Owner());
        else
            panel->SkeinPanel::SetData();
    });
}
