/*
 * Shows one transport line as a row: number, target, time left, interval, kind and state. SetData
 * stores the line with two callbacks, and UpdateView turns its fields into texts and controller
 * pages. Taps hand the line's id to one of these callbacks; the row itself sends nothing.
 */
#include "client/battle/transport/PanelTransportListPageItem.h"

#include "client/core/texts/Localization.h"
#include "client/core/texts/NumberText.h"

PANEL(PanelTransportListPageItem,
      nodes(GIdText, GTargetNameText, GTransportTypeText, GTimeText, GTargetTypeText, GStateText),
      clicks(OnDeleteClick, OnDetailClick), controllers(color, isShowDel));

void PanelTransportListPageItem::SetData(const Shared<TransportListItemInfo>& info, int32_t index, bool isSend,
                                         Answer erase, Answer detail)
{
    _info = info;
    _index = index;
    _isSend = isSend;
    _erase = std::move(erase);
    _detail = std::move(detail);
    SkeinPanel::SetData();
}

std::string PanelTransportListPageItem::RateText(int32_t rate)
{
    // A rate of 0 still counts as repeating.
    return rate < 0 ? Localization::Get("TRANSPORT_LIST_C_SINGLE")
                    : ui::Format(Localization::Get("TRANSPORT_LIST_C_REPEAT_TIME"), {rate});
}

void PanelTransportListPageItem::UpdateView()
{
    // In begun half hours.
    constexpr int32_t HalfHour = 1800;
    // The integer division drops the begun half hour and the 1 adds it back: 0 to 1799 give 0.5,
    // 1800 gives 1, 5400 gives 2.
    const double hours = (_info->leftTime / HalfHour + 1) * 0.5;
    GIdText->SetText(std::to_string(_index));
    GTargetNameText->SetText(_info->destName());
    GTimeText->SetText(WithValue("TRANSPORT_LIST_C_TIME_UNIT", hours));
    GTransportTypeText->SetText(RateText(_info->single ? -1 : _info->interval));
    // Offers deletion just for repeating lines on the sender's page.
    SetPage("isShowDel", !_info->single && _isSend);
    ShowType();
    ShowState();
}

void PanelTransportListPageItem::ShowType()
{
    // Indexed by the value of the type, so the order of the rows matters. The number picks the
    // page of the color controller.
    constexpr std::pair<const char*, int32_t> types[] = {
        {"", 0},
        {"TRANSPORT_LIST_TYPE_MYSELF", 0},
        {"TRANSPORT_LIST_TYPE_ALLIES", 1},
        {"TRANSPORT_LIST_TYPE_TRADE", 0},
        {"TRANSPORT_LIST_TYPE_DONATE", 1},
        {"TRANSPORT_LIST_TYPE_ASSIGN", 1},
        {"TRANSPORT_LIST_TYPE_GANG_TRANSPORT", 1},
    };
    const auto type = static_cast<size_t>(_info->transType.value);
    // A negative value turns huge in the cast to size_t, so one comparison sends both ends of the
    // range to entry 0, which shows no text.
    const auto& [text, colour] = types[type < std::size(types) ? type : 0];
    GTargetTypeText->SetText(*text ? Localization::Get(text) : "");
    SetPage("color", colour);
}

void PanelTransportListPageItem::ShowState()
{
    constexpr const char* states[] = {"", "TRANSPORT_LIST_C_TRANSPORTING", "TRANSPORT_LIST_C_PREPAREING",
                                      "TRANSPORT_LIST_C_WAITING"};
    const auto state = static_cast<size_t>(_info->status.value);
    // The same fallback as in ShowType: an unknown state shows nothing.
    const char* text = states[state < std::size(states) ? state : 0];
    GStateText->SetText(*text ? Localization::Get(text) : "");
}

void PanelTransportListPageItem::OnDeleteClick(ui::Event& event)
{
    // Keeps the tap from going on to the row, where it would open the details as well.
    event.Stop();
    _erase(_info->id);
}
