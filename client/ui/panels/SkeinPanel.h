#pragma once

#include "client/core/network/SocketWorker.h"
#include "client/ui/panels/ISkeinPanel.h"
#include "toolkit/stage/PanelClass.h"

// Base of every window, list item, tab page and overlay. A panel is drawn when it has started, its opener has given it
// data and what it waits for is there, in whatever order these come:
//
//     PANEL(PanelFriends, nodes(GItemList), clicks(OnAddClick));
//     void PanelFriends::Start()
//     {
//         SetProtocol(); // only when it can't be drawn without the server's data
//         SetData();     // only when its opener gives it none
//         SetStart();
//     }
//     void PanelFriends::SendProtocol()
//     {
//         AskToShow<LobbyFriendListReq, LobbyFriendListRes>(this, {}, &PanelFriends::OnFriendList);
//     }
//
// The reply's handler keeps what came and calls UpdateAfterProtocol; UpdateView draws. A panel that has nothing to
// prepare needs no Start. A time that runs is a Countdown.
//
// Most panels do without SetProtocol: they ask as soon as they know for what, in Start or in their own SetData, and the
// reply's handler calls SetData if it brings all that is drawn, or TryUpdateView if it adds to that. A tab's page asks
// in OnEnable, which comes each time its tab is chosen.
//
// The ways to a server, in client/ui/waiting/Ask.h:
// - What a window, a page or a manager shows it asks for with AskToShow: when it opens, when its tab is chosen, after
//   what the player has just done in it, and when a server's news name what it shows. Never by a clock.
// - AskQuietly does the same without the waiting sign, and without a word when no answer comes: for what the player
//   hasn't asked to see, and what a window can do without.
// - What a button does is asked with Ask: the player waits, and is told when it fails.
// - Listen is for news, which come unasked.
// - LobbyRequest, and SendProtocol of SocketWorker, are for what nobody waits for.
class SkeinPanel : public Component, public ISkeinPanel {
public:
    // A panel's own SetData keeps its arguments and then calls this one. One that needs none calls it in Start.
    void SetData();
    // Draws when everything is there. For panels that have changed their own state.
    void TryUpdateView();
    bool IsStart() const { return _isStart; }
    // What AskToShow has asked for won't come: a window that has nothing to show closes.
    void GoWithout();

    // For the cache of scene panels.
    void CreateByManager();
    void TriggerStartByManager() { Start(); }
    void OpenByManager();
    void ReturnToPoolByManager();

protected:
    void Start() override { SetStart(); }
    virtual void UpdateView() {}
    virtual void SendProtocol() {}

    // Of a scene panel that is kept in the cache: once when it is made, each time it is opened, and when it goes back.
    virtual void OnFirstOpen() {}
    virtual void OnOpen() {}
    virtual void OnClose() {}

    // At the end of Start.
    void SetStart();
    // Calls SendProtocol. Nothing is drawn before UpdateAfterProtocol.
    void SetProtocol();
    void UpdateAfterProtocol();

    template <class Message, class Panel>
    void Listen(void (Panel::*method)(const typename Message::Data&))
    {
        SocketWorker::AddProtListener<Message>(static_cast<Panel*>(this), method);
    }
    // For a panel that keeps the body.
    template <class Message, class Panel>
    void Listen(void (Panel::*method)(const Shared<typename Message::Data>&))
    {
        SocketWorker::AddProtListener<Message>(static_cast<Panel*>(this), method);
    }

    // Chooses a page of one of the panel's controllers, by its index or by its name.
    void SetPage(std::string_view controller, int32_t page)
    {
        Panel->GetController(controller)->SetSelectedIndex(page);
    }
    void SetPage(std::string_view controller, const char* page)
    {
        Panel->GetController(controller)->SetSelectedPage(page);
    }

    // Closes the window that this panel is.
    void Close();

private:
    bool _isStart = false;
    bool _hasData = false;
    bool _hasProtocolSend = false;
    bool _isDrawn = false;
};
