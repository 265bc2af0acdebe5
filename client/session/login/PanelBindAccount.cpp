/*
 * Shows the role that holds the account and hands the player's choice to the callback from Init:
 * true to change, false to keep.
 */
#include "client/session/login/PanelBindAccount.h"

#include "client/ui/panels/SkeinTools.h"

PANEL(PanelBindAccount, nodes(TitleText, NameText, LevelText, HeadLoader, ExpBar), clicks(OnChangeClick, OnKeepClick));

void PanelBindAccount::Init(Data data, std::function<void(bool changes)> callback)
{
    _data = std::move(data);
    _callback = std::move(callback);
    SetData();
}

void PanelBindAccount::UpdateView()
{
    TitleText->Fill({_data.title});
    NameText->SetText(_data.name);
    LevelText->Fill({_data.level});
    ExpBar->SetMax(_data.maxExp);
    ExpBar->SetValue(_data.curExp);
    SkeinTools::LoadCharacterIcon(HeadLoader, _data.icon, 0);
}

void PanelBindAccount::Answer(bool changes)
{
    // Taken out of the panel before Close, so the callback can run after the closing without
    // touching a member.
    const auto callback = std::move(_callback);
    Close();
    if (callback) callback(changes);
}

void PanelBindAccount::OnChangeClick(ui::Event&)
{
    Answer(true);
}

void PanelBindAccount::OnKeepClick(ui::Event&)
{
    Answer(false);
}
