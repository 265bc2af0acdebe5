#pragma once

#include "client/names.h"
#include "protocol/messages/lobby/log.h"
#include "protocol/messages/ls/login_log.h"
#include "toolkit/design/Format.h"

#include <string>
#include <utility>
#include <vector>

// An event in words: a template names the texts, and the event's values take the places of their keys in them. Events
// of a battle and of the lobby's alliances are told alike.
class LogText {
public:
    LogText() = default;
    explicit LogText(const qv::Log& log) : LogText(log.template_, log.paramMap) {}
    explicit LogText(const LobbyLog& log) : LogText(log.template_, log.paramMap) {}

    int32_t Template() const { return template_; }

    // A text key, or a text with places: "{0} has taken {1}". Values that are several texts keep the | between them.
    std::string Resolve(const std::string& text) const;
    // The same for rich text: no value brings marks along.
    ui::Marked ResolveMarked(const std::string& text) const { return {Fill(text, true)}; }
    // One that consists of several, cut at each |.
    std::vector<ui::Marked> ResolveCells(const std::string& text) const;

private:
    template <class Properties>
    LogText(int32_t template_, const Properties& properties) : template_(template_)
    {
        for (const auto& property : properties)
            _values.emplace_back(property->_key, property->value());
    }
    std::string Fill(const std::string& text, bool isMarked) const;

    int32_t template_ = 0;
    std::vector<std::pair<std::string, std::string>> _values;
};
