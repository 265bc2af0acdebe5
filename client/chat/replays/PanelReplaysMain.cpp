/*
 * Plays a recorded battle on a map. SetData puts the time at the start, and UpdateView fills the
 * header and asks for the map; until OnMap delivers it, `_map` is null and nothing plays. From
 * then on Update moves the time forward and the slider jumps to a chosen one. Both go through
 * ShowTime, which redraws ranking, territories and signs only when another recorded moment is
 * reached.
 */
#include "client/chat/replays/PanelReplaysMain.h"

#include "client/chat/replays/PanelAreaBattleSign.h"
#include "client/chat/replays/PanelGangRankDialogMain.h"
#include "client/chat/replays/PanelReplaysDescDialog.h"
#include "client/chat/replays/PanelReplaysRankItem.h"
#include "client/chat/replays/RecordManager.h"
#include "client/chat/replays/SituationMap.h"
#include "client/core/ConfigSets.h"
#include "client/core/loading/ResourceLoader.h"
#include "client/core/texts/Localization.h"
#include "client/core/time/UtilityTools.h"
#include "client/ui/panels/SkeinTools.h"
#include "config/tables/battlefield.h"
#include "config/tables/map.h"
#include "config/tables/settings.h"
#include "engine/Clock.h"
#include "engine/maths/Random.h"
#include "protocol/messages/video/common.h"

#include <algorithm>

PANEL(PanelReplaysMain,
      nodes(GBattlefieldNameText, GSceneId, GTimeText, GTimeScaleText, GProgressTimeText, GRankList, GReplaysSlider,
            GBGLoader, GStituationLoader),
      clicks(OnPlayClick, OnAddClick, OnSubClick, OnOpenRankClick, OnInformationClick, OnCloseClick),
      controllers(playing));

static constexpr const char* Maps = "局势图";
// Milliseconds of battle in a second, at the lowest speed.
static constexpr double FrameTime = 300000;

// --- Opening

void PanelReplaysMain::Start()
{
    // ColourOf takes from the back, so inserting at the front hands out the table's first colour
    // first. Entries that can't be read as a colour are skipped.
    for (const ColorNumber& colour : Config<TColorNumber>()._data)
        if (const auto read = Colour::FromText(colour.serialNumber())) _colors.insert(_colors.begin(), *read);
    GReplaysSlider->onChange.Add(this, &PanelReplaysMain::OnTimeProcessChange);
    SetStart();
}

void PanelReplaysMain::SetData(const Shared<VideoListBean>& video, std::shared_ptr<const Replay> data)
{
    _videoListBean = video;
    _data = std::move(data);
    // Set before the base is called, since UpdateView already shows the time. The replay must not
    // be null.
    _time = static_cast<double>(_data->Start());
    SkeinPanel::SetData();
}

void PanelReplaysMain::UpdateView()
{
    const Battlefield* battlefield = Config<TBattlefield>().Get(_videoListBean->battleId);
    GBattlefieldNameText->SetText(battlefield ? battlefield->name() : "");
    GSceneId->SetText(std::to_string(_videoListBean->sceneId));
    SkeinManager::LoadPackage(Maps);
    if (battlefield) GBGLoader->SetUrl(SkeinManager::GetLocalUrl(Maps, battlefield->mapFile()));
    // A step of 0 keeps the speed and only writes its text.
    ChangeSpeed(0);
    SetPlaying(false);
    ShowTimeTexts();
    RequestVideoMapData();
}

void PanelReplaysMain::RequestVideoMapData()
{
    const int32_t battlefield = _videoListBean->battleId;
    AskToShow<VideoMapDataURLReq, VideoMapDataURLRep>(
        this, {.battlefieldId = battlefield}, [this, battlefield](const auto& reply) {
            // The waiting display is held here until OnMap clears it, whether the load succeeded
            // or not.
            _loading = Waiting(UIWaitingEndType::Close);
            ResourceLoader::LoadBattleMapAssets(reply._urlPrefix, battlefield,
                                                [panel = Ref(this)](const auto& loaded, const std::string& error) {
                                                    if (panel) panel->OnMap(loaded, error);
                                                });
        });
}

void PanelReplaysMain::OnMap(const std::shared_ptr<MapDataSet>& loaded, const std::string& error)
{
    _loading = {};
    if (loaded) return InitSituation(loaded);
    UIManager::Instance()->ShowMessageBox(Localization::Get("ERROR"), error, Localization::Get("CONNECTING_AGAIN"),
                                          Localization::Get("MsgBox_Cancel"), [panel = Ref(this)](int32_t button) {
                                              // Button 0 starts again with the request for the
                                              // address, not just with the files; any other answer
                                              // closes the panel.
                                              constexpr int32_t Again = 0;
                                              if (panel)
                                                  button == Again ? panel->RequestVideoMapData() : panel->Close();
                                          });
}

