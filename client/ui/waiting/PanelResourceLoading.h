/*
 * Declares a panel that loading code can also drive as a progress bar. Which layers show is kept
 * in the panel's controllers, so the fields hold only the nodes, the picture's fallback and
 * timing, and the tip routine.
 */
#pragma once

#include "client/core/ILoadingProgressBar.h"
#include "client/ui/panels/SkeinPanel.h"
#include "toolkit/widgets/Loader.h"
#include "toolkit/widgets/ProgressBar.h"
#include "toolkit/widgets/Text.h"

// The one loading screen: background, logo, progress and the waiting indicator, each shown by itself.
class PanelResourceLoading : public SkeinPanel, public ILoadingProgressBar {
public:
    Ref<ui::Text> _motto;
    Ref<ui::Text> _context; // the tip
    Ref<ui::Text> _progressLabel;
    Ref<ui::ProgressBar> _progress;
    Ref<ui::Loader> _bg;
    Ref<ui::Text> _version;

    // Anything of it.
    bool IsShow() const { return Panel->IsVisible(); }

    void ShowBg();
    void HideBg();
    bool IsShowingBg() const;

    void ShowProgress() override;
    void SetPercentLimit(float percent) override;
    void Begin(int32_t nSteps) override;
    void Label(const std::string& message) override;
    void ShowLogo() override;
    void HideProgress() override;

protected:
    void Start() override;

private:
    // To be called after the background layer is switched, since visibility and depth follow from
    // it.
    void ShowWaiting();
    bool IsShowingLoading() const;
    void ShowLayer(const char* name, bool shown);
    std::string ChoosePicture() const;
    Routine ShowTips();

    std::string _defaultIcon;
    // Clock::RealNow() when a picture was last chosen, not when the background was last shown.
    double _preShowBgTime = 0;
    Routine _moveText;
};
