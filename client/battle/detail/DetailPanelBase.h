#pragma once

#include "client/battle/detail/RowInfo.h"
#include "client/battle/select/PickInfo.h"
#include "client/ui/panels/SkeinPanel.h"
#include "protocol/messages/ls/view.h"
#include "toolkit/widgets/Button.h"
#include "toolkit/widgets/List.h"
#include "toolkit/widgets/Loader.h"
#include "toolkit/widgets/RichText.h"

namespace qv {
struct CombatWeaponInfo;
}

// All about one object of the battlefield, as the battle server tells it when the window opens: what it is, what has an
// effect on it, and lists of its values behind tabs.
class DetailPanelBase : public SkeinPanel {
public:
    Ref<ui::Text> NameText, LevelText;
    Ref<ui::Loader> IconLoader;
    Ref<ui::List> BuffList;
    Ref<ui::Button> GDescBtn; // tells in words what the object is
    void OnCloseClick(ui::Event&) { Close(); }

    // With what the selection's card knows of it.
    void SetData(const PickInfo& object, const Shared<ShortcutInfoRes::Data>& summary);

protected:
    void Start() override;
    void SendProtocol() override;
    void UpdateView() override;

    // None while the tables don't know its kind.
    const CombatWeaponInfo* GetWeapon() const;
    std::string GetDescription() const;
    std::string GetDefenseTypeDesc() const;
    // Once: a list keeps the rows that it was given first. With room before each title but the first, if that is
    // wanted.
    static void CreateRowInfo(const Ref<ui::List>& list, const RowInfos& rows, bool isNeedRowNull = false);
    // What it does to each class of opponents, and how it stands what they do.
    RowInfos AttackRows() const;
    RowInfos DefenceRows() const;
    // What it does better against some opponents, and they against it.
    RowInfos SpecialRows() const;

    PickInfo _object;
    Shared<ShortcutInfoRes::Data> _shortcutInfoRes;
    Shared<LCMapObjInfoRes::Data> _data;

private:
    void OnMapObjInfoRes(const Shared<LCMapObjInfoRes::Data>& info);
    void RefreshBuffs();
    void OnSkinClick(ui::Event& event);
};
