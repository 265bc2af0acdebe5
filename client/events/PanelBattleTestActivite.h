#pragma once

#include "client/events/ActivityPage.h"
#include "toolkit/widgets/RichText.h"

// An activity that is a kind of battlefield, as a page of the events: leads to its battles.
class PanelBattleTestActivite : public ActivityPage {
public:
    Ref<ui::RichText> Title, InfoContent;
    void OnJumpClick(ui::Event& event);

protected:
    void UpdateView() override;
};
