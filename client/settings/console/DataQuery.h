#pragma once

#include "client/names.h"
#include "engine/object/Component.h"
#include "protocol/messages/lobby/debug.h"
#include "protocol/messages/ls/debug.h"

#include <functional>
#include <string>
#include <vector>

// Asks the server of the scene for its data: one command at a time. The answer is a packed text that comes in pieces.
class DataQuery : public Component {
public:
    using Answered = std::function<void(const std::string& text)>;
    // Nothing while another one is out.
    void Send(const std::string& command, Answered answered);
    bool IsAsking() const { return bool(_answered); }
    // "total:4096, 3/8": the bytes, and the pieces that have come.
    std::string Progress() const;
    // Forgets what was asked.
    void Clear();

protected:
    void OnCreate() override;

private:
    void Ask(const std::string& command, int32_t next);
    template <class Piece>
    void Take(const Piece& piece);
    void OnLobbyDataQueryRep(const LobbyDataQueryRep::Data& piece);
    void OnLogicDataQueryRep(const LogicDataQueryRep::Data& piece) { Take(piece); }
    void Finish();

    Answered _answered;       // none when nothing is asked
    std::string _bytes;       // of all pieces
    std::vector<bool> _there; // for each piece
};
