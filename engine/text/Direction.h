#pragma once

namespace engine {

// For a client in a language that is written so: texts run from right to left even when they begin with a foreign name.
// Texts without any letter of such a language stay as they are.
void SetRightToLeft(bool rightToLeft);

}
