#pragma once

#include "client/ui/panels/SkeinPanel.h"
#include "toolkit/widgets/Loader.h"
#include "toolkit/widgets/ProgressBar.h"
#include "toolkit/widgets/Text.h"

#include <functional>

// The account that the player wants to bind belongs to another role already: shows whose, and asks whether to play on
// as that one.
class PanelBindAccount : public SkeinPanel {
public:
    struct Data {
        std::string title; // the service
        std::string name, icon;
        int32_t curExp = 0, maxExp = 0;
        int32_t level = 0;
    };

    Ref<ui::Text> TitleText, NameText, LevelText;
    Ref<ui::Loader> HeadLoader;
    Ref<ui::ProgressBar> ExpBar;

    void OnChangeClick(ui::Event& event);
    void OnKeepClick(ui::Event& event);

    void Init(Data data, std::function<void(bool changes)> callback);

protected:
    void UpdateView() override;

private:
    void Answer(bool changes);

    Data _data;
    std::function<void(bool)> _callback;
};
