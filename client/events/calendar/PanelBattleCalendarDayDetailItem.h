#pragma once

#include "client/events/calendar/PlannedBattle.h"
#include "client/ui/SkeinPanel.h"
#include "toolkit/Button.h"
#include "toolkit/Loader.h"
#include "toolkit/RichText.h"

// A battlefield: from when to when it is open, and what a first victory brings.
class PanelBattleCalendarDayDetailItem : public SkeinPanel {
public:
    Ref<ui::Loader> GBattleIconLoader;
    Ref<ui::Text> GBattleNameText, GStartTimeValueText, GEndTimeValueText, FirstWinLongText;
    Ref<ui::RichText> GDescText;
    Ref<ui::Button> GDescBtn;

    void SetData(const PlannedBattle& battle);

protected:
    void UpdateView() override;

private:
    PlannedBattle battle;
};
