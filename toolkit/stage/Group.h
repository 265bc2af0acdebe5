#pragma once

#include "toolkit/stage/Container.h"

namespace ui {

// Places some children of its parent in a row, a column, a stack or a grid. They remain children of the parent; what is
// done to the group (hide, move, fade, turn grey) is done to them.
class Group : public Node {
public:
    const Flow& GetFlow() const { return flow; }
    void SetFlow(const Flow& value);
    std::vector<Ref<Node>> GetMembers() const;

    bool Set(std::string_view attribute, const std::string& value) override;
    void Draw(engine::Canvas& canvas) override;

protected:
    Vector2 Measure(float width) override;
    void Arranged() override;
    bool TakesTouches() const override;

private:
    void UpdateActive() override;

    Flow flow;
    const Skin* skin = nullptr;
};

}
