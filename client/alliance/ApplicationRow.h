/*
 * Shows one application in a list row and passes the player's yes or no to a callback. SetData
 * stores the application and the callback before the base class takes over, because UpdateView
 * reads the application. A derived row can extend UpdateView and call ShowRank with the place it
 * has.
 */
#pragma once

#include "client/chat/friends/RoleMenu.h"
#include "client/ui/panels/SkeinPanel.h"
#include "client/ui/panels/SkeinTools.h"
#include "toolkit/widgets/Loader.h"
#include "toolkit/widgets/Text.h"

#include <functional>

// A role that wants into the alliance, in the lobby or on a battlefield. A tap beside the two answers tells more of it.
template <class Application>
class ApplicationRow : public SkeinPanel {
public:
    Ref<ui::Text> Name, Rank;
    Ref<ui::Loader> Head;
    void OnItemBtYesClick(ui::Event& event) { Answer(event, true); }
    void OnItemBtNoClick(ui::Event& event) { Answer(event, false); }

    using Decided = std::function<void(int64_t roleId, bool isAgree)>;
    void SetData(const Shared<Application>& application, Decided callback)
    {
        _apply = application;
        _decided = std::move(callback);
        SkeinPanel::SetData();
    }

protected:
    void Start() override
    {
        // Reads the application at the tap, so a row that got other data since Start opens the
        // right role.
        Panel->onClick.Add(this, [this](ui::Event&) { RoleMenu::Choose(RoleMenu::Details, {.id = _apply->id}); });
        SetStart();
    }
    void UpdateView() override
    {
        Name->SetText(_apply->name());
        SkeinTools::LoadCharacterIcon(Head, _apply->roleIcon(), _apply->headFrame);
    }
    void ShowRank(int32_t place) { Rank->SetText(place < 1 ? "--" : std::to_string(place)); }

    Shared<Application> _apply;

private:
    void Answer(ui::Event& event, bool isAgree)
    {
        // Keeps the tap from also reaching the panel's handler, which would open the details.
        event.Stop();
        _decided(_apply->id, isAgree);
    }
    Decided _decided;
};