void PanelReplaysMain::InitSituation(const std::shared_ptr<MapDataSet>& loaded)
{
    // The map is built once and then kept, so a later load changes nothing.
    if (_map) return;
    _map = ui::Node::Make<SituationMap>("map");
    _map->SetMap(loaded);
    _map->SetSize(GStituationLoader->GetSize());
    GStituationLoader->AddChild(_map);
    // The map has to be in place by now, because ShowTime draws nothing without it. The first
    // picture appears without a wipe.
    ShowTime(_time, true);
    SetPlaying(true);
}

// --- Playing

void PanelReplaysMain::Update()
{
    if (!_isPlaying || !_map) return;
    // With a factor of 1, a frame of 0.02 seconds moves the battle on by 0.02 * 300000 = 6000
    // milliseconds.
    const double next = _time + Clock::FrameTime() * TimeScaleList[_speed] * FrameTime;
    const auto end = static_cast<double>(_data->End());
    // The last step is cut to the end, so the final state is drawn before playing stops.
    ShowTime(std::min(next, end), false);
    if (next >= end) SetPlaying(false);
}

void PanelReplaysMain::SetPlaying(bool plays)
{
    _isPlaying = plays;
    SetPage("playing", plays);
}

void PanelReplaysMain::OnPlayClick(ui::Event&)
{
    if (!_map) return SetPlaying(false);
    // At the end, play begins anew; otherwise the next Update would stop it at once.
    if (!_isPlaying && _time >= static_cast<double>(_data->End())) ShowTime(static_cast<double>(_data->Start()), true);
    SetPlaying(!_isPlaying);
}

void PanelReplaysMain::ChangeSpeed(int step)
{
    // The sum is made with signed numbers, so a step down from 0 gives -1, which is clamped back
    // to 0. The index therefore stays within the list.
    _speed = std::clamp<int>(static_cast<int>(_speed) + step, 0, std::size(TimeScaleList) - 1);
    GTimeScaleText->SetText("X" + std::to_string(TimeScaleList[_speed]));
}

void PanelReplaysMain::OnTimeProcessChange(ui::Event&)
{
    const auto length = static_cast<double>(_data->End() - _data->Start());
    // The slider goes from 0 to 100: at 25, a battle of 4000000 milliseconds gives 1000000 after
    // the start.
    const auto chosen = static_cast<int64_t>(GReplaysSlider->GetValue() / 100 * length);
    // The replay decides which time is really shown. If it has none to offer, the texts are
    // written again, which puts the slider back to the current time.
    if (const auto shown = _data->WindowAfter(_data->Start() + chosen))
        ShowTime(static_cast<double>(*shown), true);
    else
        ShowTimeTexts();
}

void PanelReplaysMain::ShowTime(double shown, bool atOnce)
{
    _time = shown;
    ShowTimeTexts();
    const int64_t moment = _data->MomentAt(static_cast<int64_t>(_time));
    // Many frames fall on the same recorded moment, and redrawing for them would be wasted.
    // Without a map the moment isn't noted, so the first call after the map arrives still draws.
    if (!_map || moment == _playingDataTime) return;
    _playingDataTime = moment;

    const std::vector<Replay::Gang> gangs = _data->GangsAt(moment);
    // Colours are given out before the ranking is made, so they follow the order of the recording
    // and not the scores.
    for (const auto& gang : gangs)
        ColourOf(gang->gangId);
    std::vector<Replay::Gang> ranked;
    std::ranges::copy_if(gangs, std::back_inserter(ranked), [](const auto& gang) { return gang->score >= 1; });
    // Alliances with equal scores keep their recorded order, so they don't swap places at random.
    std::ranges::stable_sort(ranked, std::greater(), [](const auto& gang) { return gang->score; });
    SetBattleScoreRank(ranked);
    PaintTerritories(gangs, ranked, atOnce);
    // Reads the losses of `_playingDataTime`, which must be updated before this.
    CreateSign();
}

void PanelReplaysMain::ShowTimeTexts()
{
    const double passed = _time - static_cast<double>(_data->Start());
    const auto whole = static_cast<double>(_data->End() - _data->Start());
    const auto playTime = [](double battleTime) {
        // 6000000 milliseconds of battle become 20 seconds of play. The chosen speed isn't
        // counted, so the total stays the same when it changes.
        return UtilityTools::VideoTimeParse(static_cast<int64_t>(battleTime / FrameTime));
    };
    // A replay whose start and end coincide would otherwise divide by zero.
    GReplaysSlider->SetValue(whole > 0 ? passed / whole * 100 : 0);
    GProgressTimeText->SetText(playTime(passed) + " / " + playTime(whole));
    GTimeText->SetText(UtilityTools::TimeParseToDHOrHM(static_cast<int64_t>(passed)));
}

