/*
 * Holds a city's data and callback for its row, and lets the owner of the list move the selection
 * mark without giving the row new data.
 */
#pragma once

#include "client/ui/panels/SkeinPanel.h"
#include "protocol/messages/ls/role_officer.h"
#include "toolkit/widgets/Button.h"
#include "toolkit/widgets/List.h"
#include "toolkit/widgets/Loader.h"
#include "toolkit/widgets/Text.h"

#include <functional>

// A city of the alliance and the officers in it.
class PanelGangOfficerGarrisonItem : public SkeinPanel {
public:
    // Places drawn for a city; a longer list of officers is cut to this.
    static constexpr int32_t OFFICERCOUNT = 2;

    Ref<ui::Text> GNameText, GCityLevelText;
    Ref<ui::Loader> GCityIconLoader;
    Ref<ui::Button> GJumpBtn;
    Ref<ui::List> GOfficerList;
    void OnSelectedClick(ui::Event& event);
    void OnJumpToClick(ui::Event& event);

    // `isUsed`: the player has sent his officer already.
    void SetData(Shared<GangOffersList> city, bool isSelected, bool isUsed, std::function<void(int32_t city)> selected);
    // Needs a city from SetData first.
    int32_t CityId() const { return _city->cityId; }
    // Changes only the page shown, so the row's callback stays untouched while it runs.
    void RefreshSelectedState(bool isSelected) { SetPage("selected", isSelected); }

protected:
    void UpdateView() override;

private:
    Shared<GangOffersList> _city;
    bool _isSelected = false, _isUsedOfficerGang = false;
    std::function<void(int32_t)> _selected;
};
