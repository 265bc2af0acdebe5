/*
 * Draws one entry of the enemies' log: battleId leads to the battlefield's name, while the id
 * shown beside it is parsed out of the entry's _paramObj.
 */
#include "client/chat/messages/PanelEnemyLogItem.h"

#include "client/chat/messages/PanelPushMessages.h"
#include "client/chat/messages/PushParams.h"
#include "client/core/ConfigSets.h"
#include "client/core/texts/Localization.h"
#include "config/tables/battlefield.h"
#include "toolkit/design/Format.h"

PANEL(PanelEnemyLogItem, nodes(GTitleText, GIdText, GTimeText, GContentText));

void PanelEnemyLogItem::SetData(const Shared<LobbyPushInfo>& info)
{
    _pubshInfo = info;
    SkeinPanel::SetData();
}

void PanelEnemyLogItem::UpdateView()
{
    const Battlefield* battlefield = Config<TBattlefield>().Get(_pubshInfo->battleId);
    // An id missing from the table shows as its number, so the title isn't blank.
    GTitleText->SetText(battlefield ? battlefield->name() : std::to_string(_pubshInfo->battleId));
    GIdText->SetText(ui::Format("{0}:{1}", {Localization::Get("PanelGangEnemies_ID"),
                                            PushParams::Parse(_pubshInfo->_paramObj).battleInstanceId}));
    // The content is resolved at each draw, so the map's texts should be loaded by then;
    // PanelGangEnemyMain sees to that.
    GContentText->SetText(Localization::TryParseRich(_pubshInfo->_content));
    GTimeText->SetText(PanelPushMessages::GetTime(*_pubshInfo));
}
