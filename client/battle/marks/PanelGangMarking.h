#pragma once

#include "client/ui/panels/SkeinPanel.h"
#include "protocol/messages/ls/globallist_mark.h"
#include "toolkit/widgets/Loader.h"
#include "toolkit/widgets/Text.h"

// A mark of the alliance, over its place on the map. From near it also shows its text and an effect.
class PanelGangMarking : public SkeinPanel {
public:
    Ref<ui::Loader> Icon;
    Ref<ui::Text> Des;
    void OnIconClick(ui::Event& event);

    // None for a kind of mark that no table knows.
    static Ref<PanelGangMarking> Create(const PointMark& mark, Ref<Object> parent, bool canClick);
    // It has moved, or become another kind. Of an unknown kind it keeps its look.
    void SetData(const PointMark& mark);
    // Hides it with all that belongs to it.
    void SetShown(bool isShown) { Anchor().SetActive(isShown); }
    void Remove() { Anchor().Destroy(); }

protected:
    void OnCreate() override;
    void Start() override;
    void UpdateView() override;

private:
    void OnLayerChange(int32_t from, int32_t to);
    void ShowEffect(const std::string& name);
    Object& Anchor() const { return *Owner().Parent(); }

    PointMark _pointMark;
    Ref<Object> _effect;
    bool _canClick = false;
};
