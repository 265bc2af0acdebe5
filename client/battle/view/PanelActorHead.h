#pragma once

#include "client/names.h"
#include "client/ui/SkeinPanel.h"
#include "toolkit/List.h"
#include "toolkit/ProgressBar.h"
#include "toolkit/Text.h"

#include <vector>

class Actor;
namespace qv {
struct Buff;
}

// Over a map object: its name while it is selected, what it lacks or does, and how far it has come with it.
class PanelActorHead : public SkeinPanel {
public:
    Ref<ui::Text> ArmyName, SprtroopLevel, ProcessBarTitle;
    Ref<ui::List> BuffList;
    Ref<ui::ProgressBar> ProcessBar;

    void SetData(Actor& actor);
    // What the ground does to it, as far as the player is told.
    static std::vector<const Buff*> GetTerrainBuffId(const Actor& actor);

protected:
    void Start() override { SetStart(); }
    void UpdateView() override;
    void OnFirstOpen() override;
    void OnClose() override;

private:
    struct Process {
        std::string title; // a text key
        double current = 0, total = 0;
        double factor = 1; // of progress in a second; 0 while it is stopped
    };
    Process GetProcess() const;
    void ShowName();
    void ShowIcons();
    Routine UpdateProcess();

    Ref<Actor> _actor;
    Routine _timeProcess;
};
