#pragma once

#include "client/ui/panels/SkeinPanel.h"
#include "protocol/messages/ls/quick.h"
#include "toolkit/widgets/List.h"
#include "toolkit/widgets/ProgressBar.h"
#include "toolkit/widgets/Text.h"

#include <string>
#include <vector>

namespace qv {
struct Buff;
}
class Actor;

// Over a map object: its name while it is selected, what it lacks or does, and how far it has come with it.
class PanelActorHead : public SkeinPanel {
public:
    Ref<ui::Text> ArmyName, SprtroopLevel, ProcessBarTitle;
    Ref<ui::List> BuffList;
    Ref<ui::ProgressBar> ProcessBar;
    // Ends at once, and for nothing, what is nearly done.
    void OnFreeButtonClick(ui::Event& event);

    void SetData(Actor& actor);
    // Where it stands over an object on the near zoom layers, as SceneUIScaleAndRotation takes it.
    static std::vector<Vector3> PlacesOver(const Actor& actor);
    // How far what it shows reaches up from there, in units of the design.
    float GetHeight() const;

    // What the ground does to an object, as far as the player may know.
    static std::vector<const Buff*> GetTerrainBuffId(const Actor& actor);

protected:
    void UpdateView() override;
    void OnFirstOpen() override;
    void OnClose() override;

private:
    // What an object is busy with, as of now.
    struct Process {
        int32_t page = 0; // of the controller "state"
        double current = 0, total = 0;
        double factor = 1; // of progress in a second; 0 while it is stopped
        bool canFinish = false;
    };
    Process GetProcess() const;
    void Turn(const char* controller, int32_t page);
    void ShowName();
    void ShowIcons();
    void ShowProcess(const Process& process);
    Routine UpdateProcess();
    void Finish();

    Ref<Actor> _actor;
    std::vector<std::string> _icons; // that it shows
    Routine _timeProcess;
};
