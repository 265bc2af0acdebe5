/*
 * Runs the loading screen, whose layers are switched by controllers that also hold the state:
 * IsShowingBg and IsShowingLoading read it back from them. ShowWaiting brings it together. The
 * Waiting signal calls it, and so do ShowBg and HideBg once they have switched their layers, and
 * it settles visibility, depth and the spinning sign. Tips change in a routine of their own. The
 * UIManager methods at the end create the screen once, and do nothing or answer false while there
 * is none.
 */
#include "client/ui/waiting/PanelResourceLoading.h"

#include "client/core/CommonConfig.h"
#include "client/core/ConfigSets.h"
#include "client/core/GameSwitches.h"
#include "client/core/loading/ResourceLoader.h"
#include "client/core/texts/Localization.h"
#include "client/ui/panels/SkeinManager.h"
#include "client/ui/panels/UIManager.h"
#include "client/ui/waiting/Waiting.h"
#include "config/tables/Lists.h"
#include "config/tables/guide.h"
#include "engine/Clock.h"
#include "engine/maths/Random.h"

PANEL(PanelResourceLoading, nodes(_motto, _context, _progressLabel, _progress, _bg, _version),
      controllers(isShowProgress, isShowLoading, isShowBg, isShowLogo, isShowVersion), transitions(Appear, Spin));

static constexpr double PictureSeconds = 5;
static constexpr double TipSeconds = 5;

void PanelResourceLoading::ShowLayer(const char* name, bool shown)
{
    // The bool becomes page 0 or 1, which the IsShowing methods compare with 1.
    Panel->GetController(name)->SetSelectedIndex(shown);
}

void PanelResourceLoading::Start()
{
    Waiting::Changed().Add(this, &PanelResourceLoading::ShowWaiting);
    SkeinPanel::Start();
    // The signal tells only of changes, so waits that began before this screen existed are picked
    // up here.
    ShowWaiting();
}

// Over everything, or as a small sign on the background, which boxes and windows may cover.
void PanelResourceLoading::ShowWaiting()
{
    const bool isWaiting = Waiting::IsAny();
    // With the background up the panel stays visible whatever is waited for. Without it, only a
    // wait shows the panel.
    if (!IsShowingBg()) Panel->SetVisible(isWaiting);
    Owner().Get<ui::Host>()->SetDepth(isWaiting && !IsShowingBg() ? ui::Depth::Loading : ui::Depth::Screen);
    // The signal comes for every single wait, so a second one must not start the animation again.
    // Depth and visibility are set before this, since they depend on the background too.
    if (isWaiting == IsShowingLoading()) return;
    ShowLayer("isShowLoading", isWaiting);
    const Ref<ui::Transition> spin = Panel->GetTransition("Spin");
    if (!isWaiting) return spin->Stop();
    spin->Play({}, -1);
    Panel->GetTransition("Appear")->Play();
}

void PanelResourceLoading::ShowBg()
{
    ShowLayer("isShowVersion", true);
    ShowLayer("isShowBg", true);
    _version->SetText(CommonConfig::Instance().DisplayVersion());
    Panel->SetVisible(true);
    ShowWaiting();

    // Taken before the first SetUrl below replaces it. It is what ChoosePicture falls back on.
    if (_defaultIcon.empty()) _defaultIcon = _bg->GetUrl();
    // A picture chosen at 100 s gives way to the default when this is called at 103 s, and a new
    // one is chosen at 106 s. An empty url makes a choice due at once.
    const bool isDue = Clock::RealNow() - _preShowBgTime > PictureSeconds || _bg->GetUrl().empty();
    if (isDue) _preShowBgTime = Clock::RealNow();
    _bg->SetUrl(isDue ? ChoosePicture() : _defaultIcon);
}

