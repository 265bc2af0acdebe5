/*
 * Lets the player look through a unit's skins and pick one to show and one for its effect. Three
 * ids carry the state: the skin being looked at, the one shown and the one in effect. Clicks on
 * the list change only the first; the use buttons go through Choose, which changes the other two
 * here and redraws. OnDisable then hands the pair to TroopSkinManager, so until that moment a
 * choice exists only in this page.
 */
#include "client/technology/units/PanelTechnologyDetailSkin.h"

#include "client/core/ConfigSets.h"
#include "client/core/texts/Localization.h"
#include "client/core/time/ServerClock.h"
#include "client/core/time/UtilityTools.h"
#include "client/technology/ShowLargeIcon.h"
#include "client/technology/TroopSkinManager.h"
#include "client/technology/UnitTechs.h"
#include "client/technology/skins/OpenSkinShop.h"
#include "client/technology/skins/PanelSelectSkinFromPackage.h"
#include "client/ui/boxes/Confirm.h"
#include "client/ui/panels/ShowIcon.h"
#include "config/tables/army.h"
#include "config/tables/skin.h"
#include "config/tables/weapon.h"
#include "toolkit/widgets/Button.h"

PANEL(PanelTechnologyDetailSkin, nodes(SkinList, SkinName, TroopName, SkinDes, Icon2D),
      clicks(OnUseSkinEffectClick, OnUseSkinShowClick, OnUseSkinClick, OnSkinShopClick, OnUnlockClick),
      controllers(Button_Show, armyType, defenceType, UseBTN_Text, UseAppBTN_Text, UseEffectBTN_Text));

void PanelTechnologyDetailSkin::SetData(const Shared<LobbyTechSkinInfoRep::Data>& skinData)
{
    // Must be worked out before _skinData is replaced, as it compares the choice with the old
    // reply. If that reply had skin 3 for both and the player has since picked 5 to show, a new
    // reply for the same unit leaves the 5 alone; for another unit the choice starts afresh.
    const bool hasUnsentChoice =
        _skinData && _skinData->techId == skinData->techId &&
        (_selectShowSkinId != _skinData->curShowSkinId || _selectEffectSkinId != _skinData->curSkinId);
    _skinData = skinData;
    if (!hasUnsentChoice) {
        _selectSkinId = _selectShowSkinId = skinData->curShowSkinId;
        _selectEffectSkinId = skinData->curSkinId;
    }
    SkeinPanel::SetData();
}

void PanelTechnologyDetailSkin::Start()
{
    SkinList->onItemClick.Add(this, &PanelTechnologyDetailSkin::OnSkinClick);
    TroopSkinManager::Instance()->OnTroopSkinChangeCallback.Add(this, &PanelTechnologyDetailSkin::OnTroopSkinChange);
    SetStart();
}

void PanelTechnologyDetailSkin::OnTroopSkinChange(int32_t troopID, int32_t)
{
    // Changes to other units don't concern this page. The choice itself stays as it is; only the
    // details and buttons are drawn again.
    if (troopID == _skinData->techId) ShowSelected();
}

void PanelTechnologyDetailSkin::OnDisable()
{
    // Nothing to send if the page is disabled before it ever got data.
    if (!_skinData) return;
    // Written back into the shared reply, so that whoever holds it sees the choice, and the next
    // SetData no longer takes it for an unsent one.
    _skinData->curSkinId = _selectEffectSkinId;
    _skinData->curShowSkinId = _selectShowSkinId;
    TroopSkinManager::Instance()->SendLobbyChangeTroopSkinReq(_skinData->techId, _selectEffectSkinId,
                                                              _selectShowSkinId);
}

void PanelTechnologyDetailSkin::UpdateView()
{
    const CombatWeaponInfo* weapon = Config<TCombatWeaponInfo>().Get(_skinData->techId);
    TroopName->SetText(weapon ? weapon->name() : "");
    if (const CombatArmyType* army = UnitTechs::ArmyOf(_skinData->techId)) {
        // Types count from 1 and pages from 0, so type 3 picks page 2.
        SetPage("armyType", army->serviceType - 1);
        SetPage("defenceType", army->defenceType - 1);
    }
    ShowSkins();
    ShowSelected();
}

void PanelTechnologyDetailSkin::ShowSkins()
{
    // Gives back the old rows first, since this runs again after each choice and would otherwise
    // add the skins a second time.
    SkinList->ReturnItems();
    for (const ServerTroopItemInfo* skin : TroopSkinManager::Instance()->GetServerTroopItemInfos(_skinData->techId)) {
        const auto button = SkinList->AddItem().As<ui::Button>();
        const bool isShown = skin->SkinID == _selectShowSkinId;
        const bool hasEffect = skin->SkinID == _selectEffectSkinId;
        const bool isForATime = skin->expiryState == ExpiryState::LimitTime;
        button->data = skin->SkinID;
        button->SetSelected(skin->SkinID == _selectSkinId);
        // With 5 shown and 7 in effect, skin 5 gets page 1, skin 7 page 2 and the rest 0; a skin
        // that is both gets 3.
        button->GetController("Skin_State")
            ->SetSelectedIndex(isShown && hasEffect ? 3
                               : isShown            ? 1
                               : hasEffect          ? 2
                                                    : 0);
        button->GetController("Text_Show")->SetSelectedIndex(skin->expiryState != ExpiryState::NotOwned);
        ShowIcon(button->GetChild("icon"),
                 TroopSkinManager::GetTroopSkinArtPrefixTextureName(skin->TroopID, skin->SkinID));
        // The difference is divided by 1000 before it becomes text: 90000 left is passed on as 90.
        // It is used for skins with a time limit alone.
        button->GetChild("title")->SetText(isForATime
                                               ? UtilityTools::SetTimeText((skin->EndTimes - ServerClock::Now()) / 1000)
                                               : Localization::Get("SKIN_ALWAYS_TIME"));
    }
}

