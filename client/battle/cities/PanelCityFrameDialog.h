/*
 * Declares the window for choosing an emblem; the choice is held here until it is saved.
 */
#pragma once

#include "client/ui/panels/SkeinPanel.h"
#include "protocol/messages/ls/bubble.h"
#include "toolkit/widgets/List.h"

// The emblem that the player's cities carry.
class PanelCityFrameDialog : public SkeinPanel {
public:
    Ref<ui::List> ItemList;
    void OnSaveClick(ui::Event& event);
    void OnCloseClick(ui::Event&) { Close(); }

protected:
    void Start() override;
    void SendProtocol() override;
    void UpdateView() override;

private:
    void OnOpenCityLogoListRep(const Shared<OpenCityLogoListRep::Data>& reply);

    Shared<OpenCityLogoListRep::Data> _data;
    // Starts as the emblem in use, then follows the clicks; 0 means none, and is not saved.
    int32_t _currentIcon = 0;
};
