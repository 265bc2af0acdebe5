/*
 * Lets the player trade money and a city's goods for leadership, with a preview of the result. The
 * server's reply fills _data and picks a city; choosing a city resets the sliders, and each slider
 * change updates _counts and the preview. Confirming sends the chosen amounts, and the answer is
 * written into the existing data before the right part is redrawn. A player below the required
 * level never sends the first request, so the panel then stays without data.
 */
#include "client/battle/affairs/PanelLeaderImprovementMain.h"

#include "client/battle/affairs/PanelLeaderImprovementCityItem.h"
#include "client/battle/affairs/PanelLeaderImprovementResItem.h"
#include "client/core/ConfigSets.h"
#include "client/core/texts/Localization.h"
#include "client/session/player/PlayerManager.h"
#include "client/ui/panels/SkeinTools.h"
#include "client/ui/waiting/Ask.h"
#include "config/GoodType.h"
#include "config/tables/Lists.h"
#include "config/tables/settings.h"
#include "toolkit/design/Format.h"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>
#include <limits>

PANEL(PanelLeaderImprovementMain,
      nodes(GLeaderShipText, GBattleLevelText, GLevelLeaderShipText, GConventLeaderShipText, GConventAddText, GCityList,
            GResList, GProgress, GPromptLavel, GConfirmBtn),
      clicks(OnImproveBtnClick, OnShowDetailClick, OnCloseClick), controllers(isOpen, isNoCitys, isMaxLevel));

// Gives the sliders their order and is also what HasChosen goes through. Further goods would need
// a case in GetOwnRes, a scale in ChosenExp and a field in the request as well.
static constexpr int32_t Offered[] = {GT_MONEY, GT_STEEL, GT_RUBBER, GT_OIL};

// The player's level from which on leadership can be studied.
static int32_t OpenLevel()
{
    constexpr int32_t LeaderImprovement = 4;
    const auto* limit = Config<TFunctionOpenLimit>().Get(LeaderImprovement);
    // Without a row, or with a value that can't be read as a number, the level is 1.
    return limit ? config::ReadInt(limit->value()).value_or(1) : 1;
}

void PanelLeaderImprovementMain::Start()
{
    const bool isLocked = PlayerManager::MainPlayer()._level < OpenLevel();
    // Page 1 of isOpen stands for locked, the reverse of what the name suggests.
    SetPage("isOpen", isLocked);
    GPromptLavel->SetText(ui::Format(Localization::Get("LEADER_IMPROVE_NOT_OPEN"), {OpenLevel()}));
    // Stays off until RefreshPreview finds something chosen, which needs data and a city.
    GConfirmBtn->SetEnabled(false);
    if (!isLocked) SetProtocol();
    SetStart();
    SetData();
}

void PanelLeaderImprovementMain::SendProtocol()
{
    AskToShow<LeaderMaxLimitReq, LeaderMaxLimitRep>(this, {}, &PanelLeaderImprovementMain::OnLeaderImprovementInfoRep);
}

void PanelLeaderImprovementMain::OnLeaderImprovementInfoRep(const Shared<LeaderMaxLimitRep::Data>& reply)
{
    _data = reply;
    // Each such reply selects the first city again. This must come before the update, which marks
    // the selected row and reads that city's goods.
    if (!reply->studyCityList.empty()) _city = reply->studyCityList.front();
    UpdateAfterProtocol();
}

void PanelLeaderImprovementMain::UpdateView()
{
    // Set before the check for data, so the page for no cities also applies while the reply is
    // awaited.
    SetPage("isNoCitys", !_city);
    if (!_data) return;
    ShowCities();
    RefreshRightPart();
}

void PanelLeaderImprovementMain::ShowCities()
{
    SkeinTools::SetGListData<PanelLeaderImprovementCityItem>(
        GCityList, _data->studyCityList, [this](auto& item, const Shared<StudyCityInfo>& city, int32_t) {
            item.SetData(city, [this, city] { OnSelectedCityCallback(city); });
            // Compares the pointers and not the ids. That works because _city is always taken from
            // this same list.
            item.Panel.template As<ui::Button>()->SetSelected(city == _city);
        });
}

void PanelLeaderImprovementMain::OnSelectedCityCallback(const Shared<StudyCityInfo>& city)
{
    _city = city;
    RefreshRightPart();
}

void PanelLeaderImprovementMain::RefreshRightPart()
{
    GLeaderShipText->SetText(std::to_string(_data->totalLeader));
    GBattleLevelText->SetText(ui::Format(Localization::Get("LEADER_IMPROVE_BATTLE_LEVEL"), {_data->battleLevel}));
    GLevelLeaderShipText->SetText(std::to_string(_data->battleLeader));
    // Must come before the preview: it clears the chosen amounts, which the preview would
    // otherwise still count for the city selected before.
    ResetResSliders();
    RefreshPreview();
}

// --- What the player gives

int32_t PanelLeaderImprovementMain::GetOwnRes(int32_t goods) const
{
    // Money belongs to the player, the rest to the selected city, so _city must be set for those.
    // Whatever isn't one of the first three is read as oil.
    const double owned = goods == GT_MONEY    ? _data->fortune
                         : goods == GT_STEEL  ? _city->steel
                         : goods == GT_RUBBER ? _city->rubber
                                              : _city->oil;
    // The slider works in whole numbers, so 1234.9 gives 1234 and never more than is owned.
    // Amounts beyond 32 bits are capped before the cast, which couldn't represent them.
    return static_cast<int32_t>(std::clamp<double>(owned, 0, std::numeric_limits<int32_t>::max()));
}

