/*
 * Shows ended researches one at a time from a queue whose front is the one on screen. Tell finds
 * or opens the popup and fills the queue before it calls SetData, since UpdateView reads the front
 * unchecked. Each close drops the front and draws the next, until the queue is empty and the popup
 * closes.
 */
#include "client/technology/trees/PanelUpSucessDialog.h"

#include "client/core/ConfigSets.h"
#include "client/core/texts/Localization.h"
#include "client/ui/panels/ShowIcon.h"
#include "client/ui/panels/UIManager.h"
#include "config/tables/tech.h"

#include <fmt/format.h>

#include <algorithm>

PANEL(PanelUpSucessDialog, nodes(GNameText, GLevelText, GDescText, GIconLoader), clicks(OnCloseClick),
      controllers(Contro_Type));

void PanelUpSucessDialog::Tell(int32_t techId, int32_t level)
{
    auto dialog = UIManager::Instance()->FindPopup<PanelUpSucessDialog>();
    if (!dialog) dialog = UIManager::Instance()->AddPopupPanel<PanelUpSucessDialog>();
    if (!dialog) return;
    auto& queue = dialog->_queueSuccessTips;
    // The front is left out of the search because it shows already: with 7 on screen, another 7 is
    // queued behind it, while a 7 that still waits only takes the newer level. An empty queue has
    // no begin() + 1 to start from.
    const auto waiting = queue.empty() ? queue.end()
                                       : std::find_if(queue.begin() + 1, queue.end(),
                                                      [&](const Research& each) { return each.tech == techId; });
    if (waiting == queue.end())
        queue.push_back({techId, level});
    else
        waiting->level = level;
    dialog->SetData();
}

void PanelUpSucessDialog::UpdateView()
{
    const auto& [id, level] = _queueSuccessTips.front();
    const TechTreesInfo* tech = Config<TTechTreesInfo>().Get(id);
    if (!tech) return;
    SetPage("Contro_Type", tech->type);
    ShowIcon(GIconLoader, tech->icon());
    GNameText->SetText(tech->name());
    GLevelText->SetText(fmt::format("{}: {}", Localization::Get("PanelTechTreeNewLab_Rank"), level));
    GDescText->SetText(tech->content());
}

void PanelUpSucessDialog::OnCloseClick(ui::Event& event)
{
    event.Stop();
    _queueSuccessTips.pop_front();
    if (_queueSuccessTips.empty()) return Close();
    TryUpdateView();
}
