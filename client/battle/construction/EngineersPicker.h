#pragma once

#include "client/battle/troops/ArmyPicker.h"

#include <optional>

// What engineers do at a facility.
enum class FacilityBuildChooseType { e_none, e_construct, e_continueConstruct, e_upgrade, e_continueUpgrade, e_repair };

// Which engineers work on a facility. The better they are the sooner it is done, and those who are free for it come
// before those at work elsewhere.
class EngineersPicker : public ArmyPicker {
protected:
    void SetData(const PickInfo& facility, FacilityBuildChooseType type);
    FacilityBuildChooseType Type() const { return _type; }
    bool IsUpgrade() const;

    void SendProtocol() override;
    bool CanGo(const GroupArmy& army, const CombatWeaponInfo& weapon) const override;
    void Sort(std::vector<Army>& armies) const override;
    Refusal NobodyCan() const override;
    Refusal AllAreAboard() const override;

    // For the chosen army. "--" until the server has told how much there is to do.
    std::string GetCommondTime() const;
    virtual void RefreshTips() = 0;
    void OnChosen() override { RefreshTips(); }

    // Orders the work. With `isTop` it comes before all that the army has to do.
    void SendCommond(bool isTop);

private:
    FacilityBuildChooseType _type = FacilityBuildChooseType::e_none;
    std::optional<int64_t> _remainTimes;
};
