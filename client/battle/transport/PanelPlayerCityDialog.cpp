/*
 * Offers lists of cities under up to three tabs and hands the one confirmed to a callback. The
 * transport type and the side of the line decide the title, and the title decides which tabs and
 * which state are shown. A change of tab or a search ends in ShowCities, which rebuilds the rows
 * and always sets a new selection. The confirm button passes on _current, the city selected last.
 */
#include "client/battle/transport/PanelPlayerCityDialog.h"

#include "client/battle/map/SpecialCities.h"
#include "client/ui/panels/SkeinTools.h"
#include "protocol/messages/common/kinds.h"

#include <algorithm>

PANEL(PanelPlayerCityDialog, nodes(GItemList, GInputValue), clicks(OnSerchClick, OnConfirmClick, OnCloseClick),
      controllers(showState, cityType, isHaveAllied, tabTitle, SpecialTab));

void PanelPlayerCityDialog::SetData(Choice given, std::function<void(const City&)> confirm)
{
    _choice = std::move(given);
    _confirm = std::move(confirm);
    SkeinPanel::SetData();
}

void PanelPlayerCityDialog::Start()
{
    Panel->GetController("cityType")->onChange.Add(this, [this](ui::Event&) { OnTabChange(); });
    GInputValue->onSubmit.Add(this, &PanelPlayerCityDialog::OnSerchClick);
    SetStart();
}

// Assign is tested before the side, since its destinations have a title of their own. For a Donate
// line the source gives OwnSource and the destination AllianceCities; GangTrade gives
// AllianceCities for both.
PanelPlayerCityDialog::Title PanelPlayerCityDialog::FindTitle() const
{
    const bool isSource = _choice.side == SelectSide::Src;
    if (_choice.transType == TransType::Assign) return isSource ? AllianceCities : AllCities;
    if (_choice.transType == TransType::GangTrade) return AllianceCities;
    if (isSource) return OwnSource;
    return _choice.transType == TransType::Donate ? AllianceCities : OwnDestination;
}

void PanelPlayerCityDialog::UpdateView()
{
    const Title title = FindTitle();
    SetPage("tabTitle", title);
    SetPage("SpecialTab", title == AllianceCities && GameUtils::HasSpecialCity());
    // A line must not lead back to its own start, so the city at the other end is dropped from the
    // first two lists. The special list is left as given.
    if (_choice.side == SelectSide::Dist && _choice.other)
        for (Cities* cities : {&_choice.cities, &_choice.others})
            std::erase_if(*cities, [this](const City& city) { return city->cityId == *_choice.other; });
    // What is assigned goes to any city; they stand under the second tab.
    if (title == AllCities) _choice.others = std::exchange(_choice.cities, {});
    SetPage("cityType", title == AllCities ? Second : First);
    // Called directly, so that the list is drawn even if the page set above was already the
    // current one.
    OnTabChange();
}

const PanelPlayerCityDialog::Cities& PanelPlayerCityDialog::OnShow() const
{
    const int32_t tab = Panel->GetController("cityType")->GetSelectedIndex();
    return tab == Special ? _choice.special : tab == Second ? _choice.others : _choice.cities;
}

void PanelPlayerCityDialog::OnTabChange()
{
    enum { Source, OwnCities, CitiesOfOthers };
    const int32_t tab = Panel->GetController("cityType")->GetSelectedIndex();
    // The special tab counts as own under every title, the first tab only when the player's own
    // destinations are shown.
    const bool isOwn = (FindTitle() == OwnDestination && tab == First) || tab == Special;
    SetPage("showState", _choice.side == SelectSide::Src ? Source : isOwn ? OwnCities : CitiesOfOthers);
    // A search belongs to one tab; the new tab starts with its full list.
    GInputValue->SetText("");
    ShowCities(OnShow());
}

// By the name of the city or of its owner.
void PanelPlayerCityDialog::ShowFound()
{
    const std::string text = GInputValue->GetText();
    // A copy of the tab's whole list, so each search starts afresh rather than narrowing the last
    // result. An empty text is found in every name and brings all cities back.
    Cities found = OnShow();
    std::erase_if(found, [&text](const City& city) {
        return city->name().find(text) == std::string::npos && city->roleNname().find(text) == std::string::npos;
    });
    ShowCities(found);
}

void PanelPlayerCityDialog::ShowCities(const Cities& cities)
{
    SetPage("isHaveAllied", cities.empty());
    // The old rows must go before the new ones are collected, or Select would go on refreshing
    // them.
    _csItemList.clear();
    SkeinTools::SetGListData<PanelPlayerCityDialogItem>(
        GItemList, cities, [this](PanelPlayerCityDialogItem& item, const City& city, int32_t) {
            // The row's callback holds its own reference to the city, as the list passed in may be
            // a local one of ShowFound.
            item.SetData(city, [this, city] { Select(city); });
            _csItemList.emplace_back(&item);
        });
    const auto chosen = std::ranges::find_if(
        cities, [this](const City& city) { return _choice.chosen && city->cityId == *_choice.chosen; });
    // The city chosen in advance wins if it is in this list, then the first one. An empty list
    // selects a null city, which OnConfirmClick refuses.
    Select(chosen != cities.end() ? *chosen : cities.empty() ? City() : cities.front());
}

void PanelPlayerCityDialog::Select(const City& city)
{
    _current = city;
    for (const auto& item : _csItemList)
        item->OnSelectedRefresh(item->ItemInfo() == city);
}

void PanelPlayerCityDialog::OnConfirmClick(ui::Event&)
{
    if (!_current) return;
    // The callback and the city are taken out of the panel before Close, so that the call after it
    // does not depend on the panel's fields.
    const auto confirm = std::move(_confirm);
    const City city = _current;
    Close();
    if (confirm) confirm(city);
}
