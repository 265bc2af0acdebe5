#pragma once

#include "client/chat/replays/PanelBattleReplaysListItem.h"
#include "toolkit/widgets/List.h"

#include <optional>
#include <set>

// Battles that were recorded: all, those of the role, and those that are on the device. A page of the message centre.
class PanelBattleReplaysListMain : public SkeinPanel {
public:
    Ref<ui::Container> GTabCom;
    Ref<ui::List> GItemList;
    void OnLocalEditClick(ui::Event&) { SetEdit(true); }
    void OnCancelLocalEditClick(ui::Event&) { SetEdit(false); }
    void OnDeleteClick(ui::Event& event);

protected:
    void OnEnable() override;
    void Start() override;
    void UpdateView() override;

private:
    void OnVideoDataURLRep(const VideoDataURLRep::Data& reply);
    void OnTabChange(ui::Event& event);
    bool IsListed(const VideoListBean& replay) const;
    void SetEdit(bool edits);
    void Delete(const std::vector<int32_t>& scenes);

    enum ETabType { e_all, e_myReplays, e_localReplays };
    ETabType Tab() const;
    void RequestMineBattleVideoList();

    std::vector<Shared<VideoListBean>> _listAllVideoBean; // the newest first
    std::optional<std::set<int32_t>> _mine;               // scenes in which the role has played, once they are known
    std::vector<Ref<PanelBattleReplaysListItem>> _csItemList;
};
