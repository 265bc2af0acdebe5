/*
 * Sets up two own units 300 apart and a foe to the north, then reads the fog texture's alpha: 0 at
 * each own unit, 1 halfway between them.
 */
#include "client/battle/sight/WarFog.h"
#include "client/battle/sight/ScoutManager.h"
#include "engine/draw/Texture.h"
#include "engine/model/World.h"
#include "tests/battle/MapTest.h"

// How dark the fog is over a place of the map.
static float DarknessAt(Vector3 place)
{
    const Surroundings& around = World::GetSurroundings();
    const auto picture = around.shade;
    // Takes x and z relative to the shade's corner, divides by its size to get a share from 0 to
    // 1, and scales that to pixels. A place halfway across lands on the middle pixel.
    const Vector2 on = (Vector2(place.x, place.z) - around.shadeCorner) / around.shadeSize *
                       Vector2(float(picture->GetWidth()), float(picture->GetHeight()));
    return picture->GetPixel(ToInt(on.x), ToInt(on.y)).a;
}

TEST_F(MapTest, FogLiesWhereTheOwnSideSeesNothing)
{
    Object::Make("scouts")->Add<ScoutManager>();
    Camera().SetViewParam({.target = {Meadow.x, Meadow.z}, .distance = 650});
    const Vector3 east(300, 0, 0), north(0, 0, 200);
    Enter({Unit(Id(Me, 1), {Meadow.x, Meadow.z}), Unit(Id(Me, 2), {Meadow.x + east.x, Meadow.z}),
           Unit(Id(Foe), {Meadow.x, Meadow.z + north.z})});
    Pass(2);
    EXPECT_EQ(DarknessAt(Meadow), 0);
    EXPECT_EQ(DarknessAt(Meadow + east), 0);
    EXPECT_EQ(DarknessAt(Meadow + east * 0.5f), 1);
    Tell(MoveToLeave::Data{.leaveList = {Id(Me, 2)}});
    Pass(2);
    EXPECT_EQ(DarknessAt(Meadow), 0);
}
