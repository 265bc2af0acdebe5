#pragma once

#include "client/session/battlefield/BattleScreen.h"
#include "toolkit/widgets/Label.h"
#include "toolkit/widgets/Loader.h"
#include "toolkit/widgets/RichText.h"

#include <functional>

// Somebody on the battlefield talks to the player. A tap anywhere on the box closes it.
class PanelDialogBox : public SkeinPanel {
public:
    Ref<ui::RichText> Lbldialogue;
    Ref<ui::Text> Lblnum;
    Ref<ui::Loader> Goods, TexHotGirl;

    void SetData(PanelDialogBoxData data, std::function<void()> closed);

protected:
    void Start() override;
    void UpdateView() override;

private:
    void OnCloseClick(ui::Event& event);

    PanelDialogBoxData _data;
    std::function<void()> _callback;
};
