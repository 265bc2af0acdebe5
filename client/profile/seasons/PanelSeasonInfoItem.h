#pragma once

#include "client/ui/panels/SkeinPanel.h"
#include "config/tables/season.h"
#include "toolkit/widgets/Loader.h"
#include "toolkit/widgets/Text.h"

// A matter of the season in a few words. A tap tells all of it.
class PanelSeasonInfoItem : public SkeinPanel {
public:
    Ref<ui::Loader> GIconLoader;
    Ref<ui::Text> GDescText;
    void OnItemClick(ui::Event& event);

    void SetData(const CompetitionSeasonIntro& intro);

protected:
    void UpdateView() override;

private:
    CompetitionSeasonIntro _introConfig;
};
