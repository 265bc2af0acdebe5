/*
 * Sets up a battle screen that tests can touch and read. The constructor adds the managers and the
 * head panel first, then tells who the enemy is and lets two units of the player and one foe enter
 * around Meadow. Tests act through Tap or Select, which both settle before they return, and read
 * the result through Screen or Page.
 */
#pragma once

#include "client/battle/BattleManagers.h"
#include "client/battle/hud/PanelCharacterHead.h"
#include "client/battle/select/CommandManager.h"
#include "client/battle/select/SelectHandler.h"
#include "client/session/scenes/GameManager.h"
#include "engine/draw/Window.h"
#include "tests/battle/MapTest.h"
#include "toolkit/stage/Stage.h"

// The battle's screen, with the player's troops and a foe in sight.
class HudTest : public MapTest {
protected:
    HudTest()
    {
        const auto scene = Object::Make("screen");
        scene->Add<GameManager>();
        scene->Add<SelectHandler>();
        scene->Add<CommandManager>();
        AddBattleManagers(*scene);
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
    // With a finger.
    void Tap(Vector3 place)
    {
        const Vector2 pixel = PixelOf(place);
        // Touches count y from the opposite edge: with a stage 1000 pixels high, 300 becomes 700.
        const Vector2 finger{pixel.x, ui::Stage::GetSize().y * ui::Stage::GetScale() - pixel.y};
        for (const auto kind : {InputEvent::Kind::TouchBegin, InputEvent::Kind::TouchEnd})
            ui::Stage::Take({.kind = kind, .place = finger});
        Settle();
    }
    void Select(int32_t unit)
    {
        // Find's result is dereferenced, so the unit must have entered: 1 or 2 after the
        // constructor.
        Selector::Instance()->SetSingleSelection(PickInfo::Of(*Find(Id(Me, unit))));
        Settle();
    }
};
