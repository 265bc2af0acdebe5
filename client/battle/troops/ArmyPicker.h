#pragma once

#include "client/battle/select/PickInfo.h"
#include "client/battle/troops/ArmyPickerItem.h"
#include "toolkit/widgets/List.h"

#include <functional>
#include <vector>

namespace qv {
struct CombatWeaponInfo;
}

// Windows in which the player chooses the army that goes to work somewhere. The best comes first, and is chosen
// already. What is aboard another unit can't go; when no army can, the player is told why in place of the window.
class ArmyPicker : public SkeinPanel {
public:
    Ref<ui::List> GItemList;
    void OnCloseClick(ui::Event&) { Close(); }

protected:
    using Army = Shared<GroupArmy>;
    // Keys of texts.
    struct Refusal {
        const char *title, *text, *button;
    };

    void SetTarget(const PickInfo& target);
    const PickInfo& Target() const { return _target; }
    // None before the armies are known.
    const Army& Chosen() const { return _chosen; }
    float DistanceTo(const GroupArmy& army) const;

    void Start() override;
    void SendProtocol() override;
    void UpdateView() override;
    // The window needs more than the armies: it calls this when that has come.
    void TryDraw();
    virtual bool HasAll() const { return true; }

    virtual bool CanGo(const GroupArmy& army, const CombatWeaponInfo& weapon) const = 0;
    // In their order. As they come they are the nearest first.
    virtual void Sort(std::vector<Army>& armies) const;
    virtual Ref<ArmyPickerItem> AddRow(const Army& army) = 0;
    virtual void OnChosen() {}
    virtual Refusal NobodyCan() const = 0;
    virtual Refusal AllAreAboard() const = 0;

private:
    void OnArmyListGroupArmyListRes(const Shared<ArmyListGroupArmyListRes::Data>& reply);
    void Refuse(const Army& aboard);
    void Choose(const Army& army);

    PickInfo _target;
    Shared<ArmyListGroupArmyListRes::Data> _data;
    Army _chosen;
};
