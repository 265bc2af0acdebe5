#pragma once

#include "client/events/calendar/PlannedBattle.h"
#include "client/ui/panels/SkeinPanel.h"
#include "toolkit/widgets/Button.h"
#include "toolkit/widgets/Loader.h"
#include "toolkit/widgets/RichText.h"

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
    PlannedBattle _battle;
};
