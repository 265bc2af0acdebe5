#pragma once

#include "client/ui/panels/SkeinPanel.h"
#include "toolkit/widgets/Button.h"

// What the device remembers: sound, picture, and what the map shows. Each switch takes effect at once.
class PanelGeneralSetting : public SkeinPanel {
public:
    Ref<ui::Button> MusicOpen, EffectOpen, AutoLock, IsHD;
    Ref<ui::Button> ShowNation, ShowVillage, ShowResource, ShowExpression, ShowGangMarking;
    // The servers keep this one, with the role.
    Ref<ui::Button> GAutoRepairBtn, GAutoRepairTipsBtn;

    void OnPingClick(ui::Event& event);
    void OnMtrClick(ui::Event& event);
    void OnCloseClick(ui::Event& event);

protected:
    void Start() override;
    void OnDestroy() override;

private:
    void Tie(Ref<ui::Button> button, bool isOn, std::function<void(bool isOn)> change);
};
