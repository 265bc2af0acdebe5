#pragma once

#include "client/ui/panels/SkeinPanel.h"
#include "toolkit/widgets/List.h"

// Tells page by page how a battlefield is played.
class PanelPlayDescMain : public SkeinPanel {
public:
    Ref<ui::List> GPageList, GPointList;
    void OnPrePageClick(ui::Event& event);
    void OnNextPageClick(ui::Event& event);
    void OnCloseClick(ui::Event& event);

    // By itself, once before each battle there: as soon as nothing else is on the screen.
    static void ShowPlayDescMain();

protected:
    void Start() override;
    void UpdateView() override;

private:
    void Turn(int pages);
    void OnPageChange();
};
