#pragma once

#include "client/ui/panels/SkeinPanel.h"
#include "protocol/messages/lobby/social_mail.h"
#include "toolkit/widgets/Button.h"
#include "toolkit/widgets/List.h"
#include "toolkit/widgets/RichText.h"

// One mail with its text and its gifts. What the list knows of it shows at once.
class PanelMailDetail : public SkeinPanel {
public:
    Ref<ui::Text> GSenderText, GTitleText, GTimeText;
    Ref<ui::Button> GSenderBtn; // with a menu of what can be done
    Ref<ui::RichText> GContentText;
    Ref<ui::List> GAppendList;
    void OnPopupMenuClick(ui::Event& event);
    void OnReplyClick(ui::Event& event);
    void OnDeleteMailClick(ui::Event& event);
    void OnCollectAllClick(ui::Event& event);
    void OnCloseClick(ui::Event&) { CloseAsRead(); }

    void SetData(const Shared<LobbyMail>& mail);

protected:
    void Start() override;
    void UpdateView() override;

private:
    void OnLobbyReadMailRes(const LobbyReadMailRes::Data& reply);
    void UpdateAppendixes();
    void OnLinkClick(ui::Event& event);
    void CloseAsRead();

    Shared<LobbyMail> _mail;
    Shared<LobbyReadMailRes::Data> _mailResData;
};
