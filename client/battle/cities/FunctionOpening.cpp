#include "client/battle/cities/FunctionOpening.h"

#include "client/core/loading/ResourceLoader.h"
#include "config/tables/Lists.h"
#include "config/tables/settings.h"

int32_t FunctionOpening::LevelOf(Function function)
{
    const auto* row = ResourceLoader::GetConfig<TFunctionOpenLimit>().Get(function);
    return row ? config::ReadInt(row->value()).value_or(0) : 0;
}
