// How rich a picture the device gets.
#include "client/core/Shell.h"
#include "client/core/loading/ResourceLoader.h"
#include "engine/device/Preferences.h"
#include "engine/model/Quality.h"

// Asking also applies the answer to Quality. The first call lets the device decide and keeps that,
// so later calls no longer depend on the device.
bool ResourceLoader::IsHD()
{
    static constexpr const char* Kept = "hdFlag";
    const int64_t kept = Preferences::GetInt(Kept, -1);
    const bool isHD = kept == -1 ? Shell::Current().IsStrongDevice() : kept == 1;
    if (kept == -1) SetIsHD(isHD);
    Quality::Choose(isHD ? 5 : 2);
    return isHD;
}

// Stored as 1 or 0, which leaves -1 to mean that nothing was chosen.
void ResourceLoader::SetIsHD(bool hd)
{
    Preferences::SetInt("hdFlag", hd);
}
