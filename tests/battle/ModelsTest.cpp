/*
 * Makes each prefab under content and puts one unit of each configured weapon on the field.
 * Content that can't be built, or a weapon whose unit gets no presenter, fails here.
 */
#include "client/core/ConfigSets.h"
#include "config/tables/weapon.h"
#include "engine/assets/Prefab.h"
#include "engine/files/Files.h"
#include "tests/fixtures/WithObjects.h"
#include "tools/folders/Folders.h"

#include <filesystem>

// A failure that is logged fails the test: a wrong shape, a class or an asset that isn't there.
TEST_F(WithObjects, OurOwnModelsAreSound)
{
    int count = 0;
    for (const auto& file : std::filesystem::recursive_directory_iterator(InSource("content"))) {
        if (file.path().extension() != ".prefab") continue;
        SCOPED_TRACE(file.path());
        Prefab(*Files::Read(file.path())).Make();
        count++;
    }
    EXPECT_GT(count, 0);
}

TEST_F(WithObjects, EveryWeaponHasAModel)
{
    std::vector<EnterAttr> all;
    for (const CombatWeaponInfo& weapon : Config<TCombatWeaponInfo>()._data)
        all.push_back(Unit(Id(Me, weapon.id), {}, weapon.id));
    // An empty table would leave the loop below nothing to check, and the test would pass for no
    // reason.
    ASSERT_FALSE(all.empty());
    Enter(all);
    Pass(0.1);
    for (const EnterAttr& unit : all)
        EXPECT_TRUE(Find(unit.id)->CurrentPresenter()) << unit.objAttr.weaType;
}