// --- What shows

// Each alliance keeps its colour. When the table has no more, any will do.
Colour PanelReplaysMain::ColourOf(int64_t gang)
{
    const auto held = _gangColor.find(gang);
    if (held != _gangColor.end()) return held->second;
    const auto any = [] { return static_cast<uint8_t>(RandomBelow(256)); };
    Colour colour = Colour::FromBytes(any(), any(), any());
    if (!_colors.empty()) {
        // Taken out of the list, so that no other alliance gets the same entry.
        colour = _colors.back();
        _colors.pop_back();
    }
    return _gangColor[gang] = colour;
}

void PanelReplaysMain::SetBattleScoreRank(const std::vector<Replay::Gang>& ranked)
{
    if (ranked.empty()) return;
    // `ranked` is sorted, so its front has the highest score. With a range of 10000, a best score
    // of 8000 leaves the full mark at 10000, and one of 25000 raises it, so no row goes beyond
    // full.
    const int32_t full = std::max(Config<TClientConfig>().Int("eScoreRange", 10000), ranked.front()->score);
    // Surplus rows go back from the end; the remaining ones are filled again in place, and only
    // missing ones are added.
    while (GRankList->CountChildren() > static_cast<int>(ranked.size()))
        GRankList->ReturnItem(GRankList->GetChild(GRankList->CountChildren() - 1));
    for (int i = 0; i < static_cast<int>(ranked.size()); i++) {
        const bool isThere = i < GRankList->CountChildren();
        const auto row = isThere ? GRankList->GetChild(i)->Owner().Get<PanelReplaysRankItem>()
                                 : SkeinManager::GListAddItemFromPool<PanelReplaysRankItem>(GRankList);
        row->SetData(i, full, ranked[i], ColourOf(ranked[i]->gangId));
    }
}

// The strongest alliances have colours; all others are grey, and free ground is white.
void PanelReplaysMain::PaintTerritories(const std::vector<Replay::Gang>& gangs, const std::vector<Replay::Gang>& ranked,
                                        bool atOnce)
{
    constexpr size_t MostColours = 15;
    constexpr double WipeSeconds = 1;
    constexpr Colour Grey{0.5f, 0.5f, 0.5f, 1};
    std::map<int32_t, Colour> holders;
    for (const auto& gang : gangs) {
        // The map's own inhabitants.
        if (gang->_gangName.starts_with("##MAP_MAP_")) continue;
        // An alliance that isn't ranked gets the place after the last. With 20 ranked it is
        // therefore grey, like those from the sixteenth on; with 15 or fewer ranked, it keeps its
        // colour.
        const auto place = std::ranges::find(ranked, gang) - ranked.begin();
        const bool isGrey = ranked.size() > MostColours && static_cast<size_t>(place) >= MostColours;
        for (int32_t territory : gang->terIdList)
            holders[territory] = isGrey ? Grey : ColourOf(gang->gangId);
    }
    // The wipe shortens with the speed, to a quarter of a second at a factor of 4, so that it
    // keeps up with the battle. A jump has none.
    _map->Paint(holders, atOnce ? 0 : WipeSeconds / TimeScaleList[_speed]);
}

void PanelReplaysMain::CreateSign()
{
    // Signs of the previous moment must go first, or they would pile up on the map. A reference
    // may already be empty, hence the check.
    for (const auto& sign : _csSignList)
        if (sign) sign->Destroy();
    _csSignList.clear();
    for (const auto& [territory, dead] : _data->LossesAt(_playingDataTime)) {
        const auto sign = SkeinTools::CreateGComponentWithScript<PanelAreaBattleSign>(GStituationLoader);
        // The map was given the loader's size, so a place on the map is used for the sign in the
        // loader as it is.
        sign->SetData(dead, _map->PlaceOf(territory));
        // Kept so that the next moment can destroy it.
        _csSignList.push_back(sign->Panel);
    }
}

void PanelReplaysMain::OnOpenRankClick(ui::Event&)
{
    // A replay without a ranking opens no dialog.
    if (!_data->Ranking().empty())
        UIManager::Instance()->AddPopupPanel<PanelGangRankDialogMain>()->SetData(_data->Ranking());
}

void PanelReplaysMain::OnInformationClick(ui::Event&)
{
    UIManager::Instance()->AddPopupPanel<PanelReplaysDescDialog>();
}
