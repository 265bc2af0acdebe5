#pragma once

#include <cstdint>
#include <string>

// The bar of the loading screen.
class ILoadingProgressBar {
public:
    virtual ~ILoadingProgressBar() = default;

    // From zero.
    virtual void ShowProgress() = 0;
    virtual void SetPercentLimit(float percent) = 0; // 0 to 1
    // Changing tips, while something takes long.
    virtual void Begin(int32_t nSteps) = 0;
    virtual void Label(const std::string& message) = 0;
    virtual void ShowLogo() = 0;
    virtual void HideProgress() = 0;
};
