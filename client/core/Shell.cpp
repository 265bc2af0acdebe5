#include "client/core/Shell.h"

#include "client/core/NoShell.h"

static NoShell none;
static Shell* current = &none;

Shell& Shell::Current()
{
    return *current;
}

void Shell::Set(Shell* shell)
{
    current = shell ? shell : &none;
}
