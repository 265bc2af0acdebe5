/*
 * Shows all skins but the default one in groups, and the selected skin in detail. The skins come
 * from the config tables, while TechDataManager and the last bag reply tell which are held or can
 * be unlocked. Replies, changes in the collection and the List_State controller lead to redraws,
 * which build the groups anew but keep the selection. A click on a skin changes only the marks and
 * the details.
 */
#include "client/technology/skins/PanelTechSkinAtlas.h"

#include "client/core/ConfigSets.h"
#include "client/core/texts/Localization.h"
#include "client/technology/ShowLargeIcon.h"
#include "client/technology/TechDataManager.h"
#include "client/technology/TroopSkinManager.h"
#include "client/technology/UnitTechs.h"
#include "client/technology/skins/OpenSkinShop.h"
#include "client/technology/skins/PanelSelectSkinFromPackage.h"
#include "client/technology/skins/SkinGoods.h"
#include "client/ui/Countdown.h"
#include "client/ui/panels/SkeinTools.h"
#include "client/ui/waiting/Ask.h"
#include "config/tables/army.h"
#include "config/tables/skin.h"
#include "config/tables/tech.h"

#include <algorithm>

PANEL(PanelTechSkinAtlas, nodes(GDefaultItemList, GDefenceItemList, GSkinName, GLeftTime, GDescText, GSkinIcon),
      clicks(OnUnlockedClick, OnOpenShopClick), controllers(List_State, End_Time_Text, UnlockBTN_State));

// Each time the page is turned to.
void PanelTechSkinAtlas::OnEnable()
{
    SetProtocol();
    SkeinPanel::SetData();
}

void PanelTechSkinAtlas::Start()
{
    Listen<LobbyBagListRep>(&PanelTechSkinAtlas::OnLobbyBagListRep);
    Listen<LobbyPurchaseItemRep>(&PanelTechSkinAtlas::OnLobbyPurchaseItemRep);
    TechDataManager::Instance()->OnSkinAtlasChange.Add(this, &PanelTechSkinAtlas::OnSkinAtlasChange);
    // A switch of the grouping needs no request, since both groupings come from data already here.
    Panel->GetController("List_State")->onChange.Add(this, &PanelTechSkinAtlas::OnListStateChanged);
    SetStart();
}

void PanelTechSkinAtlas::SendProtocol()
{
    // No handler is given here, because the listener added in Start takes the reply, and also
    // those that other panels ask for.
    AskQuietly<LobbyBagListReq, LobbyBagListRep>(this);
    TechDataManager::Instance()->OnLobbySkinAtlasReq(*this);
}

void PanelTechSkinAtlas::OnLobbyBagListRep(const Shared<LobbyBagListRep::Data>& reply)
{
    _bagData = reply;
    TryUpdateView();
}

// --- The groups

bool PanelTechSkinAtlas::IsHaveGoodsById(int32_t skinId) const
{
    // False until the first bag reply. After that a single stack must be enough by itself, as
    // numbers of different stacks are not added up.
    return _bagData && std::ranges::any_of(_bagData->itemList, [skinId](const auto& item) {
               const Goods* goods = SkinGoods::Find(*item, skinId);
               return goods && SkinGoods::IsEnough(*goods, item->itemNum);
           });
}

std::map<int32_t, PanelTechSkinAtlas::Skins> PanelTechSkinAtlas::GetLockStateSort() const
{
    // The numbers give the order of the groups in the map and also the end of their title keys, so
    // e_lock becomes SKIN_ATLAS_TITLE_LOCKSTATE2.
    enum { e_canUnLocked, e_unlocked, e_lock };
    std::map<int32_t, Skins> groups;
    for (const TechSkinInfo& skin : Config<TTechSkinInfo>()._data) {
        if (skin.techSkinId == TroopSkinManager::DEFAULT_SKINID) continue;
        const bool isOwned = TechDataManager::Instance()->IsSkinAtlasUnlocked(skin.techSkinId);
        // Ownership is asked first, so an owned skin stays among the unlocked even if the bag has
        // goods for it. A group without skins gets no entry and no title.
        groups[isOwned ? e_unlocked : IsHaveGoodsById(skin.techSkinId) ? e_canUnLocked : e_lock].push_back(&skin);
    }
    return groups;
}

std::map<int32_t, PanelTechSkinAtlas::Skins> PanelTechSkinAtlas::GetDefenceTypeSort()
{
    std::map<int32_t, Skins> groups;
    for (const TechSkinInfo& skin : Config<TTechSkinInfo>()._data) {
        const CombatArmyType* army = UnitTechs::ArmyOf(skin.techId);
        // Skins whose unit has no army type or no lobby entry appear only in the grouping by
        // state.
        const bool isKnown = army && Config<TLobbyTechInfo>().Get(skin.techId);
        if (isKnown && skin.techSkinId != TroopSkinManager::DEFAULT_SKINID) groups[army->defenceType].push_back(&skin);
    }
    return groups;
}

