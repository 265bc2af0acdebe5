#pragma once

#include "client/ui/panels/SkeinPanel.h"
#include "toolkit/widgets/Text.h"

#include <functional>

// Above the marks of a kind: how many there are, and a way to add one as long as there is room.
class PanelMarkPointsTitle : public SkeinPanel {
public:
    Ref<ui::Text> TitleText, ProcessText;
    void OnAddClick(ui::Event& event);

    void SetData(bool isGang, int32_t count, bool isOpen, std::function<void()> fold);

protected:
    void Start() override;
    void UpdateView() override;

private:
    void OnFoldClick(ui::Event& event);
    bool _isGang = false;
    int32_t _count = 0;
    bool _isOpen = true;
    std::function<void()> _fold;
};
