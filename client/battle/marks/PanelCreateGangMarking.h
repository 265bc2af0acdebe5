#pragma once

#include "client/battle/marks/PanelGangMarking.h"
#include "client/battle/select/TapTaker.h"
#include "toolkit/widgets/List.h"
#include "toolkit/widgets/TextInput.h"

// Marks a place for the alliance. The player taps the map, and sees there at once what the others will see.
class PanelCreateGangMarking : public SkeinPanel {
public:
    Ref<ui::Text> Pos, MarkingNum;
    Ref<ui::TextInput> InputDes;
    Ref<ui::List> List; // kinds of marks
    void OnConfirmClick(ui::Event& event);
    void OnCloseClick(ui::Event&) { Leave(); }

protected:
    void OnCreate() override;
    void OnEnable() override;
    void Start() override;
    void OnDisable() override;
    void OnDestroy() override;
    void UpdateView() override;

private:
    void Begin();
    static void Leave();
    void OnInputChange(ui::Event& event);
    // False beyond the map.
    bool PlaceMark(const std::vector<PickInfo>& picks);

    Ref<PanelGangMarking> _panelGangMarking; // the preview
    PointMark _pointMark;
    TapTaker _taker;
};
