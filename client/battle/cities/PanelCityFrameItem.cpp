/*
 * Draws one emblem with its name, its icon and the time left, and hands a click to the callback
 * from its list.
 */
#include "client/battle/cities/PanelCityFrameItem.h"

#include "client/core/texts/Localization.h"
#include "client/core/time/UtilityTools.h"
#include "client/ui/panels/ShowIcon.h"
#include "config/tables/territory.h"
#include "toolkit/design/Format.h"

PANEL(PanelCityFrameItem, nodes(NameText, TimeText, IconLoader));

void PanelCityFrameItem::Start()
{
    Panel->onClick.Add(this, [this](ui::Event&) { _select(); });
    SetStart();
}

void PanelCityFrameItem::SetData(const CityLogo& logo, int64_t time, std::function<void()> select)
{
    // Only the address is kept, so the emblem must outlive this item. The dialog passes rows of
    // the config.
    _cityLogo = &logo;
    _time = time;
    _select = std::move(select);
    SkeinPanel::SetData();
}

void PanelCityFrameItem::UpdateView()
{
    NameText->SetText(_cityLogo->name());
    ShowIcon(IconLoader, "city_icon_" + _cityLogo->icon());
    // The time is in milliseconds and the text wants seconds: 90000 gives 90. A negative time gets
    // the text for no limit.
    const std::string left =
        _time < 0 ? Localization::Get("POLICY_TITLE_COUNTTIMES_ALWAYS") : UtilityTools::SetTimeText(_time / 1000);
    TimeText->SetText(ui::Format(Localization::Get("TIME"), {left}));
}
