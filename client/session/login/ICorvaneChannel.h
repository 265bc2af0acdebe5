#pragma once

#include <functional>
#include <string>

// The makers' own accounts, which players open with an e-mail address. An account channel that offers them is one of
// these too. Each call answers once.
class ICorvaneChannel {
public:
    virtual ~ICorvaneChannel() = default;

    // After a success the name and the account id; else a code, or nothing.
    using Answered = std::function<void(bool success, const std::string& first, const std::string& second)>;

    virtual void RegisterEmail(const std::string& email, const std::string& password, const std::string& rePassword,
                               Answered done) = 0;
    virtual void LoginByEmail(const std::string& email, const std::string& password, Answered done) = 0;
    virtual void ForgetPwd() = 0;
    virtual void ReSendMail(const std::string& email, std::function<void(bool success)> done) = 0;
};
