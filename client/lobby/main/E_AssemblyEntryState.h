#pragma once

// How far a role is on its way into an assembly battle. The values are pages of "sign".
enum class E_AssemblyEntryState {
    e_notRegistered,
    e_registered,
    e_waittingOpen,
    e_registrationFailed,
    e_battlefieldOpen,
    e_getReward,
};
