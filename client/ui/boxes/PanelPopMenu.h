#pragma once

#include "client/ui/panels/SkeinPanel.h"
#include "toolkit/widgets/List.h"

// A column of texts at a place on the screen, of which the player taps one.
class PanelPopMenu : public SkeinPanel {
public:
    Ref<ui::List> ItemList;
    void OnCloseClick(ui::Event&) { Close(); }

    // Closed without a choice it calls nothing.
    void SetData(Vector2 place, std::vector<std::string> names, std::function<void(int32_t)> chosen);

protected:
    void Start() override;
    void UpdateView() override;

private:
    void OnSelectedClick(ui::Event& event);

    Vector2 _position{};
    std::vector<std::string> _itemNames;
    std::function<void(int32_t)> _callback;
};
