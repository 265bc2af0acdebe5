/*
 * Starts a step of the tutorial when its condition is met, and plays the step's rows one after the
 * other. CheckGuide finds the step, PlayGuideById marks it and collects its rows, and PlayGuide
 * takes off the first row and opens the panel for it. The remaining rows travel in the panel's
 * callback, which calls PlayGuide again until none are left.
 */
#include "client/session/guide/GuideManager.h"

#include "client/core/ConfigSets.h"
#include "client/core/Session.h"
#include "client/session/battlefield/CurrentBattle.h"
#include "client/session/guide/GuideScene.h"
#include "client/session/guide/PanelGuideExplainMain.h"
#include "client/session/guide/PanelGuideTap.h"
#include "client/session/guide/PanelStoryDialogueAndPointMain.h"
#include "client/session/guide/PanelStoryDialogueMain.h"
#include "client/session/notices/AdvertisementPopPanelManager.h"
#include "client/session/player/LobbyScreen.h"
#include "client/session/player/RoleProgress.h"
#include "client/session/reports/Monitor.h"
#include "client/ui/panels/SkeinManager.h"
#include "client/ui/waiting/Ask.h"
#include "config/tables/guide.h"
#include "engine/Clock.h"
#include "engine/Scene.h"
#include "engine/device/Preferences.h"

#include <algorithm>
#include <cstdlib>

Ref<GuideManager> GuideManager::Instance()
{
    static Ref<GuideManager> instance;
    return GameUtils::AddManager(instance);
}

void GuideManager::OnCreate()
{
    SkeinManager::Opening().Add(this, [this](const std::string& design) { CheckPanelGuide(design); });
    SocketWorker::AddProtListener<GetCircleMapObjectsRep>(this, &GuideManager::OnGetCircleMapObjectsRep);
}

// --- Steps

int32_t GuideManager::CheckEnterBattleGuide()
{
    return CheckGuide(EnterBattle, std::to_string(CurrentBattle::Id()));
}

int32_t GuideManager::CheckGuide(ConditionType condition, const std::string& value)
{
    if (!Session::EnterBattleData || RoleProgress::IsFinishGuide()) return 0;
    for (const GuideMain& row : Config<TGuideMain>()._data) {
        if (row.conditionId != condition || row.conditionValue() != value) continue;
        // The first row that fits decides. Its step is returned even if it was played before, so a
        // result other than 0 does not mean that something is shown.
        if (row.stepId > 0) PlayGuideById(row.stepId);
        return row.stepId;
    }
    return 0;
}

void GuideManager::PlayGuideById(int32_t stepId)
{
    const std::string key = "guide_" + std::to_string(stepId);
    if (Preferences::GetInt(key) == 1) return;
    // Marked before anything opens, because an opening panel can lead back here through
    // CheckPanelGuide. A step that is broken off is therefore not played again on this device.
    Preferences::SetInt(key, 1);
    LobbyRequest<LobbyGuideStepSaveReq>({.step = stepId});
    // On another device the mark is missing; there the role's own progress keeps a finished step
    // from being repeated.
    if (RoleProgress::GetFinishByGuideId(stepId)) return;
    Rows rows;
    // The rows are pointers into the table, which has to stay in place while the step runs.
    for (const GuideMain& row : Config<TGuideMain>()._data)
        if (row.stepId == stepId) rows.push_back(&row);
    if (!rows.empty()) Monitor::SetGuideStep(stepId);
    PlayGuide(std::move(rows));
}

void GuideManager::PlayGuide(Rows rows)
{
    // An empty list is the end of a step and takes the tutorial off the screen.
    UIManager::Instance()->SetIsShowGuidePanel(!rows.empty());
    if (rows.empty()) return;
    // Refers to the table's row, not to the list's element, and so survives the erase.
    const GuideMain& row = *rows.front();
    rows.erase(rows.begin());
    if (row.conditionId == NextGuide) {
        // This row jumps to the step in its conditionValue, and the rows after it are dropped. If
        // that step was played before, PlayGuideById returns at once, so the flag has to be down
        // by now.
        UIManager::Instance()->SetIsShowGuidePanel(false);
        return PlayGuideById(std::atoi(row.conditionValue().c_str()));
    }
    const std::string effect = row.effectId();
    switch (row.effectType) {
    case Tap:
        return Show<PanelGuideTap>(rows, row, HostPanel());
    case Dialog:
        StartRoutine(ShowDialog(std::atoi(effect.c_str()), std::move(rows)));
        return;
    case Explain:
        return Show<PanelGuideExplainMain>(rows, effect);
    case DialogAndPoint:
        StartRoutine(ShowDialogAndPoint(row, std::move(rows)));
        return;
    default:
        // An unknown effect is passed over. The list is one row shorter each time, so this comes
        // to an end.
        return PlayGuide(std::move(rows));
    }
}

// The panel calls back when it has done its part. One that can't be shown is left out.
template <class Panel, class... Data>
void GuideManager::Show(const Rows& rest, const Data&... data)
{
    // Needed again here, since ShowDialog may have lowered the flag while it waited.
    UIManager::Instance()->SetIsShowGuidePanel(true);
    if (const Ref<Panel> panel = SkeinManager::OpenPanelByScriptName<Panel>(ui::Depth::Tutorial))
        panel->SetData(data..., [this, rest] { PlayGuide(rest); });
    else
        PlayGuide(rest);
}

// Prompts come first. They wait for the tutorial themselves, so it must not be on the screen meanwhile.
Routine GuideManager::ShowDialog(int32_t id, Rows rest)
{
    if (AdvertisementPopPanelManager::HavePrompt()) {
        const std::string scene = Scene::Name();
        UIManager::Instance()->SetIsShowGuidePanel(false);
        co_await Until([] { return !AdvertisementPopPanelManager::HavePrompt(); });
        // In another scene the dialog would be out of place, so the rest of the step is given up.
        if (Scene::Name() != scene) co_return;
    }
    Show<PanelStoryDialogueMain>(rest, id);
}

// The panel that it tells of may still be on its way.
Routine GuideManager::ShowDialogAndPoint(const GuideMain& row, Rows rest)
{
    constexpr double Longest = 2;
    const GuideMain* dialog = &row;
    const double begun = Clock::Now();
    const std::function<bool()> isThere = [dialog, begun] {
        // Asked for afresh each time, because the top window can change during the wait. After two
        // seconds the dialog is shown over whatever panel is there.
        const Ref<ui::Container> host = HostPanel();
        return (host && host->GetResourceName() == dialog->conditionValue()) || Clock::Now() - begun > Longest;
    };
    const std::string scene = Scene::Name();
    co_await Until(isThere);
    if (Scene::Name() != scene) co_return;
    Show<PanelStoryDialogueAndPointMain>(rest, std::atoi(dialog->effectId().c_str()), HostPanel());
}

Ref<ui::Container> GuideManager::MainPanel()
{
    if (Session::Battle) return GuideScene::Current().MainPanel();
    const Ref<LobbyScreen> screen = LobbyScreen::Current();
    return screen ? screen->Panel : Ref<ui::Container>();
}

Ref<ui::Container> GuideManager::HostPanel()
{
    const Ref<ui::Container> window = UIManager::Instance()->GetTopPanel();
    // An open window goes before the main panel. In the lobby the result is null while there is no
    // screen.
    return window ? window : MainPanel();
}
