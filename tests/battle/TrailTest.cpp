#include "client/battle/view/SimpleTrailRenderer.h"
#include "tests/fixtures/ClientTest.h"

// The last ribbon of a thing that has come to rest fades, and takes it away.
TEST_F(ClientTest, ATrailFadesBehindWhatHasStopped)
{
    const Ref<Object> thing = Object::Make("thing");
    const Ref<SimpleTrailRenderer> trail = thing->Add<SimpleTrailRenderer>();
    trail->_lifeTime = 0.5f;
    trail->_autoDestruct = true;
    Pass(1);
    EXPECT_TRUE(thing) << "it has not moved yet";
    for (int i = 1; i <= 10; i++) {
        thing->SetPosition({static_cast<float>(i), 0, 0});
        Pass(0.05);
    }
    Pass(0.3);
    EXPECT_TRUE(thing);
    Pass(0.5);
    EXPECT_FALSE(thing);
}
