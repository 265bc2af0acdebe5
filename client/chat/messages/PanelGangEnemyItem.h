/*
 * Declares the row for one alliance in the enemy ranking.
 */
#pragma once

#include "client/ui/panels/SkeinPanel.h"
#include "protocol/messages/lobby/ranklist.h"
#include "toolkit/widgets/Loader.h"
#include "toolkit/widgets/Text.h"

// An alliance that fights the player's own.
class PanelGangEnemyItem : public SkeinPanel {
public:
    Ref<ui::Loader> BadgeLoader;
    Ref<ui::Text> RankText, GangNameText, LeaderNameText, GMemberText, GCountText;

    // The place counts from 0.
    void SetData(int32_t index, const Shared<EnemyRankListBean>& bean);

protected:
    void Start() override;
    void UpdateView() override;

private:
    void OnGangItemClick(ui::Event& event);

    // Also picks the rank's page, so it must not be negative.
    int32_t _index = 0;
    // Null until SetData; UpdateView and the tap both dereference it without a test.
    Shared<EnemyRankListBean> _bean;
};
