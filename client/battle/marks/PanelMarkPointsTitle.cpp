#include "client/battle/marks/PanelMarkPointsTitle.h"

#include "client/battle/marks/PanelMarkPointDetail.h"
#include "client/core/Localization.h"
#include "client/core/Session.h"
#include "client/ui/UIManager.h"

#include <fmt/format.h>

PANEL(PanelMarkPointsTitle, nodes(TitleText, ProcessText), clicks(OnAddClick), controllers(Contro_OpenState, hasRoom));

static constexpr size_t MAX_COUNT = 20;

void PanelMarkPointsTitle::SetData(bool isGang, size_t count, bool isOpen, std::function<void()> fold)
{
    _isGang = isGang;
    _count = count;
    _isOpen = isOpen;
    _fold = std::move(fold);
    SkeinPanel::SetData();
}

void PanelMarkPointsTitle::Start()
{
    Panel->onClick.Add(this, &PanelMarkPointsTitle::OnFoldClick);
    SetStart();
}

void PanelMarkPointsTitle::UpdateView()
{
    TitleText->SetText(Localization::Get(_isGang ? "MARK_POINT_TITLE_GANG" : "MARK_POINT_TITLE_PERSONAL"));
    ProcessText->SetText(fmt::format("{}/{}", _count, MAX_COUNT));
    Panel->GetController("Contro_OpenState")->SetSelectedIndex(_isOpen);
    Panel->GetController("hasRoom")->SetSelectedIndex(_isOpen && _count < MAX_COUNT);
}

void PanelMarkPointsTitle::OnFoldClick(ui::Event&)
{
    // It draws the list anew, and this title with it.
    const auto fold = _fold;
    fold();
}

void PanelMarkPointsTitle::OnAddClick(ui::Event& event)
{
    event.Stop();
    if (_isGang && Session::EnterBattleData->gangId <= 0)
        return UIManager::Instance()->ShowErrorMessage(Localization::Get("GANG_CITY_MIRACLE_BACK"));
    UIManager::Instance()->AddPopupPanel<PanelMarkPointDetail>()->SetData(_isGang);
}
