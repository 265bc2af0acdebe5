#pragma once

#include "client/ui/panels/SkeinPanel.h"
#include "protocol/messages/lobby/gang_skin.h"
#include "toolkit/widgets/List.h"
#include "toolkit/widgets/Loader.h"
#include "toolkit/widgets/RichText.h"

struct ServerTroopItemInfo;

// The skins of a unit type. The player chooses the one that it shows and the one whose effect it has; a skin for a time
// gives only both. The lobby learns of the choice when the page is left.
class PanelTechnologyDetailSkin : public SkeinPanel {
public:
    Ref<ui::List> SkinList;
    Ref<ui::Text> SkinName, TroopName;
    Ref<ui::RichText> SkinDes;
    Ref<ui::Loader> Icon2D;
    void OnUseSkinEffectClick(ui::Event& event);
    void OnUseSkinShowClick(ui::Event& event);
    void OnUseSkinClick(ui::Event& event);
    void OnSkinShopClick(ui::Event& event);
    void OnUnlockClick(ui::Event& event);

    void SetData(const Shared<LobbyTechSkinInfoRep::Data>& skinData);

protected:
    void Start() override;
    void UpdateView() override;
    void OnDisable() override;

private:
    bool IsUseTempSkin() const;
    void Choose(int32_t show, int32_t effect);
    void ConfirmChoice(const char* question, int32_t show, int32_t effect);
    void OnSkinClick(ui::Event& event);
    void OnTroopSkinChange(int32_t troopID, int32_t skinID);
    void ShowSkins();
    void ShowSelected();

    Shared<LobbyTechSkinInfoRep::Data> _skinData;
    int32_t _selectShowSkinId = 0;
    int32_t _selectEffectSkinId = 0;
    int32_t _selectSkinId = 0;
};
