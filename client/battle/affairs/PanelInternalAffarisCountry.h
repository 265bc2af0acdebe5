/*
 * Declares the summary panel of the country, which draws from the last server reply and the main
 * player's data.
 */
#pragma once

#include "client/ui/panels/SkeinPanel.h"
#include "protocol/messages/ls/globallist_affairs.h"
#include "toolkit/widgets/List.h"
#include "toolkit/widgets/Text.h"

// The country as a whole: what belongs to it, and which buildings bring money.
class PanelInternalAffarisCountry : public SkeinPanel {
public:
    Ref<ui::Text> GCityNumText, GDistrictNumText, GLeaderNumText, GGangCityNumText, GTroopsNumText;
    Ref<ui::Text> GMoneyText, GAllProductionText;
    Ref<ui::List> GHighfarmList, GFarmList;
    void OnBtnTroopLimitClick(ui::Event& event);
    void OnBtnBuildingLimitClick(ui::Event& event);
    void OnFAQClick(ui::Event& event);

protected:
    void Start() override;
    void OnEnable() override;
    void UpdateView() override;

private:
    void OnNationalInfoRes(const NationalInfoRes::Data& reply);
    void DrawCounts();
    void DrawOutput();

    // The last reply, replaced as a whole by the next one. Before the first arrives it holds
    // default values.
    NationalInfoRes::Data _nationData;
};
