/*
 * Builds a design, opens it on a stage and lets a test move time and fingers by hand. Time stands
 * still until Frame passes some and runs the loop once; touches go straight to ui::Stage, so what
 * they set off later needs another Frame. The constructor takes over the clock and the screen size
 * before anything is shown, and the destructor clears the scene before it gives the clock back.
 * Diary is a component that records its own life as text.
 */
#pragma once

#include "engine/Clock.h"
#include "engine/Loop.h"
#include "engine/Scene.h"
#include "engine/device/Screen.h"
#include "engine/draw/Window.h"
#include "toolkit/design/Package.h"
#include "toolkit/stage/Host.h"
#include "toolkit/stage/Missing.h"
#include "toolkit/stage/Stage.h"
#include "toolkit/widgets/Builder.h"

#include <gtest/gtest.h>

#include <string>
#include <vector>

using engine::Ref;
using engine::Vector2;
using ui::Builder;
using ui::Event;
using ui::Package;

// A stage of 1920 by 1080 with the clock in hand. Fingers touch it as they touch the screen.
class ToolkitTest : public testing::Test, protected engine::Tracked {
protected:
    ToolkitTest()
    {
        engine::Clock::Take(0);
        engine::Screen::SetSize({1920, 1080});
        ui::Missing::Told().Add(this, [this](const std::string& name) { missing.push_back(name); });
    }
    ~ToolkitTest() override
    {
        // The signal outlives the test, and its listener writes into this object.
        ui::Missing::Told().RemoveAll(this);
        engine::Scene::Clear();
        engine::Clock::Release();
    }
    void TearDown() override
    {
        // A name that was told as missing fails the test, even if all its expectations held.
        for (const std::string& name : missing)
            ADD_FAILURE() << name;
    }

    // Opened over the screen, settled and drawn once.
    template <class T = ui::Container>
    Ref<T> Show(std::string_view design, ui::Host::Space space = ui::Host::Space::Screen)
    {
        const Ref<ui::Container> made = Builder::Build(design);
        // Holds only the host opened last. Earlier ones stay open until the scene is cleared, so a
        // test that needs one later must keep its own copy.
        host = engine::Object::Make("Host")->Add<ui::Host>();
        host->Show(made, space);
        Frame();
        return made.As<T>();
    }

    static void Frame(double seconds = 0.02)
    {
        engine::Clock::Pass(seconds);
        engine::Loop::Frame();
    }

    static Vector2 Middle(const Ref<ui::Node>& node) { return node->ToStage(node->GetSize() * 0.5f); }
    static void Touch(engine::InputEvent::Kind kind, Vector2 place, int finger = 0)
    {
        ui::Stage::Take({.kind = kind, .finger = finger, .place = place});
    }
    static void Tap(const Ref<ui::Node>& node)
    {
        // Asks for the middle again after the frame, as the node may have moved. No frame follows
        // the lift.
        Touch(engine::InputEvent::Kind::TouchBegin, Middle(node));
        Frame();
        Touch(engine::InputEvent::Kind::TouchEnd, Middle(node));
    }
    // From one place to another in some frames, and lifts there.
    static void Drag(Vector2 from, Vector2 to)
    {
        Touch(engine::InputEvent::Kind::TouchBegin, from);
        // The tenth step lands exactly on the goal, after about 0.2 seconds.
        for (int i = 1; i <= 10; i++) {
            Frame();
            Touch(engine::InputEvent::Kind::TouchMove, from + (to - from) * (static_cast<float>(i) / 10));
        }
        Touch(engine::InputEvent::Kind::TouchEnd, to);
    }

    Ref<ui::Host> host;
    std::vector<std::string> missing;
};

// Writes down what the engine does to a script.
class Diary : public engine::Component {
public:
    std::string written;
    // A routine that writes once a frame.
    void Tick()
    {
        // Runs until the component ends it, as the loop has no end of its own.
        StartRoutine([this]() -> engine::Routine {
            for (;;) {
                written += "t";
                co_await engine::NextFrame();
            }
        });
    }

protected:
    void OnCreate() override { written += "create "; }
    void OnEnable() override { written += "enable "; }
    void Start() override { written += "start "; }
    void OnDisable() override { written += "disable "; }
};
