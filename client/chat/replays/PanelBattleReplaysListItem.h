/*
 * Declares the list row of a recorded battle, through which its file is fetched and played.
 * SetData has to come first, because the state, the progress and the taps all read the battle it
 * stores. The list that owns the rows switches their edit state and then asks them which battles
 * are ticked.
 */
#pragma once

#include "client/ui/panels/SkeinPanel.h"
#include "protocol/messages/lobby/tournament.h"
#include "protocol/messages/video/common.h"
#include "toolkit/widgets/Button.h"
#include "toolkit/widgets/Loader.h"
#include "toolkit/widgets/ProgressBar.h"
#include "toolkit/widgets/Text.h"

#include <filesystem>

// A recorded battle. A tap offers the download, pauses it, goes on, and plays what is there.
class PanelBattleReplaysListItem : public SkeinPanel {
public:
    Ref<ui::Loader> GIconLoader;
    Ref<ui::Text> GBattleNameText, GGangNameText, GTimeText, GProgressText, GFilesizeText;
    Ref<ui::ProgressBar> GDownloadBar;
    Ref<ui::Button> GEditBtn;

    // Where the file lies once it is there.
    static std::filesystem::path PathOf(const VideoListBean& replay);

    void SetData(const Shared<VideoListBean>& videoBean);
    const Shared<VideoListBean>& VideoData() const { return _videoBean; }
    bool IsDoDel() const { return GEditBtn->IsSelected(); }
    void RefreshEditState(bool isEdit);

    // Refreshes the progress while a download is shown.
    void Update() override;

protected:
    void Start() override;
    void UpdateView() override;

private:
    void OnItemClick(ui::Event& event);
    void DoPlay();
    void OfferDownLoad();
    void DownLoad(const VideoListBean& replay);
    void ShowProgress();

    // The values are used as page numbers of the controller "playbackStates", so their order must
    // match its pages.
    enum class VideoPlayState { None, Play, Pause, Download };
    VideoPlayState State() const;

    Shared<VideoListBean> _videoBean;
    // While this is set, OnItemClick ignores taps.
    bool _isEdit = false;
};
