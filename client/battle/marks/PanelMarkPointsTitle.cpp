/*
 * Draws the heading above one kind of marks and handles two taps: one on the panel folds the list,
 * one on the button opens a panel for a new mark. SetData stores what the list hands over, and
 * UpdateView turns it into texts and pages. The title doesn't change _isOpen itself: it calls
 * back, and the redraw brings the new value.
 */
#include "client/battle/marks/PanelMarkPointsTitle.h"

#include "client/battle/marks/PanelMarkPointDetail.h"
#include "client/battle/marks/PointMarks.h"
#include "client/core/texts/Localization.h"
#include "client/session/player/PlayerShortcuts.h"
#include "client/ui/boxes/Confirm.h"
#include "client/ui/panels/UIManager.h"

#include <fmt/format.h>

PANEL(PanelMarkPointsTitle, nodes(TitleText, ProcessText), clicks(OnAddClick), controllers(Contro_OpenState, hasRoom));

static constexpr int32_t MAX_COUNT = 20;

void PanelMarkPointsTitle::SetData(bool isGang, int32_t count, bool isOpen, std::function<void()> fold)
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
    // The alliance may mark as much as it likes, but each member only so much of it.
    const auto marks = PointMarks::Instance();
    // With 19 personal marks the text reads 19/20 and there is room; with 20 there is none. For
    // the alliance the text shows the total, while the room depends on the player's own marks
    // against the server's maxNum.
    const int32_t used = _isGang ? marks->CountOwnGangMarks() : _count,
                  most = _isGang ? marks->Get().maxNum : MAX_COUNT;
    ProcessText->SetText(_isGang ? std::to_string(_count) : fmt::format("{}/{}", _count, MAX_COUNT));
    SetPage("Contro_OpenState", _isOpen);
    SetPage("hasRoom", _isOpen && used < most);
}

void PanelMarkPointsTitle::OnFoldClick(ui::Event&)
{
    // It draws the list anew, and this title with it.
    const auto fold = _fold;
    // The local copy keeps the function alive while it runs, since the redraw may replace _fold.
    fold();
}

void PanelMarkPointsTitle::OnAddClick(ui::Event& event)
{
    // A click on the panel folds the list, so the tap must not travel on from the button to it.
    event.Stop();
    if (_isGang && !GameUtils::HaveGang()) return Tell("GANG_CITY_MIRACLE_BACK");
    UIManager::Instance()->AddPopupPanel<PanelMarkPointDetail>()->SetData(_isGang);
}
