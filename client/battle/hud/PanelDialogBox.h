#pragma once

#include "client/ui/panels/SkeinPanel.h"
#include "toolkit/widgets/Label.h"
#include "toolkit/widgets/Loader.h"
#include "toolkit/widgets/RichText.h"

#include <deque>
#include <functional>

struct PanelDialogBoxData {
    std::string dialogue;  // rich text
    std::string humanIcon; // who says it
    int32_t goodsId = 0;   // what the player gets
    int32_t goodsNum = 0;
};

// Somebody on the battlefield talks to the player. A tap anywhere on the box closes it, and then the next one talks.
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

    struct Talk {
        PanelDialogBoxData data;
        std::function<void()> closed;
    };
    std::deque<Talk> _talks; // the first is shown
};
