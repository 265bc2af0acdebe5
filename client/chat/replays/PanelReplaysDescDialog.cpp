/*
 * Fills a popup that explains the replay view, spreading one localized text over seven fields, a
 * line for each.
 */
#include "client/chat/replays/PanelReplaysDescDialog.h"

#include "client/core/texts/Localization.h"
#include "config/tables/Lists.h"

PANEL(PanelReplaysDescDialog,
      nodes(GColorDescText, GRedDescText, GOrangeDescText, GGreenDescText, GBlueDescText, GGangRankText,
            GBattleValueText),
      clicks(OnCloseClick));

void PanelReplaysDescDialog::Start()
{
    const std::vector<std::string> lines = config::Split(Localization::Get("PanelRecordSituationInfo_Info1"), '\n');
    // The order here decides which line goes where, so translations must keep it.
    const Ref<ui::Text> texts[] = {GColorDescText, GRedDescText,  GOrangeDescText, GGreenDescText,
                                   GBlueDescText,  GGangRankText, GBattleValueText};
    // Five lines leave the last two fields empty; lines after the seventh are dropped.
    for (size_t i = 0; i < std::size(texts); i++)
        texts[i]->SetText(i < lines.size() ? lines[i] : "");
    SetStart();
}
