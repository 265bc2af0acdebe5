/*
 * Current and Set share one Provided slot, which falls back to a NoShell.
 */
#include "client/core/Shell.h"

#include "client/core/NoShell.h"
#include "client/core/Provided.h"

Shell& Shell::Current()
{
    return Provided<Shell, NoShell>::Get();
}

void Shell::Set(Shell* shell)
{
    Provided<Shell, NoShell>::Set(shell);
}
