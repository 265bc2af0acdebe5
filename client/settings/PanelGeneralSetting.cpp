/*
 * Shows the present state of each setting when the window starts and ties most switches to a
 * setter that runs on every change. Auto repair goes another way: Start only reads it, and
 * OnDestroy compares the switch with the stored value and sends it if they differ. However often
 * it is flipped, one window sends it at most once.
 */
#include "client/settings/PanelGeneralSetting.h"

#include "client/core/GameSwitches.h"
#include "client/core/SystemInfoConfig.h"
#include "client/core/loading/ResourceLoader.h"
#include "client/core/network/NetworkDiagnostics.h"
#include "client/core/texts/Localization.h"
#include "client/session/battlefield/BattleScene.h"
#include "client/session/battlefield/MapSwitch.h"
#include "client/session/player/PanelBattleSettingManager.h"
#include "client/session/reports/Monitor.h"
#include "client/ui/AudioManager.h"

PANEL(PanelGeneralSetting,
      nodes(MusicOpen, EffectOpen, AutoLock, IsHD, ShowNation, ShowVillage, ShowResource, ShowExpression,
            ShowGangMarking, GAutoRepairBtn, GAutoRepairTipsBtn),
      clicks(OnPingClick, OnMtrClick, OnCloseClick), controllers(pingBTN_show, MTR_BTN_Show));

static constexpr int32_t AutoRepair = 1;

static void ChangePictures(bool isRich)
{
    // The new choice is stored first, so that the rebuilding that follows already finds it.
    ResourceLoader::SetIsHD(isRich);
    BattleScene::Current().RebuildObjects();
    Monitor::SetIsHDProperty();
}

void PanelGeneralSetting::Start()
{
    // A button whose name has no value in the game's JSON keeps the page it already has.
    for (const char* button : {"pingBTN_show", "MTR_BTN_Show"})
        if (int32_t page = 0; GameUtils::TryGetValueInGameJson(button, page)) SetPage(button, page);

    const auto audio = AudioManager::Instance();
    Tie(MusicOpen, audio->MusicOpen(), [](bool isOn) { AudioManager::Instance()->SetMusicOpen(isOn); });
    Tie(EffectOpen, audio->EffectOpen(), [](bool isOn) { AudioManager::Instance()->SetEffectOpen(isOn); });
    Tie(AutoLock, SystemInfoConfig::AutoLock(), SystemInfoConfig::SetAutoLock);
    Tie(IsHD, ResourceLoader::IsHD(), ChangePictures);
    const std::pair<Ref<ui::Button>, MapSwitch*> onMap[] = {{ShowNation, &MapSwitches::Nation},
                                                            {ShowVillage, &MapSwitches::KeyPoint},
                                                            {ShowResource, &MapSwitches::ResGrow},
                                                            {ShowExpression, &MapSwitches::Expression},
                                                            {ShowGangMarking, &MapSwitches::GangMarking}};
    // The handler captures the pointer to the switch and not the array, which is gone when Start
    // returns.
    for (const auto& [button, shown] : onMap)
        Tie(button, shown->IsOn(), [shown](bool isOn) { shown->Set(isOn); });

    GAutoRepairBtn->SetSelected(PanelBattleSettingManager::Instance()->GetSettingValueById(AutoRepair) == 1);
    GAutoRepairTipsBtn->SetTooltip(Localization::Get("AUTOREPAIR_TIPS"));
    SetStart();
}

void PanelGeneralSetting::Tie(Ref<ui::Button> button, bool isOn, std::function<void(bool isOn)> change)
{
    // The state is set before the listener is added, so showing the current value does not call
    // the setter.
    button->SetSelected(isOn);
    button->onChange.Add(this, [button, change](ui::Event&) { change(button->IsSelected()); });
}

void PanelGeneralSetting::OnPingClick(ui::Event&)
{
    StartRoutine(GameUtils::Ping());
}

void PanelGeneralSetting::OnMtrClick(ui::Event&)
{
    StartRoutine(GameUtils::PerformMTR());
}

void PanelGeneralSetting::OnCloseClick(ui::Event&)
{
    Close();
}

void PanelGeneralSetting::OnDestroy()
{
    const auto settings = PanelBattleSettingManager::Instance();
    // The switch becomes 0 or 1 to match the stored number. If 1 is stored and the switch is off,
    // 0 differs from 1 and the pair {1, 0} is sent: the setting's id, then its new value.
    const int32_t chosen = GAutoRepairBtn->IsSelected();
    if (chosen != settings->GetSettingValueById(AutoRepair)) settings->SendSaveSetting({{AutoRepair, chosen}});
}
