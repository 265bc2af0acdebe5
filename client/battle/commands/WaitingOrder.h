#pragma once

#include "client/battle/commands/Order.h"
#include "protocol/messages/ls/common.h"

// An order that the server answers. It runs until the answer is there, or for five seconds; meanwhile the waiting
// indicator shows.
class WaitingOrder : public Order {
protected:
    void OnCreate() override;

    bool IsWaiting() const { return limit.IsRunning(); }
    // The order may be given again meanwhile: the first answer ends the wait.
    void BeginWaiting();
    void EndWaiting();
    // The same with what the player is told: why not, or the text of the key.
    void EndWaiting(int32_t result, const char* done);

    virtual int32_t Request() const = 0; // its type id
    virtual void HasFailed() {}

private:
    void OnRequestRes(const RequestRes::Data& result);

    Timer limit;
};
