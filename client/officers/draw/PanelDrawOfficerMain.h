#pragma once

#include "client/events/ActivityPage.h"
#include "toolkit/widgets/Button.h"
#include "toolkit/widgets/Loader.h"
#include "toolkit/widgets/ProgressBar.h"

namespace qv {
struct ActivityDrawOfficer;
struct ActivityDrawOfficerFrequencyReward;
}

// An activity in which the player draws officers: a page of the events.
class PanelDrawOfficerMain : public ActivityPage {
public:
    Ref<ui::Text> GTitleText, GLeftTimeText, GProgressTitleText, GCurItemCountText, GToFreeLeftTimeText;
    Ref<ui::Loader> GSpecifyOfficer1, GSpecifyOfficer2, GSpecifyOfficer3, GConsumeLoader;
    Ref<ui::ProgressBar> GCountProgress;
    Ref<ui::Button> GRewardBtn, GOneBtn, GFiveBtn;
    void OnTipsClick(ui::Event& event);
    void OnFreeClick(ui::Event&) { Draw(1); }
    void OnOneDrawOfficerClick(ui::Event&) { OnAginCallback(1); }
    void OnFiveDrawOfficerClick(ui::Event&) { OnAginCallback(5); }
    void OnClaimClick(ui::Event& event);
    void OnPreviewClick(ui::Event& event);
    void OnToGiftPackClick(ui::Event& event);

    void SetData(Shared<DeadlineActiveInfo> info) override;

protected:
    void OnCreate() override;
    void OnDisable() override { _isOutdated = true; }
    void OnDestroy() override;
    void SendProtocol() override;
    void UpdateView() override;

private:
    // The lobby has told of this draw.
    bool IsKnown() const;
    void ShowFeatured();
    void ShowReward();
    void ShowCosts();
    void ShowFreeDraw();
    // The next one for the number of draws; after the last one still that.
    const ActivityDrawOfficerFrequencyReward* NextReward() const;
    int32_t GetMaxLevelByGroupId(int32_t groupId) const;

    // Pays for 1 or 5 draws.
    void OnAginCallback(int32_t count);
    void Draw(int32_t count);

    bool _isOutdated = false; // the player was elsewhere, and may have got what draws cost
    const ActivityDrawOfficer* _drawOfficerConfig = nullptr;
};
