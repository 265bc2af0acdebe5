/*
 * Declares the popup that explains one battlefield. It is opened with two ids, which SetData keeps
 * for UpdateView and for the handlers of the buttons.
 */
#pragma once

#include "client/ui/panels/SkeinPanel.h"
#include "toolkit/widgets/Button.h"
#include "toolkit/widgets/List.h"
#include "toolkit/widgets/Loader.h"
#include "toolkit/widgets/RichText.h"

namespace qv {
struct Battlefield;
}

// What a battlefield is about: its map, how it is won, what it brings and which units fight there.
class PanelBattleInfoMain : public SkeinPanel {
public:
    Ref<ui::Loader> GBgLoader;
    Ref<ui::Text> GBattlefieldName, DescriptionText, FirstWinText;
    Ref<ui::RichText> GConditionText;
    Ref<ui::Text> GBattleTime, VoteTime, GPlayerNumText, GGangPeopleNumText;
    Ref<ui::List> GNormalRewardList, GDayRewardList;
    Ref<ui::Button> NormalRewardBtn, DayRewardBtn, GDescBtn;
    Ref<ui::Container> TitleResourceCom;
    void OnShowDescClick(ui::Event& event);
    void OnOpenAvailableTroopClick(ui::Event& event);
    void OnOpenNormalRewardClick(ui::Event& event);
    void OnOpenDayRewardClick(ui::Event& event);
    void OnCloseClick(ui::Event&) { Close(); }

    void SetData(int32_t battleId, int32_t firstWinID);

protected:
    void Start() override;
    void Update() override;
    void UpdateView() override;

private:
    void ShowFacts(const Battlefield& battlefield);
    // Picks the page for one list; Update calls it for both.
    void ShowMore(const char* controller, const Ref<ui::List>& list);

    // Key of the rows for the facts and for both kinds of rewards.
    int32_t _battleId = 0;
    // Key of the first win's row; an id without a row is allowed and leaves that part off.
    int32_t _firstWinID = 0;
};
