/*
 * Introduces the battlefield from its config row at once, and puts the city's marker on the
 * picture when the server's reply brings the position. Until then the marker is hidden. The button
 * closes the panel and moves on to the tech tree.
 */
#include "client/battle/situation/PanelEnterSituationMapMain.h"

#include "client/battle/map/TerrainDatabase.h"
#include "client/core/ConfigSets.h"
#include "client/session/battlefield/BattleScreen.h"
#include "client/session/battlefield/CurrentBattle.h"
#include "client/session/reports/Monitor.h"
#include "client/ui/panels/ShowIcon.h"
#include "client/ui/waiting/Ask.h"
#include "config/tables/battlefield.h"

PANEL(PanelEnterSituationMapMain, nodes(IconLoader, MyCityCom, NameText, ConditionText, DescText),
      clicks(OnEnterGameClick));

void PanelEnterSituationMapMain::Start()
{
    MyCityCom->SetVisible(false); // until the server has told where
    ShowBattlefield();
    Ask<AreaCheckAndJoinReq, AreaCheckAndJoinRep>(this, {}, &PanelEnterSituationMapMain::OnAreaCheckAndJoinRep);
    SetStart();
}

void PanelEnterSituationMapMain::ShowBattlefield()
{
    const Battlefield* battlefield = CurrentBattle::Row();
    // Without a config row the picture and texts stay as they were laid out.
    if (!battlefield) return;
    ShowIcon(IconLoader, battlefield->mapFile(), "局势图");
    NameText->SetText(battlefield->name());
    ConditionText->SetText(ui::Marked{battlefield->winDescription()});
    DescText->SetText(ui::Marked{battlefield->description()});
}

// The camera goes there too: Game sees to it.
void PanelEnterSituationMapMain::OnAreaCheckAndJoinRep(const AreaCheckAndJoinRep::Data& reply)
{
    const float side = static_cast<float>(TerrainDatabase::Side()) * TerrainDatabase::BlockSide;
    // A side of 0 can't be divided by, so the marker stays hidden.
    if (side <= 0) return;
    // The south is at the bottom of the picture, and at the beginning of the map.
    const Vector2 part{reply.pos.x / side, 1 - reply.pos.y / side};
    MyCityCom->SetVisible(true);
    // With a side of 1000, the position (250, 750) is the part (0.25, 0.25). On a picture at (100,
    // 50) of 400 by 400 that is (200, 150).
    MyCityCom->SetPlace(IconLoader->GetPlace() + part * IconLoader->GetSize());
}

void PanelEnterSituationMapMain::OnEnterGameClick(ui::Event&)
{
    Close();
    BattleScreen::Current()->OfferTechTree();
    Monitor::SetEnterGame();
}
