/*
 * Fills a guide window from a row of the prompt table and decides whether it may appear again
 * today. SetData comes first: it stores the callback and the row, or closes at once when the day's
 * showing is over. A tap on the picture follows the jump and then closes like the close button, so
 * both ways end in OnCloseClick, which runs the callback.
 */
#include "client/session/notices/PanelAdvertisementGuide.h"

#include "client/core/ConfigSets.h"
#include "client/core/LocalTime.h"
#include "client/core/Session.h"
#include "client/session/notices/PanelActivityGuide.h"
#include "client/session/notices/PanelSeasonGuide.h"
#include "client/ui/panels/ShowIcon.h"
#include "client/ui/panels/UIManager.h"
#include "config/tables/entry.h"
#include "engine/device/Preferences.h"

#include <cstdlib>

PANEL(PanelActivityGuide, nodes(Loader, TitleText, TitleText1, Des), clicks(OnLogicClick, OnCloseClick),
      controllers(swich));
PANEL(PanelSeasonGuide, nodes(Loader, TitleText, Des), clicks(OnLogicClick, OnCloseClick));

enum JumpType { ToPanel = 1, ToGifts = 2 };

// For role 42 the month lies under "42PanelAcivityGuide_Month". The key names no particular panel,
// so the activity and the season guide share one day and one toggle.
static std::string GuideKey(const char* name)
{
    const int64_t role = Session::RoleId();
    return std::to_string(role) + "PanelAcivityGuide_" + name;
}

// Not twice on one day of the device.
bool PanelAdvertisementGuide::CanShow()
{
    const std::tm today = LocalTime();
    const int64_t month = today.tm_mon + 1, day = today.tm_mday;
    // Compared before today is written below, or no day would ever be new. The first call on 5
    // March stores 3 and 5 and returns true; SetData then sets the toggle to 0, so a second call
    // that day returns false.
    const bool isNewDay =
        Preferences::GetInt(GuideKey("Month"), -1) != month || Preferences::GetInt(GuideKey("Day"), -1) != day;
    Preferences::SetInt(GuideKey("Month"), month);
    Preferences::SetInt(GuideKey("Day"), day);
    return isNewDay || Preferences::GetInt(GuideKey("Toggle"), 1) == 1;
}

void PanelAdvertisementGuide::SetData(const PromptWindow& data, std::function<void()> onClose)
{
    // Stored before the check, so that a guide which closes at once still runs the callback.
    _onClose = std::move(onClose);
    constexpr int32_t OnceADay = 1;
    ui::Event none;
    if (data.inspireType == OnceADay && !CanShow()) return OnCloseClick(none);
    Preferences::SetInt(GuideKey("Toggle"), 0);
    // Only the address is kept, so the row has to outlive the panel.
    _data = &data;
    _jumpLogic = Config<TJumpLogic>().Get(data.jumpLogicId);
    SkeinPanel::SetData();
}

void PanelAdvertisementGuide::UpdateView()
{
    ShowIcon(Loader, _data->icon());
    TitleText->SetText(_data->titleText());
    // The season guide has neither this second title nor the controller below, so both are tested
    // before use.
    if (TitleText1) TitleText1->SetText(_data->titleText1());
    Des->SetText(_data->describe());
    if (_jumpLogic && Panel->HasController("swich")) SetPage("swich", _jumpLogic->type != ToPanel);
}

static void Follow(const JumpLogic& jump)
{
    constexpr int32_t Diamonds = 0;
    const std::string value = jump.value();
    UIManager& manager = *UIManager::Instance();
    // The value is a number for a jump to the events and a panel's name otherwise. Text that is no
    // number gives 0.
    if (jump.type != ToPanel)
        manager.OpenPanel("PanelEvents", jump.type == ToGifts, int32_t{std::atoi(value.c_str())});
    else if (value == "PanelShopMain")
        manager.ShowPayStore(Diamonds);
    else
        manager.AddPopupPanel(value);
}

void PanelAdvertisementGuide::OnLogicClick(ui::Event& event)
{
    if (_jumpLogic) Follow(*_jumpLogic);
    OnCloseClick(event);
}

void PanelAdvertisementGuide::OnCloseClick(ui::Event&)
{
    // Taken out before closing, so the callback runs at most once, and nothing of the panel is
    // touched after Close.
    const auto next = std::exchange(_onClose, nullptr);
    Close();
    if (next) next();
}
