/*
 * Checks the reuse in the object pool and in the pooled lists built for short use: what order
 * things come back in, how many are kept and what is cleared.
 */
#include "client/battle/objects/MyListPool.h"

#include <gtest/gtest.h>

TEST(Pools, WhatCameBackLastGoesOutFirst)
{
    std::string told;
    MyObjectPool<int> pool([&](int&) { told += "+"; }, [&](int&) { told += "-"; }, 2);
    const auto a = pool.Get(), b = pool.Get(), c = pool.Get();
    EXPECT_EQ(pool.countActive(), 3);
    pool.Release(a);
    pool.Release(b);
    pool.Release(c); // one too many to keep
    EXPECT_EQ(told, "+++---");
    EXPECT_EQ(pool.countInactive(), 2);
    EXPECT_EQ(pool.countRelease(), 1);
    EXPECT_EQ(pool.countActive(), 0);
    pool.Release(b); // a second time: nobody is to share it
    EXPECT_EQ(pool.Get(), b);
    EXPECT_EQ(pool.Get(), a);
    // The total still counts c, although the pool did not keep it.
    EXPECT_EQ(pool.countAll(), 3);
}

TEST(Pools, ListsComeBackEmptyWithTheirMemory)
{
    const std::vector<int64_t>* first = nullptr;
    {
        PooledList<int64_t> list, other;
        EXPECT_NE(&*list, &*other) << "each caller has its own";
        list->assign(100, 7);
        first = &*list;
    }
    PooledList<int64_t> again;
    // Locals are destroyed in reverse order, so list went back after other and is the next to be
    // handed out.
    EXPECT_EQ(&*again, first);
    EXPECT_TRUE(again->empty());
    EXPECT_GE(again->capacity(), 100u);
}
