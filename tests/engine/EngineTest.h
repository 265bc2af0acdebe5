/*
 * Sets up and checks what engine tests share: a clock taken at 0 that Frame moves on, and a list
 * of logged errors that must be empty at the end. A fixture with its own SetUp has to call this
 * one.
 */
#pragma once

#include "engine/Clock.h"
#include "engine/Log.h"
#include "engine/Loop.h"
#include "engine/Scene.h"

#include <gmock/gmock.h>

#include <string>
#include <vector>

using namespace engine;
using testing::ElementsAre;
using testing::IsEmpty;

using Lines = std::vector<std::string>;

// An empty scene, with the clock in hand. A failure that no test has asked for fails it.
class EngineTest : public testing::Test {
protected:
    void SetUp() override
    {
        Clock::Take(0);
        listener = engine::Log::Listen([this](std::string_view message, std::string_view, LogLevel level) {
            if (level >= LogLevel::Error) failures.emplace_back(message);
        });
    }
    void TearDown() override
    {
        // Clearing while still listening catches errors from components being destroyed.
        Scene::Clear();
        engine::Log::Unlisten(listener);
        EXPECT_THAT(failures, IsEmpty());
    }

    static void Frame(double seconds = 0.02)
    {
        Clock::Pass(seconds);
        Loop::Frame();
    }
    static void Frames(double seconds)
    {
        // The added half rounds to whole steps: 0.5 seconds are 25 frames.
        for (int i = 0; i < int(seconds / 0.02 + 0.5); i++)
            Frame();
    }
    Lines TakeFailures() { return std::exchange(failures, {}); }

private:
    int listener = 0;
    Lines failures;
};
