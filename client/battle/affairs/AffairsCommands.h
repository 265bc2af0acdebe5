#pragma once

#include "client/battle/select/PickInfo.h"
#include "toolkit/widgets/List.h"

#include <vector>

namespace qv {
struct CommandType;
}

// Buttons for what can be done with the building that is chosen on a page of internal affairs. Commands are meant for
// what is selected on the map, so the building is selected there too: once more when a button is pressed, as engineers
// that were sent to it may be selected by then.
class AffairsCommands {
public:
    void Show(const Ref<ui::List>& buttons, const PickInfo& building);
    // To build something around a centre.
    void ShowConstruct(const Ref<ui::List>& buttons, const PickInfo& centre);
    void Clear(const Ref<ui::List>& buttons) { Fill(buttons, {}, false); }

    // Something there has a price.
    bool AreForSale() const;

private:
    using Commands = std::vector<const CommandType*>;
    void Select(const PickInfo& building);
    void Fill(const Ref<ui::List>& buttons, const Commands& commands, bool canShowNumber);

    Commands _shown;
    PickInfo _building;
};
