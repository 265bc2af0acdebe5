#pragma once

#include "toolkit/widgets/List.h"

namespace ui {

// The rows of a list that can get long: only those that the player can see exist. Each is filled when it comes into
// view, on an item that may have been another row before, so `fill` keeps what it needs and says everything, also what
// is selected. All rows are as large as the first one.
//
// Again with other content, or with more rows, the list stays where the player has scrolled it. Whoever clears the list
// or adds to it himself has a common list again.
class Rows : public engine::Component {
public:
    using Fill = std::function<void(Ref<Container> item, int row)>;
    static void Show(const Ref<List>& list, int count, const std::string& url, Fill fill);
    // The row that an item of a list is now; of other lists its place.
    static int Of(const Ref<Node>& item);

    void LateUpdate() override;

private:
    friend class List;

    void Refill(int count, const std::string& url, Fill fill);
    void End();
    void ScrollTo(int row, bool smooth);

    List& Own() const { return *Owner().Get<List>(); }
    // From the top of a line to that of the next one.
    float Step() const;
    int Columns() const;
    void Follow();
    // Those from the first to the one before the end.
    void MakeOnly(int from, int end);
    // False when the filler has meanwhile filled the list anew: then all is done.
    bool Add(int row, int index);
    bool FillRow(const Ref<Container>& item, int row);
    // For all that are not there, above and below.
    void KeepRoom();
    void SetRoom(float wantedAbove, float wantedBelow);

    int count = 0, first = 0;
    std::string url;
    std::shared_ptr<const Fill> fill;
    float above = 0, below = 0;
    // The list's own padding there.
    float edge[2]{};
};

}
