/*
 * Fills a bar of currencies and decides which of its parts are seen. Start remembers the page of
 * each controller as the design has it, and ChooseParts begins from those pages whenever SetData
 * brings new values or another choice. The numbers take a way of their own: UpdateView writes them
 * from the purse, the given values and the selected city, and a change of the purse asks for it
 * again.
 */
#include "client/ui/goods/PanelTitleResource.h"

#include "client/ui/PlayerState.h"
#include "client/ui/panels/UIManager.h"
#include "protocol/messages/ls/login.h"

PANEL(PanelTitleResource,
      nodes(TiantiText, FoodText, FuelText, BulletText, AchievementPointsText, PeopleText, SteelText, RareText,
            RubberText, OilText, TicketText, MoneyText, GoldText, CrystalText, GCrystalBar),
      clicks(OnStoreClick),
      controllers(IsShowMoney, IsShowTicket, IsShowCrystal, IsShowTianti, IsShowSupplies, IsShowAchievement,
                  IsShowCity));

void PanelTitleResource::SetData(const Values& given, std::vector<eGoodType> forceShow)
{
    _values = given;
    _forceShow = std::move(forceShow);
    // Before Start the design's pages aren't remembered yet; Start then makes the choice itself,
    // from what is stored here.
    if (IsStart()) ChooseParts();
    SkeinPanel::SetData();
}

void PanelTitleResource::Start()
{
    PlayerState::PurseChanged().Add(this, [this] { TryUpdateView(); });
    // Ends at the first index without a controller. A page's place in the list is its controller's
    // index, on which ChooseParts relies.
    for (int i = 0; const Ref<ui::Controller> controller = Panel->GetController(i); i++)
        _sourceShowList.push_back(controller->GetSelectedIndex());
    // Only after all pages are read, because choosing changes them.
    ChooseParts();
    SetStart();
}

// Longer numbers are told in thousands or millions.
static void Show(const Ref<ui::Text>& text, int32_t number)
{
    constexpr int32_t Shortened = 7; // characters
    text->SetText(UIManager::ChangeNumToFormatText(number, Shortened));
}

void PanelTitleResource::UpdateView()
{
    const PlayerState::Purse purse = PlayerState::Current().GetPurse();
    Show(TicketText, purse.diamond);
    Show(MoneyText, purse.money);
    Show(GoldText, purse.gold);
    Show(CrystalText, purse.crystal);
    // 50 of 200 give 25. A maximum of 0 gives 0 instead of a division by zero.
    GCrystalBar->SetValue(purse.maxCrystal > 0 ? 100.0 * purse.crystal / purse.maxCrystal : 0);
    Show(TiantiText, _values.tianti.value_or(0));
    FoodText->SetText(std::to_string(_values.food.value_or(0)));
    FuelText->SetText(std::to_string(_values.fuel.value_or(0)));
    BulletText->SetText(std::to_string(_values.bullet.value_or(0)));
    AchievementPointsText->SetText(std::to_string(_values.achievementPoints.value_or(0)));
    // Comes after the purse, because the city's money takes the place of the player's in
    // MoneyText.
    ShowCity();
}

void PanelTitleResource::ShowCity()
{
    RareText->SetText("--");
    const Shared<CityInfo> city = PlayerState::Current().SelectedCity();
    const std::pair<eGoodType, Ref<ui::Text>> texts[] = {{GT_PEOPLE, PeopleText},
                                                         {GT_STEEL, SteelText},
                                                         {GT_OIL, OilText},
                                                         {GT_RUBBER, RubberText},
                                                         {GT_MONEY, MoneyText}};
    // A type that the city lacks, or no city at all, shows dashes. Only money keeps what
    // UpdateView has just written from the purse.
    for (const auto& [type, text] : texts) {
        const auto* resource = city ? city->resMap.Get(type) : nullptr;
        if (resource)
            Show(text, (*resource)->num);
        else if (type != GT_MONEY)
            text->SetText("--");
    }
}

void PanelTitleResource::TurnOn(const char* part, bool isWanted)
{
    // Turns on only: a part that isn't wanted keeps the page which ChooseParts has given it
    // before.
    if (isWanted) Panel->GetController(part)->SetSelectedIndex(1);
}

// Once for each call of SetData: what a window turns on or off itself stays.
void PanelTitleResource::ChooseParts()
{
    // Each controller is set anew, so nothing stays on from an earlier call. A forced choice
    // starts with every part on page 0, any other with the design's pages.
    const bool isForced = !_forceShow.empty();
    for (size_t i = 0; i < _sourceShowList.size(); i++)
        Panel->GetController(static_cast<int>(i))->SetSelectedIndex(isForced ? 0 : _sourceShowList[i]);
    const auto isForcedOn = [this](eGoodType type) { return std::ranges::count(_forceShow, type) > 0; };
    TurnOn("IsShowMoney", isForcedOn(GT_MONEY));
    TurnOn("IsShowTicket", isForcedOn(GT_DIAMOND));
    TurnOn("IsShowCrystal", isForcedOn(GT_CRYSTAL));
    if (isForced) return;
    TurnOn("IsShowTianti", _values.tianti.has_value());
    const bool hasSupplies = _values.food || _values.fuel || _values.bullet;
    TurnOn("IsShowSupplies", hasSupplies);
    TurnOn("IsShowAchievement", _values.achievementPoints.has_value());
    // There is no room for both. And windows with the lobby's gold are about the player, not about a city.
    const bool isOfBattle = Panel->GetController("IsShowMoney")->GetSelectedIndex() == 1;
    // Nothing is forced here, so IsShowMoney still has the design's page, and that tells what kind
    // of window this is.
    TurnOn("IsShowCity", isOfBattle && !hasSupplies && PlayerState::Current().SelectedCity());
}

void PanelTitleResource::OnStoreClick(ui::Event&)
{
    constexpr int32_t Diamonds = 0;
    UIManager::Instance()->ShowPayStore(Diamonds);
}
