#pragma once

#include "engine/object/Object.h"

// What is known of a battle, subject by subject: missions, marks, offers, the nuclear city. It begins and ends with the
// battle, so that nothing is lost that comes before the battle's screen.
void AddBattleManagers(engine::Object& battle);
