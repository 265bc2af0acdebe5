/*
 * Walks the player through the pages of Popup_Type, one Continue click at a time, and quits the
 * game once the last request is answered. The selected page is the only record of how far the
 * player has got. The first and last pages wait for the lobby's reply before GoOn acts; the two
 * between turn at once.
 */
#include "client/settings/PanelDeleteAccount.h"

#include "client/ui/panels/GreyToRead.h"
#include "client/ui/waiting/Ask.h"
#include "engine/device/Device.h"
#include "protocol/messages/lobby/shop.h"

PANEL(PanelDeleteAccount, nodes(Toggle, ContinueBtn), clicks(OnContinueClick, OnToggleClick, OnProtocolClick, OnCloseClick),
      controllers(Popup_Type, Btn_Available));
PANEL(PanelDeleteAccountProtocol, clicks(OnCloseClick));

enum Available { CanContinue, MustAgree };

void PanelDeleteAccount::OnContinueClick(ui::Event&)
{
    enum { Request, Confirmation };
    // The page index is read as a Step, so the controller's pages must stand in the order of that
    // enum: Notice is page 1 and leads to page 2, SecondNotice.
    const int32_t step = Panel->GetController("Popup_Type")->GetSelectedIndex();
    if (step == SecondNotice) GreyToRead(*this, {ContinueBtn}); // from now on it deletes the account
    if (step == Notice || step == SecondNotice) return SetPage("Popup_Type", step + 1);
    Ask<LobbyCancellationReq, LobbyCancellationRep>(this, {.type = step == LastQuestion ? Confirmation : Request},
                                                    [this, step](const auto&) { GoOn(step); });
}

void PanelDeleteAccount::GoOn(int32_t answered)
{
    if (answered == LastQuestion) {
        Close();
        return engine::Device::Quit();
    }
    SetPage("Popup_Type", Notice);
    SetPage("Btn_Available", MustAgree);
}

void PanelDeleteAccount::OnToggleClick(ui::Event&)
{
    SetPage("Btn_Available", Toggle->IsSelected() ? CanContinue : MustAgree);
}

void PanelDeleteAccount::OnProtocolClick(ui::Event&)
{
    UIManager::Instance()->AddPopupPanel<PanelDeleteAccountProtocol>();
}

void PanelDeleteAccount::OnCloseClick(ui::Event&)
{
    Close();
}

void PanelDeleteAccountProtocol::OnCloseClick(ui::Event&)
{
    Close();
}
