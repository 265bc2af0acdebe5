#pragma once

#include "client/officers/OwnedOfficers.h"
#include "client/ui/panels/SkeinPanel.h"
#include "toolkit/widgets/Button.h"
#include "toolkit/widgets/List.h"

#include <functional>
#include <map>
#include <set>

enum class OfficerSelectConditionType : int32_t { IsUnlock = 1, Quality, MainTag, SubTag };

// Chooses which officers a list shows, and in which order. What the player ticks counts once he confirms it.
class PanelOfficerSelectCondition : public SkeinPanel {
public:
    using Type = OfficerSelectConditionType;
    // By type. Officers match one choice of each type that has any.
    using Conditions = std::map<Type, std::set<int32_t>>;
    using Found = std::function<void(const std::vector<const OfficerInfoNew*>&)>;

    Ref<ui::List> ConditionList;
    void OnClick(ui::Event&) { RefreshCache(false); }
    void OnResetClick(ui::Event& event);
    void OnConfirmClick(ui::Event& event);

    // What its host has for it: the button that opens it, and the controller that shows it. With `needLocked` the list
    // also has officers whom the role doesn't own.
    void SetData(Found refreshCallBack, Ref<ui::Button> SelectConditionButton, Ref<ui::Controller> showSelectCondition,
                 bool needLocked);
    // Gives the host its list anew. `gangOfficerId` is he whom the alliance has; 0: none.
    void SetOfficerInfo(OwnedOfficers officers, int32_t gangOfficerId);
    void UpdateCondition();
    // For hosts without locked ones. Nobody before SetOfficerInfo.
    OwnedOfficers OwnedAmong(const std::vector<const OfficerInfoNew*>& officers) const;
    // The host's button: opens and closes.
    void OnSelectConditionClick();

protected:
    void UpdateView() override;

private:
    void RefreshCache(bool isOpen);
    void OnConditionChange(Type type, int32_t id, bool active);
    bool Matches(const OfficerInfoNew& officer) const;
    bool Matches(const OfficerInfoNew& officer, Type type, int32_t id) const;
    bool ComesBefore(const OfficerInfoNew& x, const OfficerInfoNew& y) const;

    Found _refreshCallBack;
    Ref<ui::Button> GSelectConditionButton;
    Ref<ui::Controller> showSelectCondition;
    bool _needLocked = true;
    OwnedOfficers _haveOfficerList;
    int32_t _gangOfficerId = 0;
    Conditions _selectConditions, _selectConditionsCache;
};