// As their units stand among the technologies; those without one are last.
static auto OrderOf(const TechSkinInfo* skin)
{
    const LobbyTechInfo* unit = Config<TLobbyTechInfo>().Get(skin->techId);
    // False sorts before true, so skins with a unit come first, by sortNum and then order. The ids
    // at the end settle ties, which keeps the order the same from one redraw to the next.
    return std::tuple(!unit, unit ? unit->sortNum : 0, skin->order, skin->techId, skin->techSkinId);
}

void PanelTechSkinAtlas::UpdateView()
{
    const bool isByState = Panel->GetController("List_State")->GetSelectedIndex() == 0;
    auto groups = isByState ? GetLockStateSort() : GetDefenceTypeSort();
    for (auto& [number, skins] : groups)
        std::ranges::sort(skins, {}, OrderOf);
    // Only the first redraw with skins picks one; later ones keep what the player chose. The call
    // to front is valid because a group comes into being with its first skin.
    if (!_selected && !groups.empty()) _selected = groups.begin()->second.front();
    // The old references go, and the list of the other grouping gives its items back, so that
    // MarkSelected reaches only titles now on show.
    _panelTechSkinAtlasTitleItemList.clear();
    (isByState ? GDefenceItemList : GDefaultItemList)->ReturnItems();
    const std::string title = isByState ? "SKIN_ATLAS_TITLE_LOCKSTATE" : "DEFENCE_TYPE_";
    SkeinTools::SetGListData<PanelTechSkinAtlasTitleItem>(
        isByState ? GDefaultItemList : GDefenceItemList, groups, [&](auto& item, const auto& group, int32_t) {
            const auto& [number, skins] = group;
            // The title key ends in the group number: defence type 3 gives DEFENCE_TYPE_3. The
            // last callback asks for the collection again.
            item.SetData(
                Localization::Get(title + std::to_string(number)), skins,
                [this](int32_t skin) { return IsHaveGoodsById(skin); }, [this](const auto& skin) { Select(skin); },
                [this] { TechDataManager::Instance()->OnLobbySkinAtlasReq(*this); });
            _panelTechSkinAtlasTitleItemList.push_back(Ref(&item));
        });
    // Comes after the list is filled, as the new titles have not been told of the selection yet.
    MarkSelected();
    OnRefreshDetailPart();
}

// --- The selected one

void PanelTechSkinAtlas::Select(const TechSkinInfo& skin)
{
    _selected = &skin;
    MarkSelected();
    OnRefreshDetailPart();
}

void PanelTechSkinAtlas::MarkSelected()
{
    for (const auto& group : _panelTechSkinAtlasTitleItemList)
        group->SetSelectedState(_selected);
}

void PanelTechSkinAtlas::OnRefreshDetailPart()
{
    if (!_selected) return;
    ShowLargeIcon(GSkinIcon, _selected->icon());
    GSkinName->SetText(_selected->name());
    GDescText->SetText(ui::Marked{_selected->propertyDesc()});
    const auto collection = TechDataManager::Instance();
    const int64_t end = collection->GetSkinAtlasUnlockLeftTimeById(_selected->techSkinId);
    const bool isForEver = end == TechDataManager::ForEver;
    // Unlocked alone is not enough, since a skin held for good is unlocked too but has no end to
    // count down to.
    const bool isForATime = collection->IsSkinAtlasUnlocked(_selected->techSkinId) && !isForEver;
    SetPage("End_Time_Text", isForEver ? "always" : isForATime ? "time" : "locked");
    SetPage("UnlockBTN_State", isForEver);
    // The label is shared by all skins, so the countdown of the one selected before must be ended
    // when this one has none.
    if (isForATime)
        Countdown::Show(GLeftTime, end);
    else
        Countdown::Stop(GLeftTime);
}

void PanelTechSkinAtlas::OnUnlockedClick(ui::Event&)
{
    // The callback may come after this panel is gone, so it holds a Ref and tests it before asking
    // for the collection.
    if (_selected)
        UIManager::Instance()->AddPopupPanel<PanelSelectSkinFromPackage>()->SetData(
            _selected->techSkinId, [self = Ref(this)] {
                if (self) TechDataManager::Instance()->OnLobbySkinAtlasReq(*self);
            });
}

void PanelTechSkinAtlas::OnOpenShopClick(ui::Event&)
{
    OpenSkinShop();
}
