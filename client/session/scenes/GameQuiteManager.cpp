#include "client/session/scenes/GameQuiteManager.h"

#include "client/core/ChannelManager.h"
#include "client/core/Session.h"
#include "client/core/texts/Localization.h"
#include "client/session/guide/StoryDialogue.h"
#include "client/session/login/AccountManager.h"
#include "client/ui/panels/ISkeinPanel.h"
#include "client/ui/panels/SkeinManager.h"
#include "client/ui/panels/UIManager.h"
#include "client/ui/waiting/PanelResourceLoading.h"
#include "engine/Scene.h"
#include "engine/device/Device.h"
#include "toolkit/stage/PanelClass.h"
#include "toolkit/stage/Stage.h"

#include <algorithm>

void GameQuiteManager::OnCreate()
{
    Device::BackKey().Add(this, &GameQuiteManager::OnBackKey);
}

// Whether a finger there would touch it.
static bool CanBeTapped(const Ref<ui::Node>& button)
{
    if (!button || !button->IsShown()) return false;
    Ref<ui::Node> touched = ui::Stage::NodeAt(button->OnStage().Centre());
    while (touched && touched != button)
        touched = touched->GetParent();
    return bool(touched);
}

static Ref<ui::Node> FindButton(const Ref<ISkeinPanel>& panel, std::string_view click)
{
    const ui::PanelClass* known = ui::PanelClass::Of(typeid(*panel));
    const BindData* data = known && known->FindClick(click) ? SkeinManager::LoadBindData(known->name) : nullptr;
    if (!data) return {};
    const auto bound = std::ranges::find(data->EventBindData, click, &BindDataItem::parmaName);
    return bound == data->EventBindData.end() ? nullptr : SkeinManager::FindNodeById(panel->Panel, bound->path);
}

// A list that has dropped down lies over all windows.
static bool CloseDropDown()
{
    const Ref<ui::Container> root = ui::Stage::GetRoot();
    for (int i = root->CountChildren(); i-- > 0;)
        if (const Ref<ui::Node> each = root->GetChild(i); CanBeTapped(each)) return each->Click(), true;
    return false;
}

// Who speaks goes on. What he speaks of, and what waits until he has done, stays.
static bool HearNextLine()
{
    const Ref<StoryDialogue> dialogue = Scene::Get<StoryDialogue>();
    const Ref<ui::Node> next = dialogue ? FindButton(dialogue, "OnNextClick") : Ref<ui::Node>();
    return CanBeTapped(next) && (next->Click(), true);
}

// An order that waits for its tap, an opening scene and what opens beside the map show on the screen itself how to
// leave them.
static bool PressWayBack()
{
    for (const Ref<ISkeinPanel>& panel : Scene::GetAll<ISkeinPanel>()) {
        if (panel->TakeBackKey()) return true;
        for (const char* click : {"OnCancelClick", "OnSkipClick", "OnCloseClick"})
            if (const Ref<ui::Node> button = FindButton(panel, click); CanBeTapped(button))
                return button->Click(), true;
    }
    return false;
}

// The sign that waits keeps fingers off, but nobody has to wait for what he leaves.
static bool LeaveWhatLoads()
{
    const Ref<PanelResourceLoading> sign = UIManager::Instance()->GetPanelResourceLoading();
    if (!sign || !sign->IsShowingLoading() || sign->IsShowingBg()) return false;
    sign->Panel->SetTouchable(false);
    const bool hasLeft = PressWayBack();
    sign->Panel->SetTouchable(true);
    return hasLeft;
}

// A window that is shown once its data are there: the player has opened it last.
static bool CloseWhatLoads()
{
    const auto screen = UIManager::Instance();
    if (!Waiting::IsAny() || Waiting::IsForEntry() || screen->IsShowBg() || Session::IsTeachBattle) return false;
    for (const Ref<ISkeinPanel>& panel : Scene::GetAll<ISkeinPanel>()) {
        if (!panel->Panel || panel->Panel->IsVisible()) continue;
        Object& window = panel.As<Component>()->Owner();
        if (!window.IsActive() || !screen->IsPopup(window)) continue;
        screen->RemovePopupPanel(&window);
        return true;
    }
    return false;
}

// What the player has done is still on its way, and the sign that waits keeps his fingers off as well. Whoever is only
// on his way into a battle can leave the game.
static bool WaitsForAnswer()
{
    const Ref<PanelResourceLoading> sign = UIManager::Instance()->GetPanelResourceLoading();
    return Waiting::IsAny() && !Waiting::IsForEntry() && sign && CanBeTapped(sign->Panel);
}

void GameQuiteManager::OnBackKey()
{
    if (WaitsForAnswer()) return;
    if (ui::Stage::HideTooltip() || CloseDropDown() || HearNextLine() || CloseWhatLoads()) return;
    const auto screen = UIManager::Instance();
    if (screen->Popuping()) {
        if (Session::IsTeachBattle) return;
        // Before the picture of the start lie its own page, which stays, and what the player has opened there.
        if (screen->IsShowBg())
            PressWayBack();
        else
            screen->RemovePopupPanel();
    } else if (PressWayBack() || LeaveWhatLoads()) {
        return;
    } else if (ChannelManager::GetIsLunsha()) {
        AccountManager::Instance()->ExitGame();
    } else if (!_question) {
        _question = screen->OpenMessageBox(Localization::Get("NOTE"), Localization::Get("QuitGame"),
                                           Localization::Get("OK"), Localization::Get("CANCEL"), [](int32_t index) {
                                               if (index == 0) Device::Quit();
                                           });
    }
}