// One of those that the servers name, when it has been loaded.
std::string PanelResourceLoading::ChoosePicture() const
{
    // "0" is always there, so the draw below never has an empty list. A switch of "3;;7" gives 0,
    // 3 and 7.
    std::vector<std::string> candidates{"0"};
    for (std::string& each : config::Split(GameUtils::Switch<std::string>("loading", {}), ';'))
        if (!each.empty()) candidates.push_back(std::move(each));
    const std::string name = "Davevure_Image" + candidates[RandomBelow(candidates.size())];
    // The icon is looked up only once the resources are ready.
    const bool isThere = ResourceLoader::IsReady() && SkeinManager::HasIcon(name);
    return isThere ? SkeinManager::GetLocalUrl(SkeinManager::Icons, name) : _defaultIcon;
}

void PanelResourceLoading::HideBg()
{
    // The waiting layer is cleared as well, so that ShowWaiting sees a change and plays the sign
    // again, now over everything, if something is still waited for.
    for (const char* layer : {"isShowVersion", "isShowLogo", "isShowBg", "isShowLoading"})
        ShowLayer(layer, false);
    ShowWaiting();
}

bool PanelResourceLoading::IsShowingBg() const
{
    return Panel->GetController("isShowBg")->GetSelectedIndex() == 1;
}

bool PanelResourceLoading::IsShowingLoading() const
{
    return Panel->GetController("isShowLoading")->GetSelectedIndex() == 1;
}

void PanelResourceLoading::ShowProgress()
{
    ShowLayer("isShowProgress", true);
    _progress->SetValue(0);
    ShowBg();
}

void PanelResourceLoading::HideProgress()
{
    ShowLayer("isShowProgress", false);
}

void PanelResourceLoading::SetPercentLimit(float percent)
{
    _progress->SetMax(1);
    // Takes a fraction: 0.25 fills a quarter, and 1.2 is cut to 1.
    _progress->SetValue(std::min(percent, 1.f));
}

void PanelResourceLoading::Label(const std::string& message)
{
    _progressLabel->SetText(message);
}

// The player may have chosen another language since this screen was made.
void PanelResourceLoading::ShowLogo()
{
    _motto->SetText(Localization::Get("GAME_MOTTO"));
    ShowLayer("isShowLogo", true);
}

void PanelResourceLoading::Begin(int32_t)
{
    // Stops the earlier routine, so that two never write to the same text.
    _moveText.Stop();
    _moveText = StartRoutine(ShowTips());
}

// Asked anew each time: a load may bring another config.
static const std::string* ChooseTip()
{
    const auto& tips = Config<TInputLoadingtip>()._data;
    return tips.empty() ? nullptr : &tips[RandomBelow(tips.size())]._content;
}

Routine PanelResourceLoading::ShowTips()
{
    co_await Until([] { return ConfigSets::Current() && Localization::IsReady(); });
    // An empty table ends the routine. The pointer isn't used after the pause, during which the
    // config may be replaced.
    while (const std::string* tip = ChooseTip()) {
        _context->SetText(Localization::TryParse(*tip));
        co_await Seconds(TipSeconds);
    }
}

// --- Its doors

void UIManager::Init()
{
    if (_panelResourceLoading) return;
    _panelResourceLoading = SkeinManager::OpenPanelByScriptName<PanelResourceLoading>(ui::Depth::Screen);
    if (!_panelResourceLoading) return;
    Scene::Keep(_panelResourceLoading->Owner());
    ShowLoadingBkg();
}

void UIManager::ShowLoadingBkg()
{
    if (_panelResourceLoading) _panelResourceLoading->ShowBg();
}

void UIManager::HideLoadingBkg()
{
    if (_panelResourceLoading) _panelResourceLoading->HideBg();
}

bool UIManager::IsShowBg() const
{
    // While this is true, EndOverdue keeps the waits that are not for an entry from growing old.
    return _panelResourceLoading && _panelResourceLoading->IsShowingBg();
}

bool UIManager::IsLoadingBkg() const
{
    // True for anything visible, even the waiting sign alone, unlike IsShowBg.
    return _panelResourceLoading && _panelResourceLoading->IsShow();
}
