/*
 * Fills one block with an officer's two level captions, his special text and a list of his
 * effects. SetData stores the officer and levels, and UpdateView limits the next level and hands
 * each property with its title to a PanelOfficerEffectList.
 */
#include "client/officers/PanelOfficerEffect.h"

#include "client/core/texts/Localization.h"
#include "client/core/texts/NumberText.h"
#include "client/officers/PanelOfficerEffectList.h"
#include "client/officers/PanelOfficerMain.h"
#include "client/ui/panels/SkeinTools.h"
#include "config/tables/Lists.h"
#include "config/tables/officer.h"

PANEL(PanelOfficerEffect, nodes(GCurLevelText, GNextLevelText, GSpecialText, GEffectList),
      controllers(isHaveSpecial, Grade));

void PanelOfficerEffect::SetData(Shared<OfficerInfo> owned, const OfficerInfoNew& officer, int32_t level, int32_t next)
{
    _serverInfo = std::move(owned);
    officerInfoConfig = &officer;
    _curLevel = level;
    _nextLevel = next;
    SkeinPanel::SetData();
}

void PanelOfficerEffect::UpdateView()
{
    const int32_t highest = PanelOfficerMain::GetMaxLevel(officerInfoConfig->expType);
    // Once the current level reaches the highest, the next one is the highest too, so 10 of 10
    // compares 10 with 10.
    const int32_t next = _curLevel < highest ? _nextLevel : highest;
    GSpecialText->SetText(ui::Marked{officerInfoConfig->specialDesc()});
    SetPage("isHaveSpecial", !officerInfoConfig->specialDesc().empty());
    SetPage("Grade", _curLevel >= highest);
    GCurLevelText->SetText(LevelText(_curLevel));
    GNextLevelText->SetText(LevelText(next) + (next == highest ? " " + Localization::Get("OFFICER_LEVEL_MAX") : ""));

    const auto properties = config::Split(officerInfoConfig->propertyType(), ',');
    const auto titles = config::Split(officerInfoConfig->propertyName(), '|');
    // Ids and titles belong together by position: "4,7" with "A|B" gives A the id 4 and B the id
    // 7. Unequal counts can't be paired, so the list isn't filled.
    if (properties.size() != titles.size()) return;
    SkeinTools::SetGListData<PanelOfficerEffectList>(
        GEffectList, titles, [&](auto& list, const std::string& title, int32_t index) {
            list.SetData(title, config::ReadInt(properties[index]).value_or(0), _curLevel, next, highest);
        });
}
