/*
 * Collects steps as they are registered and runs them in that order on each call of Run.
 */
#include "client/session/player/AfterLogin.h"

#include "engine/object/Step.h"

#include <vector>

static std::vector<std::function<void()>>& Steps()
{
    // Built on first use, because static AfterLogin objects in other files may register before
    // this file's own statics exist.
    static std::vector<std::function<void()>> steps;
    return steps;
}

AfterLogin::AfterLogin(std::function<void()> step)
{
    Steps().push_back(std::move(step));
}

void AfterLogin::Run()
{
    for (const auto& step : Steps())
        engine::RunStep(step);
}
