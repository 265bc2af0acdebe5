/*
 * Lets the player choose a badge, in one of two ways set by which SetData was called: the choice
 * is either handed to a callback or sent to the lobby as a change for an existing alliance. Normal
 * badges come from the config table, special ones from the table and a lobby reply together. Both
 * end in RefreshBadageList, which fills _shown and the visible list in step, so that an index
 * serves for both. The choice waits in _curSelectItemData for OnSaveClick.
 */
#include "client/alliance/join/PanelChangeBadgeDialog.h"

#include "client/core/ConfigSets.h"
#include "client/core/texts/Localization.h"
#include "client/core/time/UtilityTools.h"
#include "client/session/reports/Monitor.h"
#include "client/ui/panels/ShowIcon.h"
#include "client/ui/people/PanelGangFlag.h"
#include "client/ui/waiting/Ask.h"
#include "config/tables/gang.h"
#include "protocol/messages/lobby/login.h"
#include "toolkit/design/Format.h"

#include <algorithm>

PANEL(PanelChangeBadgeDialog, nodes(BadageNameText, TimeText, BadgeLoader, TabCom, ItemList),
      clicks(OnSaveClick, OnCloseClick), controllers(Contro_badgeType, IsEmpty));

using Rows = std::vector<const LobbyGangBadgeEnum*>;

// Those for all alliances, as the table has them.
static Rows NormalBadges()
{
    constexpr int32_t NeverOffered = 99, SpecialType = 1;
    Rows rows;
    // The rows are pointers into the config table, so the loop has to go by reference; a copy
    // would leave them dangling.
    for (const LobbyGangBadgeEnum& row : Config<TLobbyGangBadgeEnum>()._data)
        if (row.unlockLevel != NeverOffered && row.type != SpecialType) rows.push_back(&row);
    return rows;
}

static Rows GetNormalAvailables()
{
    Rows rows = NormalBadges();
    std::erase_if(rows, [](const LobbyGangBadgeEnum* row) { return row->locked == 1; });
    return rows;
}

ItemData PanelChangeBadgeDialog::FirstBadge()
{
    // First means first in the table, not by the order column.
    const Rows rows = NormalBadges();
    return rows.empty() ? ItemData{} : ItemData{.gangFlagBean = {._gangIcon = rows.front()->_enumName}};
}

// This way there is no alliance yet to change: _currentIcon stays empty, the normal tab opens and
// saving only calls back.
void PanelChangeBadgeDialog::SetData(std::function<void(const ItemData&)> clickCallBack)
{
    _OnClickNormalChangeCallback = std::move(clickCallBack);
    SkeinPanel::SetData();
}

// Start reads the current icon to choose the tab, so this has to be called before it.
void PanelChangeBadgeDialog::SetData(int64_t gangId, int32_t gangLevel, const std::string& currentIcon,
                                     std::function<void(const std::string& badge)> clickCallBack)
{
    _gangId = gangId;
    _gangLevel = gangLevel;
    _currentIcon = currentIcon;
    _OnClickSpecialChangeCallback = std::move(clickCallBack);
    SkeinPanel::SetData();
}

void PanelChangeBadgeDialog::Start()
{
    // No badge, or one among the available normal ones, opens the normal tab. Any other current
    // badge is taken for a special one.
    const bool isNormal = _currentIcon.empty() || std::ranges::any_of(GetNormalAvailables(), [this](const auto* row) {
                              return row->_enumName == _currentIcon;
                          });
    const auto tabs = TabCom->GetController("Contro_Tab");
    // The tab is set before the handler is added, so this first choice doesn't set off a redraw.
    tabs->SetSelectedIndex(isNormal ? Normal : Special);
    tabs->onChange.Add(this, [this](ui::Event&) { TryUpdateView(); });
    // The index is 1 when a badge is changed through the lobby and 0 when it goes to the normal
    // callback.
    TabCom->GetController("Contro_ShowSp")->SetSelectedIndex(!_OnClickNormalChangeCallback);
    ItemList->onItemClick.Add(this, [this](ui::Event& event) { OnSelectedClick(event.origin->GetIndex()); });
    SetStart();
}

PanelChangeBadgeDialog::Tab PanelChangeBadgeDialog::CurrentTab() const
{
    return static_cast<Tab>(TabCom->GetController("Contro_Tab")->GetSelectedIndex());
}

void PanelChangeBadgeDialog::UpdateView()
{
    if (CurrentTab() == Special) {
        // The list is emptied at once, so that normal badges can't be tapped under the special tab
        // while the reply is on its way. The page is set to "filled" as it isn't known yet whether
        // there are any.
        ItemList->ReturnItems();
        SetPage("IsEmpty", "filled");
        return AskToShow<LobbyBadgeListReq, LobbyBadgeListRep>(this, {.gangId = _gangId},
                                                               &PanelChangeBadgeDialog::OnLobbyBadgeListRep);
    }
    Rows rows = GetNormalAvailables();
    // Badges with the same order keep their sequence from the table.
    std::ranges::stable_sort(rows, {}, &LobbyGangBadgeEnum::order);
    std::vector<ItemData> badges;
    for (const LobbyGangBadgeEnum* row : rows)
        badges.push_back(
            {.gangFlagBean = {._gangIcon = row->_enumName, .flagLevel = _gangLevel}, .name = row->description()});
    RefreshBadageList(std::move(badges));
}

