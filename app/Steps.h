#pragma once

#include "app/Notices.h"
#include "app/Wealth.h"
#include "client/names.h"
#include "client/ui/panels/ISkeinPanel.h"
#include "engine/object/Component.h"

#include <filesystem>
#include <functional>
#include <set>
#include <string>
#include <vector>

// Plays the client by itself, one step a line:
//
//     wait PanelLoginAccount 60          until the player sees that panel, for so many seconds at most
//     click PanelLoginAccount OnGuestClick
//     click PanelCommands ItemList/8      an item by its name
//     press Alliance log                 whatever shows this text: a tab, a button, a row
//     see Nothing was said yet           what the last press, click or tap brought: fails unless the player can read it
//                                        somewhere within five seconds, and could not before
//     await Commander 2                  the same, but somebody else brings it: within a minute
//     allow They are out of reach        a notice that may come or not: the battle decides
//     paid money 60 steel 12             what the last press, click or tap took, with the OK behind it: this and
//                                        nothing else
//     close PanelMessagesMain            by its own button, and waits until it is gone
//     type PanelChat Input Hello there   into an input
//     scroll PanelMails GItemList        a list to its end
//     tap 0.5 0.4                        the map: a part of the screen's width and height, from the top left
//     pinch 0.5                          the middle of the screen: less than 1 shows more of the map
//     run .ci/hand click {PanelChat Input}    a command: in braces a node, whose place it gets in the window's pixels
//     script open("CheaterDBCommand")    what a patch of the client could bring
//     play enter.txt                     the steps of another file in the same folder
//     pause 2
//     picture login                      a PNG file of what is on the screen
//
// The client ends with the last step, or with the first that fails. What can't be clicked within five seconds, or what
// something else would get, has failed. So has a notice that floated over the screen and that no "see" or "allow" has
// named, and a picture with a text that is cut off.
class Steps : public Component {
public:
    void Play(const std::string& file);
    // Hears of each step before it is played. False ends them there, and the client goes on.
    std::function<bool(const std::string& line)> onStep;

    // What the frame that is drawn now is to be saved as; empty for most frames.
    std::string TakePicture() { return std::exchange(picture, {}); }
    bool IsPlaying() const { return isPlaying; }
    bool HasFailed() const { return hasFailed; }

    static Ref<ISkeinPanel> FindPanel(const std::string& name);
    // A step with which the player does something.
    static bool IsDeed(const std::string& line);

protected:
    void Update() override;

private:
    std::vector<std::string> Read(const std::filesystem::path& file);
    // What is tried in each frame until it works, for so many seconds.
    struct Attempt {
        std::function<bool()> works;
        double seconds = 5;
        std::function<std::string()> why{}; // when it did not
    };
    // One after the other; none for a line that is no step.
    std::vector<Attempt> Plan(const std::string& line);
    Routine Run(std::vector<std::string> lines);
    static void Tap(Vector2 pixels);
    static bool Press(const Ref<ui::Node>& node);
    static bool Click(const Ref<ISkeinPanel>& panel, const std::string& name);
    static bool Scroll(const Ref<ISkeinPanel>& panel, const std::string& name);
    void Fail(const std::string& line);

    std::string picture;
    std::string deed; // the last step that did something, and what the player had before
    Wealth before;
    std::set<std::string> read;
    Notices notices;
    bool isPlaying = false, hasFailed = false;
};
