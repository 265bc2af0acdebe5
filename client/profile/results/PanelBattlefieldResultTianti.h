/*
 * Declares the ladder result panel and the item that stands for one member in either of its lists.
 */
#pragma once

#include "client/profile/results/BattlefieldResult.h"
#include "client/ui/panels/SkeinPanel.h"
#include "toolkit/widgets/List.h"
#include "toolkit/widgets/Text.h"

// After a ladder battle: both alliances with their members' scores.
class PanelBattlefieldResultTianti : public SkeinPanel {
public:
    Ref<ui::Text> WinGangName, FailGangName;
    Ref<ui::List> WinList, FailedList;

    void SetData(const Shared<BattlefieldResult>& result);

protected:
    void UpdateView() override;

private:
    Shared<BattlefieldResult> _data;
};

class PanelBattlefieldResultTiantiItem : public SkeinPanel {
public:
    Ref<ui::Text> Name, MMRScore, ScoreChange;

    // Writes the labels at once and keeps nothing of the member, so new scores need another call.
    void InitItem(const SeasonScoreBean& member);
};
