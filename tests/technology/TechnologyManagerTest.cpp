/*
 * Parses a small table of technologies from bytes, puts it in use and checks that each technology
 * is represented by its row of level 1.
 */
#include "client/technology/TechnologyManager.h"

#include "client/core/loading/ResourceLoader.h"
#include "tests/fixtures/ClientTest.h"

TEST_F(ClientTest, TheFirstLevelStandsForATechnology)
{
    Tech tech;
    // Technology 7 has its level 2 first and two rows of level 1; the one with the lower id, 2, is
    // taken.
    for (const auto& [id, technology, level] : {std::tuple(1, 7, 2), {2, 7, 1}, {3, 7, 1}, {4, 8, 1}})
        tech.techInfos[id] = {.id = id, .secondType = technology, .level = level};
    auto config = std::make_unique<ConfigSets>();
    const qvio::Octets bytes = qvio::ToBytes(tech);
    ASSERT_TRUE(config->ParseConfig("tech", {bytes.Data(), bytes.Size()}));
    ConfigSets::Use(std::move(config));
    const auto nodes = TechnologyManager::DefaultNodes();
    EXPECT_EQ(nodes.size(), 2u);
    EXPECT_EQ((*nodes.Get(7))->id, 2);
}
