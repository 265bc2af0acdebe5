/*
 * Holds the draw page's widgets, its pool and its timers; the steps of a draw are private, and
 * clicks are the way into them.
 */
#pragma once

#include "client/events/draw/RandomdrawPool.h"
#include "client/ui/panels/OpensWith.h"
#include "client/ui/panels/SkeinPanel.h"
#include "toolkit/widgets/Button.h"
#include "toolkit/widgets/List.h"
#include "toolkit/widgets/Loader.h"
#include "toolkit/widgets/RichText.h"
#include "toolkit/widgets/Text.h"

// A pool of prizes, each there so many times. The player draws one or ten, and can have the pool filled again once the
// grand prizes are gone.
class PanelRandomdrawMain : public SkeinPanel, public OpensWith<const RandomActivity*> {
public:
    // The PANEL list in the source file names these widgets too, so a new name has to be changed
    // in both places.
    Ref<ui::Loader> GBgLoader, GTitleIconLoader, GSingleConsumeIcon, GMultiConsumeIcon;
    Ref<ui::Text> GLeftTimeText, GTitleText, GSingleConsumeText, GMultiConsumeText, GMultiSourceConsumeText;
    Ref<ui::RichText> GLeftCountText;
    Ref<ui::List> GDrawList;
    void OnTipsClick(ui::Event& event);
    void OnResetClick(ui::Event& event);
    void OnRandomSingleClick(ui::Event&) { Draw(Kind::Single); }
    void OnRandomMultiClick(ui::Event& event);

    // The row must not be null, as it is read at once.
    void SetData(const RandomActivity* row) override;

protected:
    void OnDisable() override;
    void SendProtocol() override;
    void UpdateView() override;

private:
    // The number is sent to the lobby as the type of the draw, so the values must stay as they
    // are.
    enum class Kind : int32_t { Single = 1, Multi = 2 };

    void Stop();
    void ShowTime();
    void ShowPrizes();
    void ShowCosts();

    void Draw(Kind kind);
    bool IsTooMany(Kind kind) const;
    void CheckCost(Kind kind);
    void OfferMissing(Kind kind, int32_t missing);
    void OpenShop();
    void DoRandomdraw(Kind kind);
    void OnDrawn(const DoRandomdrawRes::Data& reply);

    void Reset();
    void PlayRefreshEffect();

    // Not owned. Rows are told apart by address, so this must point into the config table.
    const RandomActivity* _randomActivityConfig = nullptr;
    RandomdrawPool _pool;
    // While _multiDraw runs, further multi clicks are ignored.
    Timer _multiDraw, _refresh;
};
