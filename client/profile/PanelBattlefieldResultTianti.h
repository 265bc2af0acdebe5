/*
 * Declares the panel for a ladder battle's result and the item for one member's scores.
 */
#pragma once

#include "client/profile/BattlefieldResult.h"
#include "client/ui/SkeinPanel.h"
#include "toolkit/List.h"
#include "toolkit/Text.h"

// After a ladder battle: both alliances with their members' scores.
class PanelBattlefieldResultTianti : public SkeinPanel {
public:
    Ref<ui::Text> WinGangName, FailGangName;
    Ref<ui::List> WinList, FailedList;

    void SetData(const Shared<BattlefieldResult>& result);

protected:
    void UpdateView() override;

private:
    // Shared, so the result lives at least as long as the panel holds it.
    Shared<BattlefieldResult> _data;
};

// Filled through InitItem from a single member's SeasonScoreBean.
class PanelBattlefieldResultTiantiItem : public SkeinPanel {
public:
    Ref<ui::Text> Name, MMRScore, ScoreChange;

    void InitItem(const SeasonScoreBean& member);
};
