#pragma once

#include "client/chat/logs/LogText.h"
#include "client/ui/panels/SkeinPanel.h"
#include "toolkit/design/Design.h"
#include "toolkit/widgets/Label.h"
#include "toolkit/widgets/List.h"
#include "toolkit/widgets/RichText.h"

// The sections of an event's detail: each shows one element of the template.
class LogSection : public SkeinPanel {
public:
    void SetData(const ui::Design& element, const LogText& text);

protected:
    std::string TitleText() const;

    ui::Design _xml;
    LogText _text;
};

// A heading and what happened.
class PanelLogDetailEventItem : public LogSection {
public:
    Ref<ui::Text> Title;
    Ref<ui::RichText> Content;

protected:
    void UpdateView() override;
};

// What it brought.
class PanelLogDetailRewardItem : public LogSection {
public:
    Ref<ui::Text> Title;
    Ref<ui::List> RewardList;

protected:
    void UpdateView() override;
};

// Figures in two or four columns.
class PanelLogDetailTableItem : public LogSection {
public:
    Ref<ui::Text> Title, TitleValue;
    Ref<ui::RichText> ColumnTitle0, ColumnTitle1, ColumnTitle2, ColumnTitle3;
    Ref<ui::List> ItemList;

protected:
    void UpdateView() override;
};

// Lines with a label.
class PanelLogDetailMapItem : public LogSection {
public:
    Ref<ui::List> ItemList;

protected:
    void UpdateView() override;
};
