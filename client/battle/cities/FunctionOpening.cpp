/*
 * Reads an opening level from the table; a missing row or unreadable value gives 0.
 */
#include "client/battle/cities/FunctionOpening.h"

#include "client/core/ConfigSets.h"
#include "config/tables/Lists.h"
#include "config/tables/settings.h"

int32_t FunctionOpening::LevelOf(Function function)
{
    const auto* row = Config<TFunctionOpenLimit>().Get(function);
    return row ? config::ReadInt(row->value()).value_or(0) : 0;
}
