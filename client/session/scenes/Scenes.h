#pragma once

// The client's three scenes: the start, the lobby and the battlefield.
class Scenes {
public:
    static constexpr const char* Start = "logo";
    static constexpr const char* Lobby = "ChooseServer";
    static constexpr const char* Battle = "Fen55";

    // Before the first one is loaded.
    static void Define();
};
