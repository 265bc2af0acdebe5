/*
 * Shows one picture and, on the closing click, closes the panel before it calls back.
 */
#include "client/session/guide/PanelGuideExplainMain.h"

#include "client/ui/panels/ShowIcon.h"

PANEL(PanelGuideExplainMain, nodes(GExplainLoader), clicks(OnCloseClick));

void PanelGuideExplainMain::SetData(const std::string& picture, std::function<void()> closed)
{
    _fileName = picture;
    _closeCallback = std::move(closed);
    SkeinPanel::SetData();
}

void PanelGuideExplainMain::UpdateView()
{
    ShowIcon(GExplainLoader, _fileName, "新手");
}

void PanelGuideExplainMain::OnCloseClick(ui::Event&)
{
    // Taken out first: the call no longer depends on the panel's member after Close, and a second
    // click finds nothing to call.
    const auto closed = std::exchange(_closeCallback, nullptr);
    Close();
    if (closed) closed();
}
