/*
 * Declares the page for forming troops, built on the general queue page. The last reply is the
 * source for rows and queue alike, while the chosen level belongs to the page and outlives each
 * reply through the preferences.
 */
#pragma once

#include "client/battle/queues/QueueBase.h"
#include "client/battle/select/PickInfo.h"
#include "client/battle/troops/PanelFormationTroopItem.h"
#include "protocol/messages/ls/army_formation.h"
#include "protocol/messages/ls/common.h"
#include "toolkit/widgets/Button.h"
#include "toolkit/widgets/Slider.h"

// New troops are formed here, all at the level that the player chooses: a page of the troops window.
class PanelFormationTroop : public QueueBase {
public:
    Ref<ui::List> FormationTroopList;
    Ref<ui::Text> GSelectedExpandLevelText;
    Ref<ui::Slider> GSelectedExpandSlider;
    Ref<ui::Button> GAutoActiveBtn;
    void OnSubClick(ui::Event&) { Choose(_toExpandLevel - 1); }
    void OnAddClick(ui::Event&) { Choose(_toExpandLevel + 1); }

    // The player has come to this page.
    void Init(const PickInfo& factory);

protected:
    void OnCreate() override;
    void Start() override;
    void RequestQueue() override;
    int32_t WorkPage() const override;
    void RequestCancel(const QueueItemData& entry) override;

private:
    void OnBuildListRes(const Shared<BuildListRes::Data>& reply);
    template <class Reply>
    void OnOrderRes(const Reply& reply);
    void ShowTypes();
    void ShowQueue();
    void Choose(int32_t level);
    void OnClick(int32_t weaponType, int32_t level);
    void OnChangeAutoActive(ui::Event& event);

    PickInfo _factory;
    // Empty until the first reply; the queue, the rows and WorkPage all read from it.
    Shared<BuildListRes::Data> _data;
    // The rows now shown, kept so that a change of level can reach them without a new reply.
    std::vector<Ref<PanelFormationTroopItem>> _itemList;
    // Stays 0 until a config row is found for the factory.
    int32_t _maxQueueSize = 0;
    int32_t _toExpandLevel = 1, _maxExpandLevel = 1;
};
