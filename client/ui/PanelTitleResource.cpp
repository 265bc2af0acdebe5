/*
 * Shows the player's currencies, the values given by the window and the resources of the selected
 * city. Start listens to the purse signal, so each change draws everything again once data and
 * start are both there. UpdateView writes the purse first, lets the city overwrite what it knows
 * better, and then decides which currencies are visible.
 */
#include "client/ui/PanelTitleResource.h"

#include "client/ui/PlayerState.h"
#include "client/ui/UIManager.h"
#include "protocol/messages/ls/login.h"

PANEL(PanelTitleResource,
      nodes(TiantiText, FoodText, FuelText, BulletText, AchievementPointsText, PeopleText, SteelText, RareText,
            RubberText, OilText, TicketText, MoneyText, GoldText, CrystalText, GCrystalBar),
      clicks(OnStoreClick), controllers(IsShowMoney, IsShowTicket, IsShowCrystal));

void PanelTitleResource::SetData(const Values& given, std::vector<eGoodType> forceShow)
{
    values = given;
    _forceShow = std::move(forceShow);
    SkeinPanel::SetData();
}

void PanelTitleResource::Start()
{
    PlayerState::PurseChanged().Add(this, [this] { TryUpdateView(); });
    // Runs until there is no controller at the index. The design's pages have to be noted before
    // SetStart, because the first drawing may already change them.
    for (int i = 0; const Ref<ui::Controller> controller = Panel->GetController(i); i++)
        _sourceShowList.push_back(controller->GetSelectedIndex());
    SetStart();
}

static void Show(const Ref<ui::Text>& text, int32_t number)
{
    // Up to six digits are shown in full: 999999 stays, 1234567 becomes 1.234M.
    constexpr int32_t Longest = 7;
    text->SetText(UIManager::ChangeNumToFormatText(number, Longest));
}

void PanelTitleResource::UpdateView()
{
    const PlayerState::Purse purse = PlayerState::Current().GetPurse();
    Show(TicketText, purse.diamond);
    Show(MoneyText, purse.money);
    Show(GoldText, purse.gold);
    Show(CrystalText, purse.crystal);
    // A percentage: 30 of 120 gives 25. A maximum of 0 shows an empty bar instead of dividing by
    // it.
    GCrystalBar->SetValue(purse.maxCrystal > 0 ? 100.0 * purse.crystal / purse.maxCrystal : 0);
    Show(TiantiText, values.tianti);
    FoodText->SetText(std::to_string(values.food));
    FuelText->SetText(std::to_string(values.fuel));
    BulletText->SetText(std::to_string(values.bullet));
    AchievementPointsText->SetText(std::to_string(values.achievementPoints));
    ShowCity();
    ShowForced();
}

void PanelTitleResource::ShowCity()
{
    RareText->SetText("--");
    const Shared<CityInfo> city = PlayerState::Current().SelectedCity();
    // Money stands in this list too: the city's amount replaces the purse's, which UpdateView has
    // written just before. Without a city or an entry the purse's amount stays, while the other
    // texts fall back to dashes.
    const std::pair<eGoodType, Ref<ui::Text>> texts[] = {{GT_PEOPLE, PeopleText},
                                                         {GT_STEEL, SteelText},
                                                         {GT_OIL, OilText},
                                                         {GT_RUBBER, RubberText},
                                                         {GT_MONEY, MoneyText}};
    for (const auto& [type, text] : texts) {
        const auto* resource = city ? city->resMap.Get(type) : nullptr;
        if (resource)
            Show(text, (*resource)->num);
        else if (type != GT_MONEY)
            text->SetText("--");
    }
}

void PanelTitleResource::ShowForced()
{
    // With forced types every controller first goes to page 0, and the loop below switches the
    // wanted ones to 1. With an empty list the design's own pages come back, so a reused panel
    // keeps nothing of an earlier choice.
    for (size_t i = 0; i < _sourceShowList.size(); i++)
        Panel->GetController(static_cast<int>(i))->SetSelectedIndex(_forceShow.empty() ? _sourceShowList[i] : 0);
    const std::pair<eGoodType, const char*> shows[] = {
        {GT_MONEY, "IsShowMoney"}, {GT_DIAMOND, "IsShowTicket"}, {GT_CRYSTAL, "IsShowCrystal"}};
    for (const auto& [type, controller] : shows)
        if (std::ranges::count(_forceShow, type)) Panel->GetController(controller)->SetSelectedIndex(1);
}

void PanelTitleResource::OnStoreClick(ui::Event&)
{
    constexpr int32_t Diamonds = 0;
    UIManager::Instance()->ShowPayStore(Diamonds);
}
