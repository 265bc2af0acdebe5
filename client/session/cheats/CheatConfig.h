#pragma once

#include <functional>
#include <string>

// Codes that developers type in a battle, and that no server sees. The build knows them by their digests.
class CheatConfig {
public:
    static CheatConfig& Instance();

    // False for any other text.
    bool SetCheatCode(const std::string& code);

    bool BOpenAllView() const { return _bOpenAllView; }
    void SetBOpenAllView(bool isOpen) { _bOpenAllView = isOpen; }
    std::function<void()> RefreshSituationMap = [] {}; // a battle knows how

private:
    bool _bOpenAllView = false;
};
