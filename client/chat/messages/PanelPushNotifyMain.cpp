/*
 * Shows a single push message as a notice that slides in, and leads to its subject when tapped.
 * SetData has to come before the view is drawn, as UpdateView reads the message unchecked. Every
 * way out goes through Close, which plays the slide out and then destroys the object.
 */
#include "client/chat/messages/PanelPushNotifyMain.h"

#include "client/chat/messages/PanelPushMessages.h"
#include "client/core/texts/Localization.h"
#include "client/ui/panels/SkeinManager.h"
#include "toolkit/stage/Transition.h"

PANEL(PanelPushNotifyMain, nodes(Icon, Title, GTimeText, Content), clicks(OnCloseClick, OnJumpClick),
      transitions(in, out));

void PanelPushNotifyMain::SetData(const Shared<LobbyPushInfo>& message)
{
    _pushInfo = message;
    SkeinPanel::SetData();
}

void PanelPushNotifyMain::UpdateView()
{
    const auto type = static_cast<PushMsgType>(_pushInfo->type);
    Icon->SetUrl(SkeinManager::GetLocalUrl(SkeinManager::Icons, PanelPushMessages::GetMsgSpriteName(type)));
    Title->SetText(PanelPushMessages::GetTitle(*_pushInfo));
    Content->SetText(Localization::TryParseRich(_pushInfo->_content));
    GTimeText->SetText(PanelPushMessages::GetTime(*_pushInfo));
    Panel->GetTransition("in")->Play();
}

float PanelPushNotifyMain::GetInAniTimeLength() const
{
    return Panel->GetTransition("in")->GetLength();
}

void PanelPushNotifyMain::Close()
{
    // A tap and the manager's timer can both ask to close; the second call must not start the
    // slide again.
    if (_isClose) return;
    _isClose = true;
    Panel->GetTransition("out")->Play([this] { Owner().Destroy(); });
}

void PanelPushNotifyMain::OnCloseClick(ui::Event& event)
{
    // Keeps the tap from also reaching OnJumpClick.
    event.Stop();
    Close();
}

void PanelPushNotifyMain::OnJumpClick(ui::Event&)
{
    if (_isClose || !_pushInfo) return;
    Close();
    PanelPushMessages::Look(*_pushInfo);
}
