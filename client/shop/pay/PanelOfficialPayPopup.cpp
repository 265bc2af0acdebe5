/*
 * Shows what is being bought and lets the player switch between the pages of the ways to pay, then
 * hands the chosen way to the callback.
 */
#include "client/shop/pay/PanelOfficialPayPopup.h"

PANEL(PanelOfficialPayPopup, nodes(GBg, GGoodNameText, GMoneyText, GRoleNameText),
      clicks(OnEnterWXPayClick, OnEnterAliPayClick, OnMorePayClick, OnWXPayClick, OnAliPayClick, OnCloseClick),
      controllers(pay_state));

void PanelOfficialPayPopup::SetData(const std::string& goodName, const std::string& money, const std::string& roleName,
                                    std::function<void(const std::string& way)> clickPayCallback)
{
    _goodName = goodName;
    _money = money;
    _roleName = roleName;
    _clickPayCallback = std::move(clickPayCallback);
    // The fields are filled first, so that an UpdateView set off by the base finds them.
    SkeinPanel::SetData();
}

void PanelOfficialPayPopup::Start()
{
    GBg->onClick.Add(this, &PanelOfficialPayPopup::OnCloseClick);
    SetStart();
}

void PanelOfficialPayPopup::UpdateView()
{
    GGoodNameText->SetText(_goodName);
    GMoneyText->SetText(_money);
    GRoleNameText->SetText(_roleName);
    SetPage("pay_state", "choice");
}

void PanelOfficialPayPopup::Choose(const std::string& way)
{
    // Taking the callback out makes a second tap do nothing, and the local copy doesn't depend on
    // the panel once that is closed.
    const auto chosen = std::exchange(_clickPayCallback, {});
    if (!chosen) return;
    Close();
    chosen(way);
}
