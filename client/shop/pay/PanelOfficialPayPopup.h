#pragma once

#include "client/ui/panels/SkeinPanel.h"
#include "toolkit/widgets/Text.h"

#include <functional>

// Where the makers sell by themselves: how does the player want to pay?
class PanelOfficialPayPopup : public SkeinPanel {
public:
    Ref<ui::Node> GBg;
    Ref<ui::Text> GGoodNameText, GMoneyText, GRoleNameText;
    void OnEnterWXPayClick(ui::Event&) { SetPage("pay_state", "weixin"); }
    void OnEnterAliPayClick(ui::Event&) { SetPage("pay_state", "zhifubao"); }
    void OnMorePayClick(ui::Event&) { SetPage("pay_state", "choice"); }
    void OnWXPayClick(ui::Event&) { Choose("weixin"); }
    void OnAliPayClick(ui::Event&) { Choose("zhifubao"); }
    void OnCloseClick(ui::Event&) { Close(); }

    // The callback gets the name of the way to pay, or never comes.
    void SetData(const std::string& goodName, const std::string& money, const std::string& roleName,
                 std::function<void(const std::string& way)> clickPayCallback);

protected:
    void Start() override;
    void UpdateView() override;

private:
    void Choose(const std::string& way);

    std::string _goodName, _money, _roleName;
    std::function<void(const std::string& way)> _clickPayCallback;
};
