#pragma once

#include "client/ui/panels/SkeinPanel.h"
#include "config/tables/daily.h"
#include "toolkit/widgets/Loader.h"
#include "toolkit/widgets/Text.h"

#include <functional>

// Pages of "State_Change".
enum class e_DailySigninState {
    e_cannotSignIn, // a later day
    e_canSignIn,    // today
    e_signedIn,
    e_makeUp // a day that was missed
};

// A day of the month and what it brings.
class PanelDailySignInItem : public SkeinPanel {
public:
    Ref<ui::Text> GDayText;
    Ref<ui::Loader> GItemLoader;
    void OnClick(ui::Event& event);

    // Without a reward the place stays empty.
    void SetData(int32_t day, const DailySign* reward, e_DailySigninState state,
                 std::function<void(int32_t day)> clickCallback);

protected:
    void UpdateView() override;

private:
    int32_t _day = 0;
    const DailySign* _dailySignConfig = nullptr;
    e_DailySigninState _state = e_DailySigninState::e_cannotSignIn;
    std::function<void(int32_t day)> _clickCallback;
};
