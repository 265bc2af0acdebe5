#pragma once

#include "client/ui/panels/SkeinPanel.h"
#include "toolkit/widgets/List.h"
#include "toolkit/widgets/Text.h"

namespace qv {
struct CompetitionSeason;
}

// A ranking of one season: the player chooses among those that have begun, the current one first.
class SeasonRanking : public SkeinPanel {
public:
    Ref<ui::List> ItemList, TabList;
    Ref<ui::Container> MyRankItem;
    Ref<ui::Text> Title, SeasonName, SeasonTime;

protected:
    void Start() override;
    void UpdateView() override;

    virtual void RequestSeason(int32_t season) = 0;
    int32_t Season() const;

private:
    void UpdateTab();
    void Choose(int index);

    std::vector<const CompetitionSeason*> _competitionSeasons;
    const CompetitionSeason* _chosen = nullptr;
};
