/*
 * Logs the exception that is being handled, and runs the last steps of what was destroyed once the
 * outermost step ends.
 */
#include "engine/object/Step.h"

#include "engine/Log.h"
#include "engine/object/Lifecycle.h"

#include <exception>

namespace engine {

int Step::depth = 0;
bool Step::waiting = false;

void Step::LogFailure()
{
    try {
        // Throws the current exception again to learn its type; with none at hand this ends the
        // program.
        throw;
    } catch (const std::exception& failure) {
        Log::Write(LogLevel::Exception, failure.what());
    } catch (...) {
        Log::Write(LogLevel::Exception, "an unknown failure");
    }
}

void Step::RunLastSteps()
{
    // Steps inside these are not the outermost ones.
    depth++;
    Lifecycle::RunLastSteps();
    depth--;
    waiting = false;
}

}
