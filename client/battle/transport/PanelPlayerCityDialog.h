#pragma once

#include "client/battle/transport/PanelPlayerCityDialogItem.h"
#include "toolkit/widgets/List.h"
#include "toolkit/widgets/TextInput.h"

#include <optional>

// The player picks the city from which a transport line starts, or to which it leads.
class PanelPlayerCityDialog : public SkeinPanel {
public:
    Ref<ui::List> GItemList;
    Ref<ui::TextInput> GInputValue;
    void OnSerchClick(ui::Event&) { ShowFound(); }
    void OnConfirmClick(ui::Event& event);
    void OnCloseClick(ui::Event&) { Close(); }

    enum class SelectSide { Src, Dist };
    using City = Shared<PlayerCityListItem>;
    using Cities = std::vector<City>;
    struct Choice {
        SelectSide side = SelectSide::Src;
        int32_t transType = 0;          // of the line
        Cities cities, others, special; // one list a tab; destinations of allies are the others
        std::optional<MapObjId> chosen; // in advance
        std::optional<MapObjId> other;  // the city at the line's other end
    };
    void SetData(Choice given, std::function<void(const City&)> confirm);

protected:
    void Start() override;
    void UpdateView() override;

private:
    enum Tab { First, Second, Special };
    enum Title { OwnSource, OwnDestination, AllianceCities, AllCities };
    Title FindTitle() const;
    const Cities& OnShow() const;
    void OnTabChange();
    void ShowFound();
    void ShowCities(const Cities& cities);
    void Select(const City& city);

    Choice _choice;
    std::function<void(const City&)> _confirm;
    City _current;
    std::vector<Ref<PanelPlayerCityDialogItem>> _csItemList;
};
