#pragma once

#include "client/core/texts/Language.h"
#include "client/ui/panels/SkeinPanel.h"
#include "toolkit/widgets/Button.h"
#include "toolkit/widgets/List.h"

// The languages of the client. The lobby keeps the choice, and the client starts anew in it.
class PanelLanguageSetting : public SkeinPanel {
public:
    Ref<ui::List> LanguageList;

    void OnCloseClick(ui::Event& event);

protected:
    void Start() override;

private:
    void Mark(Language chosen);
    void OnLanguageChange(Language chosen);
    void Save(Language chosen);
    static void Apply(Language chosen);

    std::vector<std::pair<Language, Ref<ui::Button>>> _LanguageBtnList;
};
