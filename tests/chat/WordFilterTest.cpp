/*
 * Checks the word filter on its own, then the name check that takes its phrases from the forbidden
 * phrase table. Each filter case builds a fresh filter from one phrase. The name check is judged
 * by its return value and by the notice it leaves for the player.
 */
#include "client/chat/ForbidenPhaseManager.h"
#include "client/chat/ProfanityFilter.h"
#include "config/tables/settings.h"
#include "tests/fixtures/ClientTest.h"
#include "tests/fixtures/Content.h"

TEST(ProfanityFilterTest, PhrasesAreWholeWords)
{
    // A trailing star covers the rest of the word, while a leading one doesn't reach back to
    // "xabc". A question mark needs exactly one character, so "ac" passes, and a dot is only a
    // dot. Stars are counted by character, not byte: "坏人" becomes two. An empty phrase or a lone
    // star matches nothing.
    const struct {
        const char *phrase, *text, *cleaned;
    } cases[] = {
        {"abc", "ABC", "***"},
        {"abc", "you abc there", "you *** there"},
        {"abc", "xabc abcd", "xabc abcd"},
        {"abc*", "abcdef", "******"},
        {"*abc", "xabc abc", "xabc ***"},
        {"a?c", "abc a-c ac", "*** *** ac"},
        {"坏人", "坏人 大坏人", "** 大坏人"},
        {"a.c", "abc a.c", "abc ***"},
        {"", "anything", "anything"},
        {"*", "anything", "anything"},
    };
    for (const auto& each : cases) {
        const ProfanityFilter filter({each.phrase});
        EXPECT_EQ(filter.CleanTextProfanity(each.text), each.cleaned) << each.phrase;
        // A text has profanity exactly when cleaning changes it.
        EXPECT_EQ(filter.HasProfanity(each.text), std::string(each.text) != each.cleaned) << each.phrase;
    }
    EXPECT_EQ(ProfanityFilter({"abc"}).CleanTextProfanityEmpty("you abc there"), "you  there");
    EXPECT_THROW(ProfanityFilter({"abc"}).HasProfanity(""), std::invalid_argument);
}

TEST_F(ClientTest, NamesAreChecked)
{
    Content::SetRows<TForbiddenPhrase>(
        {{.id = 1, ._phrase = "cheap gold*"}, {.id = 2, ._phrase = "world"}, {.id = 3, ._phrase = ""}});
    const std::string tooLong = "This name is too long.", notLikeThis = "This can't be used. Choose other words.";
    // The width limit is 16 and a Chinese character counts as two: eight fit, nine make 18. A name
    // may contain an exclamation mark but not end with one.
    const std::pair<std::string, std::string> names[] = {
        {"Ann Morgan", ""},
        {"ab!c", ""},
        {"Wow!", notLikeThis},
        {"The World", notLikeThis},
        {"Анна", ""},
        {"abcdefghijklmnopq", tooLong},
        {"坏坏坏坏坏坏坏坏", ""},
        {"坏坏坏坏坏坏坏坏坏", tooLong},
    };
    for (const auto& [name, reason] : names) {
        EXPECT_EQ(ForbidenPhaseManager::CheckHasForbidenPhase(name, true), !reason.empty()) << name;
        EXPECT_EQ(TakeNotice(), reason) << name;
    }
    // An alliance's notice ends as it likes.
    EXPECT_FALSE(ForbidenPhaseManager::CheckHasForbidenPhase("Attack!", false));
    EXPECT_TRUE(ForbidenPhaseManager::CheckHasForbidenPhase("Hello world!", false));
    EXPECT_EQ(TakeNotice(), notLikeThis);
    EXPECT_EQ(ForbidenPhaseManager::LenStr("ab坏"), 4);
    EXPECT_EQ(ForbidenPhaseManager::GetRightString("坏坏坏坏坏坏坏坏坏坏", 16), "坏坏坏坏坏坏坏坏");
    // One forbidden word empties the whole text; "Worldly" is another word and stays.
    EXPECT_EQ(ForbidenPhaseManager::RemoveForbidenPhaseByReplace("Hello World"), "");
    EXPECT_EQ(ForbidenPhaseManager::RemoveForbidenPhaseByReplace("Worldly"), "Worldly");
}
