#pragma once

#include "client/ui/panels/SkeinPanel.h"
#include "protocol/messages/common/map.h"
#include "toolkit/widgets/Button.h"
#include "toolkit/widgets/Text.h"

#include <functional>
#include <string>

// A building with what it makes, and the way there. In a grid some places stay empty.
class PanelInternalOutputItem : public SkeinPanel {
public:
    Ref<ui::Text> GNameText, GValueText;
    Ref<ui::Button> GJumpBtn;
    void OnJumpClick(ui::Event&) { _jumpCallback(); }

    void SetData(const std::string& name, int32_t rate, const Vector2D& pos, std::function<void()> jumpCallback);
    void SetEmpty();

    // A place on the map as players read it: (123,-1).
    static std::string PositionText(const Vector2D& pos);
    // What is made in an hour.
    static std::string RateText(int32_t rate);

protected:
    void UpdateView() override;

private:
    std::string _name;
    int32_t _rate = 0;
    Vector2D _pos;
    std::function<void()> _jumpCallback; // none for an empty place
};
