#pragma once

// For a button whose window the client doesn't have yet.
void ShowNotOpenYet();
