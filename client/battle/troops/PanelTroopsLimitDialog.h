#pragma once

#include "client/ui/panels/OpensWith.h"
#include "client/ui/panels/SkeinPanel.h"
#include "protocol/messages/ls/login_limit.h"
#include "toolkit/widgets/List.h"
#include "toolkit/widgets/Text.h"

// How many troops the player may have: what his battle level gives, and what his cities do.
class PanelTroopsLimitDialog : public SkeinPanel, public OpensWith<std::function<void()>> {
public:
    Ref<ui::Text> GLimitText, GBattleLevelText, GLevelConditionText, GCityCountText, GCityAdditionText, GPromptText;
    Ref<ui::List> GCityList;
    void OnCloseClick(ui::Event&) { Close(); }

    // `left`: the player looks at one of the cities, on the map. May be none.
    void SetData(std::function<void()> left) override;

protected:
    void Start() override;
    void SendProtocol() override;
    void UpdateView() override;

private:
    void OnTroopsMaxLimitRep(const Shared<TroopsMaxLimitRep::Data>& reply);
    void OnGoClick(const Vector2D& city);

    Shared<TroopsMaxLimitRep::Data> _data;
    std::function<void()> _onCloseCallback;
};
