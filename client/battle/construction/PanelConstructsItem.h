#pragma once

#include "client/ui/panels/SkeinPanel.h"
#include "protocol/messages/ls/army_production.h"
#include "toolkit/widgets/Loader.h"
#include "toolkit/widgets/RichText.h"
#include "toolkit/widgets/Text.h"

#include <functional>
#include <vector>

// One kind of building or facility that could be built.
class PanelConstructsItem : public SkeinPanel {
public:
    Ref<ui::Text> NameText, NumText;
    Ref<ui::RichText> ConditionText;
    Ref<ui::Loader> IconLoader;

    void SetData(const Shared<CreateUnitInfo>& building, std::function<void()> select);
    const CreateUnitInfo& Data() const { return *_itemData; }

    // The pages that show whether it can be built.
    enum State { Locked, Cannot, Full, Can };
    static State StateOf(const CreateUnitInfo& building);
    // What is still missing.
    static std::string GetConditionDesc(const std::vector<Shared<UnLockCondition>>& conditions);

protected:
    void Start() override;
    void UpdateView() override;

private:
    Shared<CreateUnitInfo> _itemData;
    std::function<void()> _selectedCallback;
};
