/*
 * Shows one recorded battle as a row and runs the download and playback of its file. The row
 * doesn't store its state: State() works it out from the files and running downloads, and
 * ShowProgress passes it on to the page, the bar and the texts. A tap acts on that same state.
 * Downloads are known by the path made from the scene, not by the row, so they go on when the row
 * is reused or gone, and a row given that battle later finds them again.
 */
#include "client/chat/replays/PanelBattleReplaysListItem.h"

#include "client/chat/replays/HttpDownLoadHelper.h"
#include "client/chat/replays/PanelReplaysMain.h"
#include "client/core/Archive.h"
#include "client/core/ConfigSets.h"
#include "client/core/texts/Localization.h"
#include "client/core/time/UtilityTools.h"
#include "client/ui/boxes/OkOrNo.h"
#include "client/ui/panels/SkeinManager.h"
#include "client/ui/panels/UIManager.h"
#include "client/ui/waiting/Waiting.h"
#include "config/tables/battlefield.h"
#include "engine/files/Files.h"
#include "toolkit/design/Format.h"

PANEL(PanelBattleReplaysListItem,
      nodes(GIconLoader, GBattleNameText, GGangNameText, GTimeText, GProgressText, GDownloadBar, GFilesizeText,
            GEditBtn),
      clicks(), controllers(playbackStates, EditState));

std::filesystem::path PanelBattleReplaysListItem::PathOf(const VideoListBean& replay)
{
    // The scene alone names the file, so the list can check for it or delete it without a row.
    return Files::DataFolder() / (std::to_string(replay.sceneId) + ".zip");
}

void PanelBattleReplaysListItem::Start()
{
    Panel->onClick.Add(this, &PanelBattleReplaysListItem::OnItemClick);
    // Keeps a tap on the edit button from also counting as a tap on the row.
    GEditBtn->onClick.Add(this, [](ui::Event& event) { event.Stop(); });
    SetStart();
}

void PanelBattleReplaysListItem::SetData(const Shared<VideoListBean>& videoBean)
{
    _videoBean = videoBean;
    SkeinPanel::SetData();
}

void PanelBattleReplaysListItem::UpdateView()
{
    // A battlefield that the table lacks shows its number as the name, and no icon.
    const Battlefield* battlefield = Config<TBattlefield>().Get(_videoBean->battleId);
    GBattleNameText->SetText(battlefield ? battlefield->name() : std::to_string(_videoBean->battleId));
    GIconLoader->SetUrl(battlefield ? SkeinManager::GetLocalUrl(SkeinManager::Icons, battlefield->icon()) : "");
    GGangNameText->SetText(_videoBean->gangName());
    const ui::Moment start{UtilityTools::UtcToServerTime(_videoBean->startTime)};
    GTimeText->SetText(ui::Format("{0:yyyy-MM-dd HH:mm}", {start}));
    ShowProgress();
    // It was paused before the client was closed.
    const auto file = PathOf(*_videoBean);
    // Lengths aren't kept between runs, so the partial file gives the received bytes but no share
    // of the whole until the server is asked. The row may be gone when the answer comes, hence the
    // check.
    if (State() == VideoPlayState::Pause && HttpDownLoadHelper::GetProgress(file).whole == 0)
        HttpDownLoadHelper::GetLength(_videoBean->_url, file, [item = Ref(this)](int64_t) {
            if (item) item->ShowProgress();
        });
}

void PanelBattleReplaysListItem::RefreshEditState(bool isEdit)
{
    _isEdit = isEdit;
    // Clears the tick, so that neither an earlier edit nor a row's earlier use marks this battle
    // for deletion.
    GEditBtn->SetSelected(false);
    SetPage("EditState", isEdit);
}

PanelBattleReplaysListItem::VideoPlayState PanelBattleReplaysListItem::State() const
{
    const auto file = PathOf(*_videoBean);
    if (HttpDownLoadHelper::IsRunning(file)) return VideoPlayState::Download;
    if (HttpDownLoadHelper::IsThere(file)) return VideoPlayState::Play;
    // A single byte in the partial file is enough for Pause; None means that there is nothing to
    // continue.
    return HttpDownLoadHelper::GetProgress(file).received > 0 ? VideoPlayState::Pause : VideoPlayState::None;
}