void PanelTechnologyDetailSkin::OnSkinClick(ui::Event& event)
{
    // ShowSkins puts the SkinID there. The cast needs exactly the stored type and throws on
    // another, so change both together.
    _selectSkinId = std::any_cast<int32_t>(event.origin->data);
    ShowSelected();
}

void PanelTechnologyDetailSkin::ShowSelected()
{
    const int32_t troop = _skinData->techId;
    const TechSkinInfo* row = TroopSkinManager::GetTechSkinInfo(troop, _selectSkinId);
    SkinName->SetText(row ? row->name() : "");
    SkinDes->SetText(ui::Marked{row ? row->propertyDesc() : ""});
    ShowLargeIcon(Icon2D, TroopSkinManager::GetTroopSkinArtPrefixTextureName(troop, _selectSkinId));

    // The values are page numbers. InUse wins over the other two: the default skin offers
    // BackToDefault only while another one is in use.
    enum { BackToDefault, Use, InUse };
    const int use = _selectSkinId == TroopSkinManager::DEFAULT_SKINID ? BackToDefault : Use;
    SetPage("UseAppBTN_Text", _selectSkinId == _selectShowSkinId ? InUse : use);
    SetPage("UseEffectBTN_Text", _selectSkinId == _selectEffectSkinId ? InUse : use);
    SetPage("UseBTN_Text", _selectSkinId == _selectShowSkinId);

    // Page numbers again. A skin owned for good can be shown and put to effect apart, one for a
    // time only as a whole.
    enum { ToUnlock, WholeAlone, Apart };
    const auto skin = TroopSkinManager::Instance()->GetServerTroopItemInfoById(troop, _selectSkinId);
    const bool isDefault = _selectSkinId == TroopSkinManager::DEFAULT_SKINID;
    // The default skin counts as owned even when the server has no item for it; any other skin
    // without an item counts as not owned.
    const ExpiryState state = isDefault ? ExpiryState::Always : skin ? skin->expiryState : ExpiryState::NotOwned;
    SetPage("Button_Show", state == ExpiryState::Always      ? Apart
                           : state == ExpiryState::LimitTime ? WholeAlone
                                                             : ToUnlock);
}

// --- The choice

bool PanelTechnologyDetailSkin::IsUseTempSkin() const
{
    // Looking at the shown skin is enough, because a skin for a time is taken as a whole and so
    // fills both ids.
    const auto skin = TroopSkinManager::Instance()->GetServerTroopItemInfoById(_skinData->techId, _selectShowSkinId);
    return skin && skin->expiryState == ExpiryState::LimitTime;
}

void PanelTechnologyDetailSkin::Choose(int32_t show, int32_t effect)
{
    _selectShowSkinId = show;
    _selectEffectSkinId = effect;
    ShowSkins();
    ShowSelected();
}

void PanelTechnologyDetailSkin::ConfirmChoice(const char* question, int32_t show, int32_t effect)
{
    // Both ids are captured by value, so the answer applies to the skin that was asked about, even
    // if another is selected meanwhile.
    Confirm(this, "SKIN_TITLE", Localization::Get(question), [this, show, effect] { Choose(show, effect); });
}

void PanelTechnologyDetailSkin::OnUseSkinEffectClick(ui::Event&)
{
    // A skin for a time can't keep one half, so the other half falls back to the default. With
    // such a skin in use, taking the effect of 4 leaves the default shown and 4 in effect, once
    // the player agrees.
    if (IsUseTempSkin()) return ConfirmChoice("SKIN_TIP3", TroopSkinManager::DEFAULT_SKINID, _selectSkinId);
    Choose(_selectShowSkinId, _selectSkinId);
}

void PanelTechnologyDetailSkin::OnUseSkinShowClick(ui::Event&)
{
    // The mirror case: here it is the effect that falls back to the default.
    if (IsUseTempSkin()) return ConfirmChoice("SKIN_TIP2", _selectSkinId, TroopSkinManager::DEFAULT_SKINID);
    Choose(_selectSkinId, _selectEffectSkinId);
}

void PanelTechnologyDetailSkin::OnUseSkinClick(ui::Event&)
{
    ConfirmChoice("SKIN_TIP", _selectSkinId, _selectSkinId);
}

void PanelTechnologyDetailSkin::OnSkinShopClick(ui::Event&)
{
    OpenSkinShop();
}

void PanelTechnologyDetailSkin::OnUnlockClick(ui::Event&)
{
    UIManager::Instance()->AddPopupPanel<PanelSelectSkinFromPackage>()->SetData(
        _selectSkinId, [troop = _skinData->techId] { TroopSkinManager::Instance()->RequestSkinInfo(troop); });
}
