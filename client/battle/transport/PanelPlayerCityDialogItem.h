/*
 * One row of the city dialog: it holds a shared reference to its city, which the dialog reads back
 * to find out which row is the selected one.
 */
#pragma once

#include "client/ui/panels/SkeinPanel.h"
#include "protocol/messages/ls/army_city.h"
#include "toolkit/widgets/Text.h"

// A city to choose, with its owner.
class PanelPlayerCityDialogItem : public SkeinPanel {
public:
    Ref<ui::Text> GCityName, GRoleName;

    void SetData(const Shared<PlayerCityListItem>& itemInfo, std::function<void()> chosen);
    const Shared<PlayerCityListItem>& ItemInfo() const { return _playerCityInfo; }
    // Changes only the mark, so a new selection needs no redrawing of the list.
    void OnSelectedRefresh(bool isSelected) { SetPage("isSelected", isSelected); }

protected:
    void Start() override;
    void UpdateView() override;

private:
    Shared<PlayerCityListItem> _playerCityInfo;
    std::function<void()> _clickCallback;
};
