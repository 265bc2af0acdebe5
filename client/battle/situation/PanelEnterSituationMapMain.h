#pragma once

#include "client/ui/panels/SkeinPanel.h"
#include "protocol/messages/ls/area.h"
#include "toolkit/widgets/Loader.h"
#include "toolkit/widgets/RichText.h"

// Greets a player who is new on a battlefield: what it is about, and where the server has placed him.
class PanelEnterSituationMapMain : public SkeinPanel {
public:
    Ref<ui::Loader> IconLoader;
    Ref<ui::Container> MyCityCom; // stands over the picture
    Ref<ui::Text> NameText;
    Ref<ui::RichText> ConditionText, DescText;
    void OnEnterGameClick(ui::Event& event);

protected:
    void Start() override;

private:
    void ShowBattlefield();
    void OnAreaCheckAndJoinRep(const AreaCheckAndJoinRep::Data& reply);
};
