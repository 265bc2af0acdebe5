/*
 * Lists recorded battles under three tabs, all drawn from one list that the server sends when the
 * panel is enabled. A tab only filters: IsListed decides by the role's scenes or by the files on
 * the device, and UpdateView builds the rows anew. The role's scenes are asked for separately,
 * when their tab is opened. Deleting removes files but no entries, so a deleted battle leaves the
 * local tab and can be fetched again from the others.
 */
#include "client/chat/replays/PanelBattleReplaysListMain.h"

#include "client/chat/replays/HttpDownLoadHelper.h"
#include "client/chat/replays/RecordManager.h"
#include "client/core/CommonConfig.h"
#include "client/core/texts/Localization.h"
#include "client/ui/boxes/OkOrNo.h"
#include "client/ui/panels/SkeinManager.h"
#include "client/ui/waiting/Ask.h"
#include "protocol/messages/lobby/login.h"

#include <fmt/format.h>

#include <algorithm>

PANEL(PanelBattleReplaysListMain, nodes(GTabCom, GItemList),
      clicks(OnLocalEditClick, OnCancelLocalEditClick, OnDeleteClick), controllers(Tab_Change, Edit_Mode, Tips));

void PanelBattleReplaysListMain::OnEnable()
{
    if (IsStart()) GTabCom->GetController("tab")->SetSelectedIndex(e_all);
    RecordManager::Connect();
    AskToShow<VideoDataURLReq, VideoDataURLRep>(this, {._clientVersion = CommonConfig::Instance().Version()},
                                                &PanelBattleReplaysListMain::OnVideoDataURLRep);
}

void PanelBattleReplaysListMain::RequestMineBattleVideoList()
{
    AskToShow<LobbySelectSceneHistoryReq, LobbySelectSceneHistoryRes>(this, {}, [this](const auto& reply) {
        // An empty reply still sets `_mine`, which tells "has played none" from "not known yet".
        _mine.emplace(reply.sceneList.begin(), reply.sceneList.end());
        TryUpdateView();
    });
}

void PanelBattleReplaysListMain::Start()
{
    GTabCom->GetController("tab")->onChange.Add(this, &PanelBattleReplaysListMain::OnTabChange);
    SetStart();
}

void PanelBattleReplaysListMain::OnVideoDataURLRep(const VideoDataURLRep::Data& reply)
{
    // The reply replaces the list; without this, opening the panel again would show battles twice.
    _listAllVideoBean.clear();
    // Battle 12 and scene 345 give the prefix followed by 12/345.zip. Nothing is put between
    // prefix and number, so the prefix must bring its own slash.
    for (const auto& [scene, battle] : reply.scenes)
        _listAllVideoBean.push_back(
            Share(VideoListBean{.battleId = battle->battleId,
                                .sceneId = scene,
                                .startTime = battle->startTime,
                                ._gangName = battle->_gangName,
                                ._url = fmt::format("{}{}/{}.zip", reply._videoUrlPrefix, battle->battleId, scene)}));
    // Newest first; battles with the same start keep the order of the reply.
    std::ranges::stable_sort(_listAllVideoBean, std::greater(), &VideoListBean::startTime);
    SetData();
}

PanelBattleReplaysListMain::ETabType PanelBattleReplaysListMain::Tab() const
{
    // The tab's page number is cast directly, so ETabType must keep the order of the controller's
    // pages.
    return static_cast<ETabType>(GTabCom->GetController("tab")->GetSelectedIndex());
}

void PanelBattleReplaysListMain::OnTabChange(ui::Event&)
{
    SetPage("Tab_Change", Tab() == e_localReplays);
    SetPage("Edit_Mode", "off");
    // Asked at each visit, as the role may have played since. Until the answer comes, the view
    // below uses the scenes known so far.
    if (Tab() == e_myReplays) RequestMineBattleVideoList();
    TryUpdateView();
    GItemList->GetScroll()->ScrollToTop();
}

bool PanelBattleReplaysListMain::IsListed(const VideoListBean& replay) const
{
    switch (Tab()) {
    case e_myReplays:
        return _mine && _mine->contains(replay.sceneId);
    case e_localReplays:
        return HttpDownLoadHelper::IsThere(PanelBattleReplaysListItem::PathOf(replay));
    default:
        return true;
    }
}

void PanelBattleReplaysListMain::UpdateView()
{
    // The references go before the rows return to the pool, where they may be handed out for other
    // battles.
    _csItemList.clear();
    GItemList->ReturnItems();
    for (const auto& replay : _listAllVideoBean) {
        if (!IsListed(*replay)) continue;
        const auto item = SkeinManager::GListAddItemFromPool<PanelBattleReplaysListItem>(GItemList);
        item->SetData(replay);
        item->RefreshEditState(Panel->GetController("Edit_Mode")->GetSelectedIndex() == 1);
        _csItemList.push_back(item);
    }
    // Page 0 appears only when the list is surely empty. On the role's own tab that isn't certain
    // until its scenes have arrived, so page 1 stays until then.
    SetPage("Tips", !_csItemList.empty() || (Tab() == e_myReplays && !_mine));
}

// --- What is on the device

void PanelBattleReplaysListMain::SetEdit(bool edits)
{
    SetPage("Edit_Mode", edits);
    for (const auto& item : _csItemList)
        item->RefreshEditState(edits);
}

void PanelBattleReplaysListMain::OnDeleteClick(ui::Event&)
{
    std::vector<int32_t> scenes;
    // Collects scene numbers and not rows, because the rows may be rebuilt while the question is
    // open.
    for (const auto& item : _csItemList)
        if (item->IsDoDel()) scenes.push_back(item->VideoData()->sceneId);
    if (scenes.empty()) return;
    Confirm(
        this, "BattlePlayBack_DeletTitle", Localization::Rich("BattlePlayBack_DeletContent"),
        [this, scenes] { Delete(scenes); }, OkOrNo);
}

void PanelBattleReplaysListMain::Delete(const std::vector<int32_t>& scenes)
{
    for (const auto& replay : _listAllVideoBean)
        if (std::ranges::find(scenes, replay->sceneId) != scenes.end())
            HttpDownLoadHelper::Delete(PanelBattleReplaysListItem::PathOf(*replay));
    // Must come before the update, since UpdateView gives new rows the edit state it reads from
    // this page.
    SetPage("Edit_Mode", "off");
    TryUpdateView();
}
