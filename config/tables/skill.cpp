#include "config/tables/skill.h"

namespace qv {

std::string AudioEffectCmd::Clip(int32_t command) const
{
    if (command == CMD_SELECT) return cmdSelect();
    const qvio::Field* clip = TYPE.Find("cmd" + std::to_string(command));
    return clip ? *static_cast<const std::string*>(clip->In(this)) : "";
}

}
