#pragma once

#include "client/ui/panels/SkeinPanel.h"
#include "toolkit/widgets/Button.h"
#include "toolkit/widgets/RichText.h"

// Where the player chooses an account, after agreeing to the terms.
class PanelLoginAccount : public SkeinPanel {
public:
    Ref<ui::Button> Toggle; // the agreement
    Ref<ui::RichText> Url;

    void OnToggleClick(ui::Event& event);
    void OnGuestClick(ui::Event& event);
    void OnGooglePlayClick(ui::Event& event);
    void OnFacebookClick(ui::Event& event);
    void OnAppleClick(ui::Event& event);

protected:
    void Start() override;

private:
    bool HasAgreed() const;
    void Login(const char* channelClass, const char* platform, const char* loginType) const;
};
