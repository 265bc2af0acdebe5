/*
 * Declares a panel that is given a picture's name and a callback for its closing.
 */
#pragma once

#include "client/ui/panels/SkeinPanel.h"
#include "toolkit/widgets/Loader.h"

// Explains something with one large picture.
class PanelGuideExplainMain : public SkeinPanel {
public:
    Ref<ui::Loader> GExplainLoader;
    void OnCloseClick(ui::Event& event);

    void SetData(const std::string& picture, std::function<void()> closed);

protected:
    void UpdateView() override;

private:
    std::string _fileName;
    // Emptied by the closing click before it is called.
    std::function<void()> _closeCallback;
};
