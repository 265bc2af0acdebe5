/*
 * Asks the server how many troops the player may have, and shows the total, the parts that battle
 * level and cities add to it, and a row for each city. Start sends the request, the reply is kept
 * in _data, and UpdateView draws from that alone. Going to a city from its row moves the camera,
 * closes the dialog and then tells whoever opened it.
 */
#include "client/battle/troops/PanelTroopsLimitDialog.h"

#include "client/battle/camera/TerrainCamera.h"
#include "client/battle/troops/PanelTroopsLimitItem.h"
#include "client/core/texts/Localization.h"
#include "client/ui/panels/SkeinTools.h"
#include "client/ui/waiting/Ask.h"

#include <fmt/format.h>

PANEL(PanelTroopsLimitDialog,
      nodes(GLimitText, GBattleLevelText, GLevelConditionText, GCityCountText, GCityAdditionText, GPromptText,
            GCityList),
      clicks(OnCloseClick), controllers(isNoCitys));

void PanelTroopsLimitDialog::SetData(std::function<void()> left)
{
    _onCloseCallback = std::move(left);
    SkeinPanel::SetData();
}

void PanelTroopsLimitDialog::Start()
{
    SetProtocol();
    SetStart();
}

void PanelTroopsLimitDialog::SendProtocol()
{
    AskToShow<TroopsMaxLimitReq, TroopsMaxLimitRep>(this, {}, &PanelTroopsLimitDialog::OnTroopsMaxLimitRep);
}

void PanelTroopsLimitDialog::OnTroopsMaxLimitRep(const Shared<TroopsMaxLimitRep::Data>& reply)
{
    _data = reply;
    UpdateAfterProtocol();
}

void PanelTroopsLimitDialog::UpdateView()
{
    // Puts the number in brackets after the text: "Cities" and 3 would give "Cities (3)".
    const auto withNumber = [](const char* key, int32_t number) {
        return fmt::format("{} ({})", Localization::Get(key), number);
    };
    GLimitText->SetText(std::to_string(_data->totalArmy));
    GBattleLevelText->SetText(withNumber("PanelTroopLimit_BattleLevel", _data->level));
    GLevelConditionText->SetText(std::to_string(_data->levelValue));
    GCityCountText->SetText(withNumber("PanelTroopLimit_CityAddtition", _data->cityNum));
    GCityAdditionText->SetText(std::to_string(_data->cityValue));
    GPromptText->SetText(ui::Format(Localization::Get("PanelTroopLimit_AdditionTip"), {_data->limitLevel}));
    SetPage("isNoCitys", _data->cityList.empty());
    SkeinTools::SetGListData<PanelTroopsLimitItem>(
        GCityList, _data->cityList, [this](auto& item, const Shared<TroopsCityInfo>& city, int32_t) {
            // Each row gets the whole reply as well, for the required level and the step that all
            // cities share.
            item.SetData(city, _data, [this](const Vector2D& position) { OnGoClick(position); });
        });
}

void PanelTroopsLimitDialog::OnGoClick(const Vector2D& city)
{
    // The city's y goes into the third coordinate; the second, the height, is 0.
    TerrainCamera::Instance()->LookAtLogicPos({city.x, 0, city.y});
    // Taken out of the panel before Close, so that the call afterwards needs none of its members.
    // Closing by the button doesn't call it.
    const auto left = std::move(_onCloseCallback);
    Close();
    if (left) left();
}
