#pragma once

#include "client/core/Manager.h"
#include "client/ui/panels/EShowStyle.h"
#include "client/ui/panels/OpensWith.h"
#include "engine/maths/Colour.h"
#include "toolkit/design/Format.h"
#include "toolkit/stage/Host.h"

#include <map>
#include <string>
#include <string_view>
#include <vector>

class ISkeinPanel;
struct ConsumeData;
struct ShowInfo;
class PanelCommonMenuDialog;
class PanelConsumeCrystalDialog;
class PanelConsumeDialog;
class PanelResourceLoading;
class SkeinPanel;
namespace qv {
struct Chatbox;
}

// Opens and closes windows, and tells the player how the connection is.
//
//     UIManager::Instance()->AddPopupPanel<PanelFriendsAdd>()->SetData(roleId);
class UIManager : public Component {
public:
    static Ref<UIManager> Instance();
    // Once, at the start of the client: makes the loading screen and shows it.
    void Init();

    // Windows: each stands over those that were opened before. None when the window can't be opened.
    template <class T>
    Ref<T> AddPopupPanel()
    {
        return AddPopupPanel(GameUtils::ClassName<T>()).template As<T>();
    }
    Ref<Component> AddPopupPanel(std::string_view panelName);
    // A window that stands higher than its opener, by its name; one that is open is used again. Hands over what it
    // opens with.
    template <class... Data>
    void OpenPanel(std::string_view panelName, Data... data)
    {
        const Ref<Component> window = FindOrOpen(panelName);
        if constexpr (sizeof...(data) > 0)
            if (const auto opened = window.template As<OpensWith<Data...>>()) opened->SetData(data...);
    }
    // That of a panel, the lowest of a class, all.
    void RemovePopupPanel(Ref<Object> panel);
    template <class T>
    void RemovePopupPanel()
    {
        RemovePopupPanel(FindPopup(GameUtils::ClassName<T>()));
    }
    void RemoveAllPopPanel();
    // The topmost, as its own close button does it.
    void RemovePopupPanel();
    // Open windows, also those that still wait for what they show.
    int32_t PopupNum();
    bool Popuping() { return PopupNum() > 0; }
    // The lowest open window of that name.
    Ref<Object> FindPopup(std::string_view panelName) const;
    // It is a window, and no screen or a page of one.
    bool IsPopup(const Object& panel) const;
    template <class T>
    Ref<T> FindPopup() const
    {
        Ref<Object> found = FindPopup(GameUtils::ClassName<T>());
        return found ? found->Get<T>() : Ref<T>();
    }
    // By the name of its design, when the player can see it.
    Ref<ui::Container> FindPopMenu(std::string_view componentName) const;
    Ref<ui::Container> GetTopPanel();
    int32_t GetMaxOrder() const;
    // A window that leaves room around it darkens what is behind.
    static bool IsCommonPopBg(const ISkeinPanel& panel);
    // Whoever has keys writes into the top window's only input without a tap.
    void OfferInput();

    // Screens, and overlays in the world: they stand below the windows.
    template <class T>
    Ref<T> AddSceneUI(Ref<Object> parent = {}, ui::Host::Space space = ui::Host::Space::Screen)
    {
        return AddSceneUI(GameUtils::ClassName<T>(), parent, space).template As<T>();
    }
    Ref<Component> AddSceneUI(std::string_view panelName, Ref<Object> parent, ui::Host::Space space);
    // For those that come and go with the map's objects: closed ones are used again.
    template <class T>
    Ref<T> AddSceneUIWithCache(Ref<Object> parent = {}, ui::Host::Space space = ui::Host::Space::Screen)
    {
        return AddSceneUIWithCache(GameUtils::ClassName<T>(), parent, space).template As<T>();
    }
    Ref<SkeinPanel> AddSceneUIWithCache(std::string_view panelName, Ref<Object> parent, ui::Host::Space space);
    void CloseSceneUIWithCache(Ref<SkeinPanel> panel);
    void ClearCache();

    // A tutorial covers the screen. It ends with its scene.
    bool IsShowGuidePanel() const { return bool(_guide); }
    void SetIsShowGuidePanel(bool shown);

    // The battle's camera draws only while this says so.
    void ToggleSceneCamera(bool on) { onToggleSceneCamera.Raise(on); }
    Signal<bool> onToggleSceneCamera;

    // All texts of this class are keys unless they are called text.

