#pragma once

#include <functional>
#include <map>
#include <string>
#include <vector>

#include "engine/anim/Figure.h"
#include "engine/core/Component.h"
#include "engine/draw/Label.h"
#include "engine/widgets/Button.h"
#include "game/core/FeiJiInfo.h"
#include "game/core/ItemReawrdInfo.h"
#include "game/core/rows/ItemInfo.h"
#include "game/ui/DialogManager.h"

// A dialog: its panel "view" slides in over the shade "bg" each time it is shown, and out again when it closes. Whoever
// opens one sets its fields right after; InitUI runs when they are there. From the moment it starts to close it takes
// no more input: touches reach what lies below it.
class BaseDialog : public Component {
public:
    void OnCreate() override;
    void OnShow() override { DoMoveView(); }
    void OnFirstFrame() override { InitUI(); }

    virtual void AwakeUI() {}    // at the end of the creation
    virtual void ScaleView();    // panels shrink a little on very wide screens
    virtual void DoMoveView();   // the way in
    virtual void PanelInit() {}  // when it has come in
    virtual void InitUI() {}     // fills it, with what the opener has passed

    // Slides out, ends, then calls back.
    void CloseAction(std::function<void()> callBack = {});
    // The same, but it can be shown again.
    void HidePanel(std::function<void()> callBack = {});
    // Brings back one that is hidden, or on its way there.
    void ShowAgain();
    void CickBtnCloseEvent() { CloseAction(); }
    void ClickHelpBtn();
    bool Closing() const { return m_closing; }
    bool Ending() const { return m_ending; }  // closing for good
    // It belongs to something that may end before it: a run, a piece of work, a shop's period. When that is over it closes by
    // itself, and nothing is paid in it any more.
    void LastsWhile(std::function<bool()> lasts);
    // It takes input, and what it belongs to goes on.
    bool Lasts() const { return !m_closing && (!m_lasts || m_lasts()); }
    static bool IsWideScreen();
    // Opens another map, behind the loading display.
    static void ChangToScene(const std::string& scenename);

    // Explains an item that the dialog shows: by a short text, a page of its own, or its whole family.
    void ClickDescPage(const Rec<ItemInfo>& info, Object* item);
    virtual void ShowItemTips(const std::string& itemId, Object* item);

    // What the player takes out of a dialog is theirs, and saved, at once. Currencies fly to their counters, items into
    // a plane that waits where the layout has "view/feiji", or else at the panel's lower right; when the dialog closes,
    // the plane goes on to the map.
    void FlyItemToUIShip(Object* icon, const std::string& itemId, int itemNum, const std::string& shipName = "uipanelship");
    // The same from a place in the world, where no widget shows the reward.
    void Give(const ItemReawrdInfo& reward, Vec3 from);

    std::vector<Ref<Figure>> panelAni;  // when there are any, the panel grows in and they wake up
    std::string help;                   // the layout of the pages that its "?" opens
    bool fillsScreen = false;           // a world instead of a panel: it comes and goes where it is

protected:
    struct Ship {
        Ref<Object> plane;
        Rec<FeiJiInfo> cargo;
    };
    // The plane of that name, which comes when it is first asked for.
    Ship& CreateUiShip(const std::string& shipName);

    Ref<Object> m_baseView = Child("view");
    Ref<Button> m_bgBtn;  // "bg", when there is one
    Vec3 m_local;
    float viewScale = 1;

private:
    void Unfold();
    void Leave(std::function<void()> then);
    void LetThrough(bool touches);
    Task PlayPanelAni();
    Task CloseInTime();
    void MoveUiShips();
    // Grants it. Gives the plane into which the item still has to fly, or none.
    Ship* Take(const ItemReawrdInfo& reward, Vec3 from, const std::string& shipName);
    void FlyAboard(Object* piece, const Ship& ship);

    std::map<std::string, Ship> m_ships;
    std::function<bool()> m_lasts;
    bool m_closing = false;
    bool m_ending = false;
    Ref<Object> ItemTipsObj;
};
