/*
 * Works out the level that a sum of experience reaches, from a table with one row a level. Missing
 * rows count as 0 points and 0 experience.
 */
#include "client/battle/affairs/StudyPreview.h"

#include "client/core/ConfigSets.h"
#include "config/tables/officer.h"

#include <algorithm>

static const qv::LeaderShipPointLevel* Find(int32_t level)
{
    return Config<qv::TLeaderShipPointLevel>().Get(level);
}

int32_t StudyPreview::TopLevel()
{
    // Levels count from 0, so five rows make 4 the top.
    return static_cast<int32_t>(Config<qv::TLeaderShipPointLevel>()._data.size()) - 1;
}

int32_t StudyPreview::PointsOf(int32_t level)
{
    const auto* row = Find(level);
    return row ? row->lSP : 0;
}

int32_t StudyPreview::ExpOf(int32_t level)
{
    const auto* row = Find(level);
    return row ? row->exp : 0;
}

StudyPreview StudyPreview::Of(int32_t level, int64_t exp)
{
    StudyPreview preview{level, std::max<int64_t>(exp, 0)};
    const int32_t top = TopLevel();
    // With 100 and 200 to fill levels 0 and 1, both below the top, 250 ends in level 1 with 150
    // left; exactly 100 stays in level 0, full.
    while (preview.level < top && preview.exp > ExpOf(preview.level))
        preview.exp -= ExpOf(preview.level++);
    // What comes on top of it is lost.
    if (preview.level == top && level < top) preview.exp = ExpOf(top - 1);
    return preview;
}
