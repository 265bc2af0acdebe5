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
    // False while another one is out.
    bool Send(const std::string& command, Answered answered);
    // "3/8" while something is asked.
    std::string Progress() const;

protected:
    void OnCreate() override;

private:
    void Ask(const std::string& command, int32_t next);
    template <class Piece>
    void Take(const Piece& piece);
    void OnLobbyDataQueryRep(const LobbyDataQueryRep::Data& piece);
    void OnLogicDataQueryRep(const LogicDataQueryRep::Data& piece) { Take(piece); }
    void Finish();
    void Clear();
    void WaitForMore();

    Answered _answered;       // none when nothing is asked
    std::string _bytes;       // of all pieces
    std::vector<bool> _there; // for each piece
    Timer _patience;
};