    // `index` is 0 for the first button and 1 for the second. A box that something else closes is not answered.
    using MessageBoxDelegate = std::function<void(int32_t index)>;
    // With texts as they are shown: marks take effect only in what is ui::Marked. Without a second text there is one
    // button.
    void ShowMessageBox(const std::string& title, const ui::Argument& text, const std::string& first,
                        const std::string& second = {}, MessageBoxDelegate close = {});
    // The same, for whoever has to know how long it is there.
    Ref<PanelConsumeDialog> OpenMessageBox(const std::string& title, const ui::Argument& text, const std::string& first,
                                           const std::string& second, MessageBoxDelegate close);
    // A box that shows what the action costs, if anything. Exactly one of the two calls comes.
    void ShowConsumeDialog(const std::string& title, const ui::Argument& content, const std::vector<ConsumeData>& costs,
                           EShowStyle style, const std::string& first, const std::string& second,
                           std::function<void()> confirm, std::function<void()> cancel = {});
    // In a battle: reconnect, and log in again after repeated errors. Elsewhere the client starts anew.
    void ShowConnectionError(const std::string& key);
    void OnReConnectInBattle();
    // A request was not answered. Whoever has waited for it is told, once for all that were lost together, and what he
    // sees and owns is asked for once more. False: that has just been done.
    bool OnSilence(bool isTold);
    // A box that shows a price in crystals, and what the player lacks of them.
    Ref<PanelConsumeCrystalDialog> ShowCrystalCostBox(const ui::Argument& content, int32_t cost,
                                                      std::function<void()> confirm);
    // What the player has just received.
    void ShowGoodsResultShowDialog(std::vector<ShowInfo> received, std::function<void()> confirm = {});
    // A long text, or its key.
    void ShowTextDialog(const std::string& content, const std::string& title = {}, bool isEditor = false);
    // Entries are keys; see PanelCommonMenuDialog for a second menu. The place is one on the stage.
    Ref<PanelCommonMenuDialog> ShowCommonPopUpMenu(Vector2 place, std::vector<std::string> items,
                                                   std::function<void(int32_t index, const std::string& key)> chosen);
    // What a unit's skin does, next to what the player has tapped. -1 for any unit.
    void ShowSingleSkinTips(int32_t skinId, Ref<ui::Container> target, int32_t techId = -1);
    // Floats over everything for a moment. With the text as it is shown.
    void ShowErrorMessage(const std::string& text);
    void ShowWebView(const std::string& url);
    // The shop, on one of its tabs.
    void ShowPayStore(int32_t tab) { OpenPanel("PanelShopMain", tab); }

    // Calls as soon as no window and no tutorial covers the screen: now, or in the first such frame. What waits under
    // the same name gives way.
    void WhenFree(const std::string& name, std::function<void()> show);

    // 12.34K: from `limit` characters on, and never below 1000.
    static std::string ChangeNumToFormatText(int32_t number, int32_t limit);
    static Colour GetQualityColor(int32_t quality);
    // Between the map's units and those that players read.
    static int32_t LogicPosToUIPos(float coordinate) { return ToInt(coordinate / 100); }
    struct Place {
        int32_t x, y;
    };
    template <class Point>
    static Place LogicPosToUIPos(const Point& place)
    {
        return {LogicPosToUIPos(place.x), LogicPosToUIPos(place.y)};
    }
    static int32_t UIPosToLogicPos(int32_t coordinate) { return coordinate * 100; }
    static bool isWideScreen();
    // The chat bubble that is behind a purchase, or none.
    static const Chatbox* GetChatboxConfigByGoodsId(int32_t goodsId);
    static Ref<Object> CreateEffect(const std::string& effect, Ref<Object> parent);

    void ShowLoadingBkg();
    void HideLoadingBkg();
    bool IsShowBg() const;
    // Also true while the waiting indicator shows.
    bool IsLoadingBkg() const;
    Ref<PanelResourceLoading> GetPanelResourceLoading() const { return _panelResourceLoading; }

    void LateUpdate() override;

protected:
    void OnCreate() override;

private:
    Ref<Component> FindOrOpen(std::string_view panelName);
    Ref<Object> TopPopup() const;
    void PlaceBackdrop();
    Routine TellWhenStarted(Ref<Component> panel);

    void TellTooLong();
    void EndBattleEntry(const std::string& key);
    bool OffersReLogin();
    // The player is being told, or goes where everything is asked for anew.
    bool IsInTrouble() const;
    Routine AskAgain();

    Ref<PanelConsumeDialog> OpenBox(const std::string& title, const ui::Argument& content,
                                    const std::vector<ConsumeData>& costs, EShowStyle style, const std::string& first,
                                    const std::string& second, std::function<void()> confirm,
                                    std::function<void()> cancel);

    std::vector<Ref<Object>> _popupPanels;
    std::map<std::string, std::vector<Ref<SkeinPanel>>> _uiCache;
    Ref<Object> _cacheRoot;
    Ref<Object> _backdrop;
    std::pair<ui::Depth, int32_t> _darkened{}; // the window above it
    Ref<Object> _guide;                        // of the scene in which the tutorial plays
    std::map<std::string, Routine> _waiting;   // for a free screen

    Ref<PanelResourceLoading> _panelResourceLoading;

    // Lives as long as the player is being told: a box, or the scene that is left because of it.
    Ref<Object> _toldConnectionError;
    Ref<PanelConsumeDialog> _toldSilence;
    int32_t _ConnectionErrorCount = 0;
    double _ConnectionStartTime = 0;
    Routine _coroutineReConnect;
    Routine _askingAgain;
    bool _hasAskedAgain = false;
};
