#pragma once

#include "client/core/ConfigSets.h"
#include "client/ui/panels/SkeinPanel.h"
#include "toolkit/widgets/Loader.h"
#include "toolkit/widgets/Text.h"

#include <algorithm>

// Base of the tutorial's dialogues: somebody speaks, line after line; a tap shows the next.
class StoryDialogue : public SkeinPanel {
public:
    Ref<ui::Loader> LeftIcon;
    Ref<ui::Text> RoleNameText;
    Ref<ui::Text> ContentText;
    void OnNextClick(ui::Event& event);

protected:
    void UpdateView() override { ShowDialogue(0); }
    // False after the last line.
    virtual bool ShowDialogue(size_t line) = 0;
    void ShowSpeaker(const std::string& portrait, const std::string& name, const std::string& text);

    // The rows of a dialogue in their order.
    template <class Table>
    static auto FindLines(int32_t id)
    {
        const auto& rows = Config<Table>()._data;
        std::vector<decltype(rows.data())> lines;
        for (const auto& row : rows)
            if (row.id == id) lines.push_back(&row);
        std::ranges::stable_sort(lines, {}, [](const auto* row) { return row->subStepId; });
        return lines;
    }

    std::function<void()> _closeCallback;

private:
    size_t _subStepIndex = 0;
};