void PanelBattleReplaysListItem::Update()
{
    constexpr auto Loading = static_cast<int32_t>(VideoPlayState::Download);
    // Polls only while the page says Download. The first call after the download ends sets another
    // page, which also stops the polling.
    if (Panel->GetController("playbackStates")->GetSelectedIndex() == Loading) ShowProgress();
}

void PanelBattleReplaysListItem::ShowProgress()
{
    const auto [received, whole] = HttpDownLoadHelper::GetProgress(PathOf(*_videoBean));
    SetPage("playbackStates", static_cast<int32_t>(State()));
    // 512 of 2048 bytes give a share of 0.25, so the bar stands at 25 and the text says 25.00%.
    // While the whole is unknown the bar is at 0 and the text is empty, which also avoids a
    // division by zero.
    const double share = whole > 0 ? static_cast<double>(received) / static_cast<double>(whole) : 0;
    GDownloadBar->SetValue(share * 100);
    GProgressText->SetText(whole > 0 ? ui::Format("{0:0.00%}", {share}) : "");
    GFilesizeText->SetText(HttpDownLoadHelper::GetFileSize(received));
}

// --- A tap

void PanelBattleReplaysListItem::OnItemClick(ui::Event&)
{
    // While battles are being picked for deletion, a tap must not play or fetch them.
    if (_isEdit) return;
    switch (State()) {
    case VideoPlayState::Play:
        return DoPlay();
    case VideoPlayState::Download:
        HttpDownLoadHelper::PauseDownLoad(PathOf(*_videoBean));
        return ShowProgress();
    case VideoPlayState::Pause:
        return DownLoad(*_videoBean);
    case VideoPlayState::None:
        return OfferDownLoad();
    }
}

void PanelBattleReplaysListItem::OfferDownLoad()
{
    // The row may show another battle by then.
    const auto offer = [item = Ref(this), replay = _videoBean, waiting = Waiting::For(Ref(this))](int64_t length) {
        if (!item || !item->IsActive()) return;
        // GetLength gives 0 both for a failed request and for a length that the server doesn't
        // tell.
        if (length < 1) return Tell("BattlePlayBack_NotThere");
        Confirm(
            item.Get(), "BattlePlayBack_PoPTitle",
            Localization::Rich("BattlePlayBack_PoPContent", {HttpDownLoadHelper::GetFileSize(length)}),
            [item, replay] { item->DownLoad(*replay); }, OkOrNo);
    };
    HttpDownLoadHelper::GetLength(_videoBean->_url, PathOf(*_videoBean), offer);
}

void PanelBattleReplaysListItem::DownLoad(const VideoListBean& replay)
{
    // The callback holds no row, so the player hears of a failure even when the row is gone.
    HttpDownLoadHelper::StartDownLoad(replay._url, PathOf(replay), [](const std::string& error) {
        if (!error.empty()) Tell("BattlePlayBack_Interrupted");
    });
    // Sets the Download page, on which Update begins to poll. If the partial file was already
    // complete, the row changes to Play right here.
    ShowProgress();
}

// One viewer for each battle in the file.
void PanelBattleReplaysListItem::DoPlay()
{
    const auto file = PathOf(*_videoBean);
    bool isPlayed = false;
    // An unreadable file counts as empty, and entries that aren't replays are skipped; one good
    // entry is enough. The flag is captured by reference and read right after, so Unzip must be
    // done with its callbacks when it returns.
    Utils::Unzip(Files::Read(file).value_or(""), [&](const std::string&, const std::string& bytes) {
        const auto replay = Replay::Read({reinterpret_cast<const uint8_t*>(bytes.data()), bytes.size()});
        if (!replay) return;
        isPlayed = true;
        UIManager::Instance()->AddPopupPanel<PanelReplaysMain>()->SetData(_videoBean, replay);
    });
    if (isPlayed) return;
    // It can only be fetched anew.
    HttpDownLoadHelper::Delete(file);
    Tell("BattlePlayBack_Damaged");
    // With the file gone the state is None, and the next tap offers the download again.
    ShowProgress();
}