void PanelChangeBadgeDialog::OnLobbyBadgeListRep(const LobbyBadgeListRep::Data& reply)
{
    // The player may have gone back to the normal tab meanwhile, and a late reply must not replace
    // its list.
    if (CurrentTab() != Special) return;
    Rows rows;
    // The map is keyed by badge id. A special badge missing from the table is left out.
    for (const LobbyGangBadgeEnum& row : Config<TLobbyGangBadgeEnum>()._data)
        if (reply.specialBadgeMap.Get(row.id)) rows.push_back(&row);
    std::ranges::stable_sort(rows, {}, &LobbyGangBadgeEnum::order);
    std::vector<ItemData> badges;
    // Each row is here because the map has its id, so the result of Get can be dereferenced below.
    for (const LobbyGangBadgeEnum* row : rows)
        badges.push_back({.gangFlagBean = {._gangIcon = row->_enumName, .flagLevel = _gangLevel},
                          .isSpecial = true,
                          .limitTime = *reply.specialBadgeMap.Get(row->id),
                          .name = row->description()});
    RefreshBadageList(std::move(badges));
}

static std::string TimeOf(const ItemData& badge)
{
    // Normal badges have no time limit and show no text. For the others a negative limit means
    // forever, and the rest are milliseconds: 90,000 is passed on as 90 seconds.
    if (!badge.isSpecial) return "";
    return ui::Format(Localization::Get("TIME"),
                      {badge.limitTime < 0 ? Localization::Get("POLICY_TITLE_COUNTTIMES_ALWAYS")
                                           : UtilityTools::SetTimeText(badge.limitTime / 1000)});
}

void PanelChangeBadgeDialog::RefreshBadageList(std::vector<ItemData> badges)
{
    _shown = std::move(badges);
    ItemList->ReturnItems();
    // Without a current badge the first one is chosen at once. Otherwise -1 stands for not found
    // yet, and the loop takes the first badge whose icon matches.
    int32_t selected = _currentIcon.empty() && !_shown.empty() ? 0 : -1;
    for (ItemData& badge : _shown) {
        // The count is taken before AddItem, so it is the place the new item will get: 0 for the
        // first.
        badge.index = ItemList->CountChildren();
        if (selected < 0 && badge.gangFlagBean._gangIcon == _currentIcon) selected = badge.index;
        const Ref<ui::Container> item = ItemList->AddItem();
        item->GetController("Contro_type")->SetSelectedIndex(badge.isSpecial);
        item->GetController("Contro_IsSelected")->SetSelectedIndex(0);
        ShowIcon(item, badge.gangFlagBean._gangIcon);
        item->SetText(TimeOf(badge));
    }
    SetPage("IsEmpty", _shown.empty());
    // If nothing matched, the former choice and its picture stay as they were.
    if (selected >= 0) OnSelectedClick(selected);
}

void PanelChangeBadgeDialog::OnSelectedClick(int32_t index)
{
    // This is a copy, so the choice outlives _shown when another tab replaces it. The index must
    // lie within _shown.
    _curSelectItemData = _shown[index];
    // Every item is set again, which clears the mark of the one chosen before.
    for (int32_t i = 0; i < ItemList->CountChildren(); i++)
        ItemList->GetChild(i).As<ui::Container>()->GetController("Contro_IsSelected")->SetSelectedIndex(i == index);
    RefreshBadageIcon();
}

void PanelChangeBadgeDialog::RefreshBadageIcon()
{
    SetPage("Contro_badgeType", _curSelectItemData.isSpecial);
    if (const auto flag = SkeinManager::CreateGLoaderObject<PanelGangFlag>(BadgeLoader))
        flag->SetData(_curSelectItemData.gangFlagBean);
    BadageNameText->SetText(_curSelectItemData.name);
    TimeText->SetText(TimeOf(_curSelectItemData));
}

void PanelChangeBadgeDialog::OnSaveClick(ui::Event&)
{
    const std::string badge = _curSelectItemData.gangFlagBean._gangIcon;
    // With nothing chosen, saving just closes the dialog.
    if (badge.empty()) return Close();
    // The normal callback decides the way: if it is set, the lobby isn't asked at all.
    if (_OnClickNormalChangeCallback) {
        _OnClickNormalChangeCallback(_curSelectItemData);
        return Close();
    }
    Monitor::ChangeGangBadge(badge);
    // The badge is copied, as the player can choose another before the reply comes. The callback
    // hears of it only after success, and the role's data is then asked for anew.
    const auto changed = [this, badge](const auto&) {
        _OnClickSpecialChangeCallback(badge);
        LobbyRequest<LobbySynRoleInfoReq>();
        Close();
    };
    // After a refusal the dialog closes if a reason was given; reason 0 leaves it open.
    Ask<LobbyChangeBadgeReq, LobbyChangeBadgeRep>(this, {._badge = badge}, changed, [this](int32_t reason) {
        if (reason != 0) Close();
    });
}