void PanelLeaderImprovementMain::ResetResSliders()
{
    // Cleared before the check for a city, so that no earlier choice survives without one.
    _counts.clear();
    if (!_city) return;
    SkeinTools::SetGListData<PanelLeaderImprovementResItem>(
        GResList, Offered, [this](auto& item, int32_t goods, int32_t) {
            item.SetData(goods, GetOwnRes(goods), [this, goods](int32_t count) { OnSelectedChange(goods, count); });
        });
}

void PanelLeaderImprovementMain::OnSelectedChange(int32_t goods, int32_t count)
{
    _counts[goods] = count;
    RefreshPreview();
}

int32_t PanelLeaderImprovementMain::CountOf(int32_t goods) const
{
    // A slider that hasn't reported a change has no entry and counts as 0.
    const int32_t* count = _counts.Get(goods);
    return count ? *count : 0;
}

bool PanelLeaderImprovementMain::HasChosen() const
{
    // Includes the check for a city, on which OnImproveBtnClick relies when it reads _city->id.
    return _city && std::ranges::any_of(Offered, [this](int32_t goods) { return CountOf(goods) > 0; });
}

int64_t PanelLeaderImprovementMain::ChosenExp() const
{
    const std::pair<int32_t, float> scales[] = {{GT_MONEY, _data->fortuneScale},
                                                {GT_STEEL, _data->steelScale},
                                                {GT_RUBBER, _data->rubberScale},
                                                {GT_OIL, _data->oilScale}};
    int64_t exp = 0;
    // Each product is cut to a whole number before it is added. With a scale of 0.1, 15 steel and
    // 15 oil give 1 + 1 = 2, not 3.
    for (const auto& [goods, scale] : scales)
        exp += static_cast<int64_t>(double(CountOf(goods)) * double(scale));
    return exp;
}

// --- What it leads to

void PanelLeaderImprovementMain::RefreshPreview()
{
    GConfirmBtn->SetEnabled(HasChosen());
    const int32_t top = StudyPreview::TopLevel();
    // Starts from the level already studied and adds the chosen experience to what is there, so
    // with nothing chosen it shows the present standing.
    const StudyPreview preview = StudyPreview::Of(_data->studyLeader, _data->exp + ChosenExp());
    const auto plus = [](int32_t level) { return fmt::format("+{}", StudyPreview::PointsOf(level)); };
    GConventLeaderShipText->SetText(plus(preview.level));
    // The next level is capped, so at the top both texts show the same bonus.
    GConventAddText->SetText(plus(std::min(preview.level + 1, top)));
    SetPage("isMaxLevel", preview.level >= top);
    // Goes by the level really reached, whereas isMaxLevel above goes by the preview. Goods that
    // would lead to the top turn that page at once, but the bar shows its full 1 of 1 only after
    // the study is done.
    const bool isDone = _data->studyLeader >= top;
    GProgress->SetMax(isDone ? 1 : StudyPreview::ExpOf(preview.level));
    GProgress->SetValue(isDone ? 1 : static_cast<double>(preview.exp));
    if (isDone) GProgress->GetChild("title")->SetText("--/--");
}

void PanelLeaderImprovementMain::OnImproveBtnClick(ui::Event&)
{
    if (!HasChosen()) return;
    // Large numbers are rounded, but not to more than there is: the server would refuse it all.
    const auto count = [this](int32_t goods) {
        // A float holds whole numbers exactly only up to 16,777,216. A count of 16,777,219 becomes
        // 16,777,220, which is too much, so the next float below is sent: 16,777,218. The
        // comparison is made in double, where both numbers are exact.
        const auto rounded = static_cast<float>(CountOf(goods));
        return double{rounded} > CountOf(goods) ? std::nextafter(rounded, 0.0f) : rounded;
    };
    Ask<StudyLeaderReq, StudyLeaderRep>(this,
                                        {.id = _city->id,
                                         .fortune = count(GT_MONEY),
                                         .steel = count(GT_STEEL),
                                         .rubber = count(GT_RUBBER),
                                         .oil = count(GT_OIL)},
                                        &PanelLeaderImprovementMain::OnStudyLeaderRep);
}

void PanelLeaderImprovementMain::OnStudyLeaderRep(const StudyLeaderRep::Data& reply)
{
    // Changes the data in place, so the cities remain the same objects and _city stays valid.
    _data->totalLeader = reply.totalLeader;
    _data->battleLeader = reply.battleLeader;
    _data->studyLeader = reply.studyLeader;
    _data->exp = reply.exp;
    _data->battleLevel = reply.battleLevel;
    _data->fortune = reply.fortune;
    // Found by id, since the reply carries its own copy of the city. As _city shares the object in
    // the list, it sees the new amounts too.
    for (const Shared<StudyCityInfo>& city : _data->studyCityList)
        if (city->id == reply.studyCity.id) {
            city->steel = reply.studyCity.steel;
            city->rubber = reply.studyCity.rubber;
            city->oil = reply.studyCity.oil;
            city->totalResource = reply.studyCity.totalResource;
            city->currentResource = reply.studyCity.currentResource;
        }
    // Resets the sliders to what is left and clears the amounts just spent. The city rows need no
    // redraw, because they show only the name, the level and the capital mark, which this reply
    // leaves unchanged.
    RefreshRightPart();
}

void PanelLeaderImprovementMain::OnShowDetailClick(ui::Event&)
{
    UIManager::Instance()->ShowTextDialog(Localization::Get("LEADER_IMPROVE_TIPS"));
}
