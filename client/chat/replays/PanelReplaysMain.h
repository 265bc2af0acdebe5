#pragma once

#include "client/chat/replays/Replay.h"
#include "client/ui/panels/SkeinPanel.h"
#include "client/ui/waiting/Waiting.h"
#include "engine/maths/Colour.h"
#include "protocol/messages/lobby/tournament.h"
#include "toolkit/widgets/List.h"
#include "toolkit/widgets/Loader.h"
#include "toolkit/widgets/Slider.h"
#include "toolkit/widgets/Text.h"

class SituationMap;
namespace qv {
struct MapDataSet;
}

// Plays a recorded battle: who held which territory, where it was fought for, and how the alliances stood.
class PanelReplaysMain : public SkeinPanel {
public:
    Ref<ui::Text> GBattlefieldNameText, GSceneId, GTimeText, GTimeScaleText, GProgressTimeText;
    Ref<ui::List> GRankList;
    Ref<ui::Slider> GReplaysSlider;
    Ref<ui::Loader> GBGLoader;
    Ref<ui::Container> GStituationLoader;
    void OnPlayClick(ui::Event& event);
    void OnAddClick(ui::Event&) { ChangeSpeed(1); }
    void OnSubClick(ui::Event&) { ChangeSpeed(-1); }
    void OnOpenRankClick(ui::Event& event);
    void OnInformationClick(ui::Event& event);
    void OnCloseClick(ui::Event&) { Close(); }

    void SetData(const Shared<VideoListBean>& video, std::shared_ptr<const Replay> data);
    bool IsPlaying() const { return _isPlaying; }

    void Update() override;

protected:
    void Start() override;
    void UpdateView() override;

private:
    void RequestVideoMapData();
    void OnMap(const std::shared_ptr<MapDataSet>& loaded, const std::string& error);
    void InitSituation(const std::shared_ptr<MapDataSet>& loaded);
    void SetPlaying(bool plays);
    void ChangeSpeed(int step);
    void OnTimeProcessChange(ui::Event& event);

    // The battle as it stood at this time. Territories change at once when the player has jumped there.
    void ShowTime(double time, bool atOnce);
    void ShowTimeTexts();
    void SetBattleScoreRank(const std::vector<Replay::Gang>& ranked);
    void PaintTerritories(const std::vector<Replay::Gang>& gangs, const std::vector<Replay::Gang>& ranked, bool atOnce);
    void CreateSign();
    Colour ColourOf(int64_t gang);

    Shared<VideoListBean> _videoListBean;
    std::shared_ptr<const Replay> _data;
    Waiting _loading;
    Ref<SituationMap> _map; // none before the battlefield's territories are known
    std::vector<Ref<ui::Container>> _csSignList;
    std::vector<Colour> _colors; // not handed out yet, the last one first
    std::map<int64_t, Colour> _gangColor;

    static constexpr int TimeScaleList[] = {1, 2, 4, 8, 16, 32};
    size_t _speed = 0;
    bool _isPlaying = false;
    double _time = 0; // of the battle, in milliseconds
    int64_t _playingDataTime = -1;
};
