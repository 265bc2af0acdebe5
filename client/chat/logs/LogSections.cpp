/*
 * Fills the four kinds of sections in an event's detail. Each gets a template element and the
 * event's text through SetData, which stores copies for UpdateView to resolve into titles, cells
 * and rows. Lists are emptied before they are filled, since a section can be shown again with
 * other data.
 */
#include "client/chat/logs/LogSections.h"

#include "client/core/texts/Localization.h"
#include "client/ui/goods/PanelPartGoods.h"
#include "client/ui/panels/SkeinManager.h"
#include "config/tables/Lists.h"
#include "engine/text/ReplaceAll.h"

PANEL(PanelLogDetailEventItem, nodes(Title, Content));
PANEL(PanelLogDetailRewardItem, nodes(Title, RewardList));
PANEL(PanelLogDetailTableItem,
      nodes(Title, TitleValue, ColumnTitle0, ColumnTitle1, ColumnTitle2, ColumnTitle3, ItemList));
PANEL(PanelLogDetailMapItem, nodes(ItemList));

void LogSection::SetData(const ui::Design& element, const LogText& text)
{
    _xml = element;
    _text = text;
    SkeinPanel::SetData();
}

std::string LogSection::TitleText() const
{
    return Localization::Get(_xml.Get("title"));
}

void PanelLogDetailEventItem::UpdateView()
{
    ui::Marked content = _text.ResolveMarked(_xml.Get("value"));
    // The content is one running text, so the cell separators and line breaks are taken out;
    // Chinese loses its spaces as well.
    std::erase_if(content.text, [](char each) { return each == '|' || each == '\r' || each == '\n'; });
    if (Localization::CurLanguage() == Language::cn) ReplaceAll(content.text, " ", "");
    Title->SetText(TitleText());
    Content->SetText(content);
}

void PanelLogDetailRewardItem::UpdateView()
{
    Title->SetText(TitleText());
    RewardList->ReturnItems();
    const std::vector<ui::Marked> cells = _text.ResolveCells(_xml.Get("data"));
    // Cells come in pairs of goods and count. With five cells the pairs start at 0 and 2, and the
    // fifth is dropped because it has no partner. A pair with a half that can't be read is
    // skipped.
    for (size_t i = 0; i + 1 < cells.size(); i += 2) {
        const auto goods = config::ReadInt(cells[i].text), count = config::ReadInt(cells[i + 1].text);
        if (goods && count) SkeinManager::GListAddItemFromPool<PanelPartGoods>(RewardList)->SetData(*goods, *count);
    }
}

// A line of cells as far as its design has room.
static void AddRow(const Ref<ui::List>& list, const std::vector<ui::Marked>& cells)
{
    const Ref<ui::Container> row = list->AddItem();
    // The loop ends at the first index without a rich text field. Extra cells are dropped, and
    // fields past the last cell are set to empty.
    for (int i = 0; const auto field = row->GetChildOf<ui::RichText>(i); i++)
        field->SetText(static_cast<size_t>(i) < cells.size() ? cells[i] : ui::Marked());
}

void PanelLogDetailTableItem::UpdateView()
{
    Title->SetText(TitleText());
    TitleValue->SetText(_text.Resolve(_xml.Get("value")));
    const std::vector<ui::Marked> cells = _text.ResolveCells(_xml.Get("data"));
    // Exactly two cells make a single row of two, however many columns the template names;
    // otherwise its children set the width.
    const size_t columns = cells.size() == 2 ? 2 : _xml.children.size();
    const Ref<ui::RichText> titles[] = {ColumnTitle0, ColumnTitle1, ColumnTitle2, ColumnTitle3};
    // The smaller of both numbers is the limit, as two cells may come with fewer than two named
    // columns.
    for (size_t i = 0; i < std::size(titles); i++)
        titles[i]->SetText(i < std::min(columns, _xml.children.size())
                               ? Localization::Rich(_xml.children[i].Get("name"))
                               : ui::Marked());
    ItemList->ReturnItems();
    // Only full rows are added: ten cells in four columns give rows at 0 and 4, and the last two
    // cells are left out. Without the check for zero columns, i would never advance.
    for (size_t i = 0; columns > 0 && i + columns <= cells.size(); i += columns)
        AddRow(ItemList, {cells.begin() + i, cells.begin() + i + columns});
}

void PanelLogDetailMapItem::UpdateView()
{
    ItemList->ReturnItems();
    for (const ui::Design& element : _xml.children) {
        if (element.kind != "row") continue;
        std::vector<ui::Marked> cells{Localization::Rich(element.Get("key"))};
        // Here the template's value is cut first and each part resolved afterwards, so a | that
        // comes from an event's value stays inside its cell.
        for (const std::string& part : config::Split(element.Get("value"), '|'))
            cells.push_back(_text.ResolveMarked(part));
        AddRow(ItemList, cells);
    }
}
