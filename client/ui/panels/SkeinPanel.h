#pragma once

#include "client/core/network/SocketWorker.h"
#include "client/ui/panels/ISkeinPanel.h"
#include "client/ui/panels/Waiting.h"
#include "toolkit/stage/PanelClass.h"

// Base of every window, list item, tab page and overlay. A panel is drawn when it has started, its opener has given it
// data and no request is out, in whatever order these come:
//
//     PANEL(PanelFriends, nodes(GItemList), clicks(OnAddClick));
//
//     void PanelFriends::Start()
//     {
//         Listen<LobbyFriendListRes>(&PanelFriends::OnFriendList); // ends with the panel
//         SetProtocol();                                           // only when it needs the server's data
//         SetStart();
//     }
//
// SendProtocol sends the request; the reply's handler keeps what came and calls UpdateAfterProtocol; UpdateView draws.
// A panel that has nothing to prepare needs no Start. What the player sets going asks with Ask
// (client/ui/waiting/Ask.h); a time that runs is a Countdown. A panel whose data doesn't come asks again once the
// server answers.
class SkeinPanel : public Component, public ISkeinPanel {
public:
    // A panel's own SetData keeps its arguments and then calls this one. One that needs none calls it in Start.
    void SetData();
    // Draws when everything is there. For panels that have changed their own state.
    void TryUpdateView();
    bool IsStart() const { return _isStart; }
    // Keeps how the panel asks for what it shows, and asks. DataCame ends it. AskToShow does both.
    void AskForData(std::function<void()> ask);
    void DataCame();
    // The server answers again after it was silent: all panels ask for what they show.
    static void AskAnew();

    // For the cache of scene panels.
    void CreateByManager();
    void TriggerStartByManager() { Start(); }
    void OpenByManager();
    void ReturnToPoolByManager();

protected:
    // A page that comes back without its data asks again.
    void OnEnable() override;
    void Start() override { SetStart(); }
    virtual void UpdateView() {}
    // Call the base first: it shows the waiting indicator.
    virtual void SendProtocol();

    // Of a scene panel that is kept in the cache: once when it is made, each time it is opened, and when it goes back.
    virtual void OnFirstOpen() {}
    virtual void OnOpen() {}
    virtual void OnClose() {}

    // At the end of Start.
    void SetStart();
    // Sends the request. Nothing is drawn before UpdateAfterProtocol.
    void SetProtocol();
    // Also ends the waiting indicator.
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
    void OnAskAnew();
    void OnAnswer(const qvio::Body& answer);
    // There will be no data: a window closes, a page shows that there is nothing.
    void ShowNothing();

    bool _isStart = false;
    bool _hasData = false;
    bool _hasProtocolSend = false;
    std::function<void()> _ask;
    std::vector<int32_t> _questions;
    bool _isAsking = false;
    bool _hasCome = false;             // data, at least once
    int32_t _asked = 0, _silences = 0; // how often, and how often in vain
    Waiting _waiting;                  // for the data
};
