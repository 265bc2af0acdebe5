#pragma once

#include "client/ui/panels/SkeinPanel.h"
#include "toolkit/widgets/Loader.h"

#include <functional>
#include <string>

// Over a map object: an icon that the player can tap.
class PanelSceneSingleIcon : public SkeinPanel {
public:
    Ref<ui::Loader> Icon;
    void OnIconClick(ui::Event& event);

    // With the icon's address.
    void SetData(std::string url, std::function<void()> onClick);

protected:
    void Start() override;
    void UpdateView() override { Icon->SetUrl(_url); }

private:
    std::string _url;
    std::function<void()> _callback;
};
