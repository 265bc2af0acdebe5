/*
 * Shows one event in full by walking the children of its template and adding a pooled section for
 * each kind it knows. SetData stores the event's text and the close callback before the base call,
 * because UpdateView finds the template through that text. Closing does no more than run the
 * callback, which decides what is shown next.
 */
#include "client/chat/logs/PanelLogDetail.h"

#include "client/chat/logs/LogSections.h"
#include "client/core/ConfigSets.h"
#include "client/core/texts/Localization.h"
#include "client/ui/panels/SkeinManager.h"
#include "config/tables/settings.h"
#include "engine/Log.h"

PANEL(PanelLogDetail, nodes(Title, ItemList), clicks(OnCloseDetailClick));

void PanelLogDetail::SetData(LogText text, std::function<void()> closeCallback)
{
    _logData = std::move(text);
    _closeCallback = std::move(closeCallback);
    SkeinPanel::SetData();
}

void PanelLogDetail::OnCloseDetailClick()
{
    // The owner may close the detail before any event has been set, when there is no callback yet.
    if (_closeCallback) _closeCallback();
}

template <class Section>
static void Add(const Ref<ui::List>& list, const ui::Design& element, const LogText& text)
{
    if (const auto item = SkeinManager::GListAddItemFromPool<Section>(list)) item->SetData(element, text);
}

void PanelLogDetail::UpdateView()
{
    // Everything is cleared before the lookup, so an unknown template leaves an empty panel and
    // not the previous event.
    ItemList->ReturnItems();
    ItemList->GetScroll()->ScrollToTop();
    Title->SetText("");
    const LogTemplate* row = Config<TLogTemplate>().Get(_logData.Template());
    if (!row) return engine::Log::Error("can't find logtemplate by id.");
    const ui::Design layout = ui::Design::Read(row->template_());
    Title->SetText(Localization::Rich(layout.Get("title")));
    for (const ui::Design& element : layout.children) {
        if (element.kind == "text") Add<PanelLogDetailEventItem>(ItemList, element, _logData);
        if (element.kind == "reward") Add<PanelLogDetailRewardItem>(ItemList, element, _logData);
        if (element.kind == "table") Add<PanelLogDetailTableItem>(ItemList, element, _logData);
        if (element.kind == "map") Add<PanelLogDetailMapItem>(ItemList, element, _logData);
    }
}
