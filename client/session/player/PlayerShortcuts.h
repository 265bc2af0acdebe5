#pragma once

#include <cstdint>
#include <string>

// What windows of both scenes ask about the player. More of it stands in PlayerState.h.
namespace GameUtils {

// The player's alliance: the battle's in a battle, else the lobby's. 0 for none.
int64_t GangId();
inline bool HaveGang()
{
    return GangId() > 0;
}
// The window of the player's alliance in this scene; without one, how to come into one.
void OpenGangManagePanel();
// The address of an alliance's badge. A flag for one whose picture is missing, and for no alliance.
std::string BadgeIcon(const std::string& badge);
// The battle's money in a battle, else the lobby's.
int32_t Money();
// Before the servers tell, after a purchase.
void SetGemNum(int32_t count);
void SetCrystalNum(int32_t count);
// The main screen of the battle, or of the lobby.
void ShowMainUI(bool isShow);
void ShowBlur(bool isShow);
constexpr float BLUR_SIZE = 0.2f;
// Of a GangDuty: whether it may set marks for the alliance.
bool CanChangeGangMarking(int32_t duty);
// The device has reported the width of its notch, in pixels.
void SetCutountMode(const std::string& message);

}
