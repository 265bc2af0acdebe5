/*
 * Checks what runs over time: routines, timers, the clock and tweens. A worker component writes
 * down each step it reaches; the tests move time on by frames and take the list, which shows both
 * what ran and in which order. Much of it is about ends: a routine can be stopped, hidden with its
 * object, fail or lose its owner, and nothing after its current wait may run then.
 */
#include "tests/engine/EngineTest.h"

#include "engine/object/Step.h"
#include "engine/object/Tween.h"

#include <stdexcept>

namespace {

class Worker : public Component {
public:
    using Component::After;
    using Component::Every;
    using Component::StartRoutine;
    using Component::StopRoutines;

    Lines done;
    bool open = false;
    Routine routine;

    Routine Count(int to)
    {
        // A string this long lives on the heap, so the routine's frame owns memory that has to be
        // freed even if the routine never reaches its end. Its first two letters give the entries
        // \"a 1\", \"a 2\" and so on.
        const std::string name = "a name that is too long to be stored in place ";
        for (int i = 1; i <= to; i++) {
            done.push_back(name.substr(0, 2) + std::to_string(i));
            co_await NextFrame();
        }
    }
    Routine Shift()
    {
        done.push_back("begin");
        co_await Seconds(1);
        done.push_back("second");
        co_await engine::Frames(3);
        done.push_back("frames");
        co_await Until([this] { return open; });
        done.push_back("open");
        co_await Count(2);
        done.push_back("end");
    }
    Routine Quit()
    {
        // Stopping from inside can't cut the running code short: the next line still runs, and the
        // routine ends at the co_await after it. Count(0) has nothing to wait for, but even so
        // nothing after it is reached.
        routine.Stop();
        done.push_back("runs on");
        co_await Count(0);
        done.push_back("too far");
    }
    Routine Fail()
    {
        co_await NextFrame();
        throw std::runtime_error("tired");
    }
    Routine Rely()
    {
        // The failure is reported by itself and not thrown on into the routine that waits, which
        // carries on as if the other had ended.
        co_await Fail();
        done.push_back("goes on");
    }
};

class TimeTest : public EngineTest {
protected:
    void SetUp() override
    {
        EngineTest::SetUp();
        worker = Object::Make("worker")->Add<Worker>();
    }
    // Leaves an empty list behind, so each check sees only what came since the last one.
    Lines TakeDone() { return std::exchange(worker->done, {}); }
    Ref<Worker> worker;
};

TEST_F(TimeTest, ARoutineWaitsForWhatItSays)
{
    worker->StartRoutine(worker->Shift());
    EXPECT_EQ(TakeDone(), Lines{"begin"});
    Frames(0.98);
    EXPECT_EQ(TakeDone(), Lines{});
    Frame();
    EXPECT_EQ(TakeDone(), Lines{"second"});
    Frame();
    Frame();
    EXPECT_EQ(TakeDone(), Lines{});
    Frame();
    EXPECT_EQ(TakeDone(), Lines{"frames"});
    Frame();
    worker->open = true;
    Frame();
    // Count runs up to its first wait within the same frame in which the condition came true.
    // Likewise \"end\" follows in the frame in which Count finishes, with no frame lost between
    // them.
    EXPECT_EQ(TakeDone(), (Lines{"open", "a 1"}));
    Frame();
    Frame();
    EXPECT_EQ(TakeDone(), (Lines{"a 2", "end"}));
}

TEST_F(TimeTest, AHiddenRoutineEndsAndGoesOnWhereItStood)
{
    Routine routine = worker->Count(9);
    // Calling the method only makes the routine; nothing runs until it is started.
    EXPECT_EQ(TakeDone(), Lines{});
    worker->StartRoutine(routine);
    Frame();
    worker->Owner().SetActive(false);
    // Showing the object again doesn't take the routine up, so the next frame adds nothing. Only a
    // new start does, and it goes on at 3 rather than at 1.
    worker->Owner().SetActive(true);
    Frame();
    EXPECT_EQ(TakeDone(), (Lines{"a 1", "a 2"}));
    worker->StartRoutine(routine);
    // The second start finds the routine running and must not push it a step further.
    worker->StartRoutine(routine);
    EXPECT_EQ(TakeDone(), Lines{"a 3"});
}

TEST_F(TimeTest, ARoutineThatStopsItselfRunsToItsNextWait)
{
    // Kept in the worker first, so that Quit can find and stop the very routine it is running in.
    worker->routine = worker->Quit();
    worker->StartRoutine(worker->routine);
    Frame();
    EXPECT_EQ(TakeDone(), Lines{"runs on"});
}

TEST_F(TimeTest, ARoutineMayDestroyItsOwner)
{
    // The lambda itself is handed over, not the routine it makes: a coroutine refers to its
    // captures inside the lambda object, which therefore has to live as long as the routine.
    worker->StartRoutine([this]() -> Routine {
        co_await NextFrame();
        worker->Owner().DestroyNow();
        worker->done.push_back("late");
        co_await NextFrame();
        ADD_FAILURE() << "it outlives its owner";
    });
    Frame();
    Frame();
    EXPECT_FALSE(worker);
}

TEST_F(TimeTest, AFailedRoutineIsOver)
{
    worker->StartRoutine(worker->Rely());
    Frame();
    EXPECT_EQ(TakeDone(), Lines{"goes on"});
    EXPECT_EQ(TakeFailures(), Lines{"tired"});
}

TEST_F(TimeTest, WaitingForAStoppedRoutineIsWaitingOn)
{
    Routine box = worker->Count(9);
    worker->StartRoutine([this, box]() -> Routine {
        co_await box;
        worker->done.push_back("past the box");
    });
    // A stopped routine isn't a finished one, so whoever waits for it must not go on.
    box.Stop();
    Frames(1);
    EXPECT_EQ(TakeDone(), Lines{"a 1"});
}

TEST_F(TimeTest, AMethodEndsWithItsComponentWhoeverRunsIt)
{
    const Ref<Worker> other = Object::Make("other")->Add<Worker>();
    other->StartRoutine([this, other]() -> Routine {
        // This routine is run by the other worker but uses the data of this one. It may run on
        // while its own component is hidden, but not once that is destroyed.
        co_await worker->Count(9);
        other->done.push_back("too far");
    });
    const Routine counting = worker->Count(9);
    other->StartRoutine(counting);
    worker->Owner().SetActive(false);
    Frame();
    // Both counts start at once and then take one step in the frame after hiding, since their
    // runner is still active.
    EXPECT_EQ(TakeDone(), (Lines{"a 1", "a 1", "a 2", "a 2"}));
    worker->Owner().Destroy();
    Frames(0.1);
    EXPECT_TRUE(other->done.empty());
    EXPECT_FALSE(counting.IsRunning());
    // Starting a routine whose component is gone has to pass quietly.
    other->StartRoutine(counting);
}

TEST_F(TimeTest, WhoIsGoneWaitsForNothing)
{
    // This lambda may be called on the spot: it captures nothing, and its parameter is copied into
    // the routine's frame.
    const Routine last = [](Ref<Worker> worker) -> Routine {
        co_await NextFrame();
        worker->Owner().Destroy();
    }(worker);
    worker->StartRoutine([this, last]() -> Routine {
        co_await last;
        ADD_FAILURE() << "it outlives its owner";
    });
    last.Stop();
    // As inside a handler, after which the last steps come.
    RunStep([&] { worker->StartRoutine(last); });
    EXPECT_TRUE(last.IsDone());
    EXPECT_FALSE(worker);
}

TEST_F(TimeTest, TimersKeepTheirBeatAndEndWithTheirOwner)
{
    const auto write = [this](const char* what) { return [this, what] { worker->done.push_back(what); }; };
    // First after 0.1, then each 0.5: at 0.1, 0.6 and 1.1. The two calls due at 1 fall between the
    // last two ticks and keep the order they were made in.
    Timer every = worker->Every(0.1, 0.5, write("tick"));
    worker->After(1, write("once"));
    worker->After(1, write("again"));
    Timer never = worker->After(1, write("never"));
    never.Stop();
    // Timers go on while their object is hidden, unlike routines.
    worker->Owner().SetActive(false);
    Frames(1.2);
    EXPECT_EQ(TakeDone(), (Lines{"tick", "tick", "once", "again", "tick"}));
    // A long frame calls once.
    Frame(60);
    EXPECT_EQ(TakeDone(), Lines{"tick"});
    worker->Owner().DestroyAfter(0.1);
    Frames(0.2);
    EXPECT_FALSE(worker);
    EXPECT_FALSE(every.IsRunning());
}

TEST_F(TimeTest, ScaledTimeStandsStillAndRealTimeRuns)
{
    worker->After(0.1, [this] { worker->done.push_back("late"); });
    Clock::SetScale(0);
    Frames(1);
    EXPECT_EQ(Clock::Now(), 0);
    EXPECT_NEAR(Clock::RealNow(), 1, 1e-9);
    EXPECT_EQ(Clock::DeviceTime(), 1000);
    EXPECT_EQ(TakeDone(), Lines{});
}

TEST_F(TimeTest, ATweenReplacesTheOneBefore)
{
    float alpha = 0;
    int ends = 0;
    const auto set = [&](float value) { alpha = value; };
    const auto run = [&](float from, float to) { return Tween::Run(worker.Get(), "alpha", from, to, 1, set); };
    run(0, 100).OnEnd([&] { ends += 100; });
    // Same owner and same name, so this takes the place of the run before, whose end is never
    // called: ends stays 1 and not 101. Halfway, QuadIn gives 8 * 0.5 * 0.5 = 2.
    run(0, 8).SetEase(Ease::QuadIn).OnEnd([&] { ends++; });
    Frames(0.5);
    EXPECT_NEAR(alpha, 2, 1e-4);
    Frames(0.6);
    EXPECT_EQ(alpha, 8);
    EXPECT_EQ(ends, 1);

    Tween back = run(0, 1).SetEase(Ease::Linear).ThereAndBack();
    // One second there and half of the way back leaves 0.5.
    Frames(1.5);
    EXPECT_NEAR(alpha, 0.5, 1e-4);
    back.Endless();
    // 2.75 seconds in all are one full round of 2 and 0.75 of the next way up.
    Frames(1.25);
    EXPECT_NEAR(alpha, 0.75, 0.02);
}

}
