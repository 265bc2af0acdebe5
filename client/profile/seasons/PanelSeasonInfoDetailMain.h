#pragma once

#include "client/ui/panels/SkeinPanel.h"
#include "config/tables/season.h"
#include "toolkit/widgets/List.h"
#include "toolkit/widgets/RichText.h"

// All that there is to know about the seasons, one tab a matter.
class PanelSeasonInfoDetailMain : public SkeinPanel {
public:
    Ref<ui::List> GTabList;
    Ref<ui::RichText> GDescText;
    void OnCloseClick(ui::Event&) { Close(); }

    // The matter to begin with.
    void SetData(const CompetitionSeasonIntro& intro);

protected:
    void Start() override;
    void UpdateView() override;

private:
    void ShowIntro(int32_t index);

    CompetitionSeasonIntro _curIntroConfig;
    std::vector<CompetitionSeasonIntro> _intros;
};
