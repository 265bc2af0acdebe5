#pragma once

#include <sys/types.h>

// As fork, but the copy reads its files for itself: with fork alone it would read on where the other has stopped.
pid_t CopyProcess();
