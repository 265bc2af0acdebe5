#pragma once

#include "client/battle/hud/PanelCharacterHead.h"
#include "client/battle/select/CommandManager.h"
#include "client/battle/select/SelectHandler.h"
#include "client/session/GameManager.h"
#include "tests/battle/MapTest.h"

// The battle's screen, with the player's troops and a foe in sight.
class HudTest : public MapTest {
protected:
    HudTest()
    {
        const auto scene = Object::Make("screen");
        scene->Add<GameManager>();
        scene->Add<SelectHandler>();
        scene->Add<CommandManager>();
        UIManager::Instance()->AddSceneUI<PanelCharacterHead>();
        Settle();
        Tell(SynRelationship::Data{.enemies = {Foe}});
        Enter({Unit(Id(Me, 1), {Meadow.x, Meadow.z}), Unit(Id(Me, 2), {Meadow.x + 20, Meadow.z}),
               Unit(Id(Foe), {Meadow.x + 60, Meadow.z})});
    }

    static PanelCharacterHead& Screen() { return *PanelCharacterHead::Instance(); }
    static std::string Page(const char* controller)
    {
        return Screen().Panel->GetController(controller)->GetSelectedPage();
    }
    void Select(int32_t unit)
    {
        Selector::Instance()->SetSingleSelection(PickInfo::Of(*Find(Id(Me, unit))));
        Settle();
    }
};
