/*
 * Finds a command's audio clip through the row's type description, by a column name such as
 * "cmd3"; an unknown column counts like "0", which means no clip.
 */
#include "config/tables/skill.h"

namespace qv {

std::string AudioEffectCmd::Clip(int32_t command) const
{
    constexpr const char* None = "0";
    const qvio::Field* column = TYPE.Find("cmd" + std::to_string(command));
    const std::string clip = command == CMD_SELECT ? cmdSelect()
                             : column              ? *static_cast<const std::string*>(column->In(this))
                                                   : None;
    return clip == None ? "" : clip;
}

}
