#pragma once

namespace engine {

// Another scene comes with the next frame. For the engine's own use.
bool IsSceneEnding();

}
