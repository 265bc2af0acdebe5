/*
 * Declares a panel that serves two pages with one list, switched by _whose. The list, the ticks
 * and the detail are shared by both, so each change of data has to bring them back in step.
 */
#pragma once

#include "client/chat/Ticks.h"
#include "client/chat/logs/LogManager.h"
#include "client/chat/logs/PanelLogDetail.h"
#include "toolkit/widgets/Button.h"
#include "toolkit/widgets/List.h"

// What has happened in this battle to the role, or to its alliance: two pages of the message centre.
class PanelLogMain : public SkeinPanel {
public:
    Ref<ui::Container> GPersonalTabCom, GGangTabCom, LogDetail;
    Ref<ui::Button> GPersonalBattleBtn, GPersonalTransportBtn, GPersonalSystemBtn;
    Ref<ui::List> GItemList;
    void OnBtSelectAllClick(ui::Event& event);
    void OnBtDeleteSelectClick(ui::Event& event);

    enum class Whose { Personal, Gang };
    void SetData(Whose whose);

protected:
    void OnEnable() override;
    void Start() override;
    void SendProtocol() override;
    void UpdateView() override;

private:
    bool IsPersonal() const { return _whose == Whose::Personal; }
    LogType GetServerLogType() const;
    void UpdataList();
    void OnGangLogListRes(const GangLogListRes::Data& reply);
    void OnDelGangRoleLogRes(const DelGangRoleLogRes::Data& reply);
    void OnDelRoleLogRes(const DelRoleLogRes::Data& reply, LogType type);
    void ShowLogs();
    void UpdateMyLogNum();
    void DetailClickCallback(const Shared<qv::Log>& log);

    Whose _whose = Whose::Personal;
    // A copy of the list but not of the events, which are shared with their source.
    LogManager::Logs _logData;
    // Rows keep a pointer to this member, so it is cleared by assignment and has to stay in place.
    Ticks _ticks;
    // Created in Start and used unchecked afterwards.
    Ref<PanelLogDetail> _panelLogDetail;
};
