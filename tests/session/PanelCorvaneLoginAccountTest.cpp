/*
 * Plays a login by e-mail against a channel that stands in for the real service. The fixture
 * registers that channel and selects it in the config before it opens the panel; the tests then
 * type into the panel, click, and look at what reached the channel or the lobby. The channel
 * answers within the call, so its results are there as soon as a click returns.
 */
#include "client/session/login/PanelCorvaneLoginAccount.h"
#include "client/core/CommonConfig.h"
#include "client/session/login/AccountManager.h"
#include "client/session/login/ICorvaneChannel.h"
#include "engine/device/Preferences.h"
#include "engine/files/Files.h"
#include "tests/fixtures/ClientTest.h"
#include "tools/folders/Folders.h"

#include <gmock/gmock.h>

namespace {

// Knows "ann@example.com" with the password "secret", and lets her in once she has confirmed the address.
class Service : public Component, public IAccountChannel, public ICorvaneChannel {
public:
    // These are static because the client makes the component itself and the tests hold no
    // instance of it. They outlive a test, so whatever a test relies on must be set anew.
    static inline bool isVerified = false;
    static inline std::string registered, mailed;

    void Init(Done done) override { done(true, {}); }
    void Login(LoggedIn done) override { done(false, {}, {}); }
    void LoginOut(Done done) override { done(true, {}); }
    void ExitGame(Done done) override { done(true, {}); }

    void RegisterEmail(const std::string& email, const std::string& password, const std::string&,
                       Answered done) override
    {
        // Address and password are kept in one string, so that one comparison covers both.
        registered = email + " " + password;
        done(true, {}, {});
    }
    void LoginByEmail(const std::string& email, const std::string& password, Answered done) override
    {
        // The password is checked before the confirmation: a wrong one gives 20005 even for an
        // address that still waits, and only a right one can give -1, which leads to the page
        // about the link.
        if (email != "ann@example.com" || password != "secret") return done(false, "20005", {});
        isVerified ? done(true, "Ann", "XID@7") : done(false, "-1", {});
    }
    void ForgetPwd() override {}
    void ReSendMail(const std::string& email, std::function<void(bool)> done) override
    {
        mailed = email;
        done(true);
    }
};

class PanelCorvaneLoginAccountTest : public ClientTest {
protected:
    PanelCorvaneLoginAccountTest()
    {
        ComponentClass::Of<Service>().Register("CorvaneAccountChannel", {});
        // The built-in config stays whole, and only the line for the channel is added to it.
        const std::string config = *Files::Read(InSource("content/builtin/config.txt"));
        CommonConfig::Use(config + "\nstoreChannel:corvane");
        Service::isVerified = false;
        panel = Open<PanelCorvaneLoginAccount>();
    }
    void LogIn(const std::string& password)
    {
        panel->Email->SetText("ann@example.com");
        panel->Password->SetText(password);
        Click(panel, "OnLoginClick");
        Settle();
    }

    Ref<PanelCorvaneLoginAccount> panel;
};

}

TEST_F(PanelCorvaneLoginAccountTest, APlayerGetsInOnceTheAddressIsConfirmed)
{
    LogIn("wrong");
    EXPECT_THAT(Text(panel->Panel), testing::Not(testing::HasSubstr("We have sent you a link")));
    LogIn("secret");
    EXPECT_THAT(Text(panel->Panel), testing::HasSubstr("We have sent you a link"));
    Picture("PanelCorvaneLoginAccount-verify.png");
    Click(panel, "OnVerifiedClick");
    // The same address and password now succeed, so the confirmation alone makes the difference.
    Service::isVerified = true;
    LogIn("secret");
    // The reference turns false once the panel is gone, which is how a finished login shows here.
    EXPECT_FALSE(panel);
    EXPECT_EQ(server.Last<AuthReq>()->_xid, "XID@7");
    EXPECT_EQ(server.Last<AuthReq>()->type, 8);
    EXPECT_EQ(AccountManager::NickName, "Ann");
    EXPECT_EQ(Secrets::Get("Password"), "") << "the player has not asked to keep it";
}

// The page for the login, which comes back, shows the account that was used here before.
TEST_F(PanelCorvaneLoginAccountTest, TheLinkIsSentAgainToTheAddressThatWaitsForIt)
{
    LogIn("secret");
    Click(panel, "OnResendMailClick");
    EXPECT_EQ(Service::mailed, "ann@example.com");
    // Page 1 of the controller is the one for a new account. Its address must replace the one from
    // the login before, or the second mail would go to ann again.
    panel->Panel->GetController("state")->SetSelectedIndex(1);
    panel->Email->SetText("bo@example.com");
    panel->Password->SetText("secret");
    panel->RePassword->SetText("secret");
    Click(panel, "PrivateToggle");
    Click(panel, "OnLoginClick");
    Click(panel, "OnResendMailClick");
    EXPECT_EQ(Service::mailed, "bo@example.com");
}

TEST_F(PanelCorvaneLoginAccountTest, OnlyAFittingPasswordOpensAnAccount)
{
    panel->Panel->GetController("state")->SetSelectedIndex(1);
    Settle();
    // Tells whether one attempt reached the service with just these values. A refused attempt
    // leaves the cleared string empty and so compares unequal.
    const auto registers = [&](const std::string& password, const std::string& again) {
        Service::registered.clear();
        // An attempt that succeeds leads away from the form, so each one starts by putting the
        // page and the popup back.
        panel->Panel->GetController("state")->SetSelectedIndex(1);
        panel->Panel->GetController("popUp_show")->SetSelectedIndex(0);
        panel->Email->SetText("bo@example.com");
        panel->Password->SetText(password);
        panel->RePassword->SetText(again);
        Click(panel, "OnLoginClick");
        return Service::registered == "bo@example.com " + password;
    };
    EXPECT_FALSE(registers("secret", "secret")) << "nobody opens one without agreeing to the terms";
    // The consent is given once and holds for all the attempts below.
    Click(panel, "PrivateToggle");
    // The limits are 6 and 18 characters, both included: 5 and 19 are refused. The repetition must
    // match in case too.
    EXPECT_FALSE(registers("secre", "secre"));
    EXPECT_TRUE(registers("secret", "secret"));
    EXPECT_TRUE(registers(std::string(18, 'a'), std::string(18, 'a')));
    EXPECT_FALSE(registers(std::string(19, 'a'), std::string(19, 'a')));
    EXPECT_FALSE(registers("secret", "Secret"));
    EXPECT_EQ(Preferences::GetText("CorvaneEmail"), "") << "what is typed for a new account is not kept as the old one";
}
