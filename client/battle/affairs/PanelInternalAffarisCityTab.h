/*
 * Declares the row for one city, which shares ownership of the city's record and leaves selection
 * to a callback from its owner.
 */
#pragma once

#include "client/ui/panels/SkeinPanel.h"
#include "protocol/messages/ls/globallist_affairs.h"
#include "toolkit/widgets/Text.h"

#include <functional>

// A city in the list beside its resources.
class PanelInternalAffarisCityTab : public SkeinPanel {
public:
    Ref<ui::Text> GNameText, GLevelText;
    void OnJumpClick(ui::Event& event);

    // A click calls select without checking it, so it must not be empty.
    void SetData(const Shared<CityBean>& city, bool isSelected, std::function<void()> select);

protected:
    void Start() override;
    void UpdateView() override;

private:
    Shared<CityBean> _cityBean;
    bool _isSelected = false;
    std::function<void()> _selectedCallback;
};
