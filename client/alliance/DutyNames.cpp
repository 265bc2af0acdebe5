/*
 * Turns a duty into its text key and into the localized text, with ERROR for a duty out of range.
 */
#include "client/alliance/DutyNames.h"

#include "client/core/texts/Localization.h"
#include "protocol/messages/lobby/gang.h"

const char* DutyNames::GetDutyKey(int32_t duty)
{
    // Must follow the order of GangDuty, because the distance from Chief is the index.
    constexpr const char* Names[] = {"GANG_CHIEF", "GANG_DEPUTYCHIEF", "GANG_OFFICIAL", "GANG_ELITE",
                                     "GANG_NORMAL_MENBER"};
    return duty < GangDuty::Chief || duty > GangDuty::Member ? nullptr : Names[duty - GangDuty::Chief];
}

std::string DutyNames::GetDutyName(int32_t duty)
{
    const char* key = GetDutyKey(duty);
    return key ? Localization::Get(key) : "ERROR";
}
