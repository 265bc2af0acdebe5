#pragma once

#include <cstdint>
#include <string>

// The makers' help desk is a service of the platform. This plain form does nothing; a build that has a desk derives
// from it.
class HelpManager {
public:
    virtual ~HelpManager() = default;
    static HelpManager& Instance();
    // None takes it away again.
    static void Set(HelpManager* desk);

    virtual bool IsInit() const { return false; }
    // After each login.
    virtual void Init() {}
    // One answer, or the start page without an id.
    virtual void ShowFAQs(const std::string& id) { (void)id; }
    virtual void ShowContactUs() {}
    // Answers that the player has not read yet.
    virtual int32_t NewMessageCount() const { return 0; }
};
