#pragma once

#include <cstdint>

// A gift bag that the lobby offers to the role, and until when.
class LobbyGiftInfo {
public:
    LobbyGiftInfo(int32_t id, int64_t endTime);

    int32_t Id() const { return _id; }
    int64_t EndTime() const { return _endTime; } // server time in milliseconds
    bool GetIsActive() const { return GetLeftTime() > 0; }
    // Milliseconds; below 0 once it has ended.
    int64_t GetLeftTime() const;
    // It is offered for so long that its end means nothing.
    bool IsForeverLibao() const { return _isForeverLibao; }

private:
    int32_t _id;
    int64_t _endTime;
    bool _isForeverLibao = false;
};
