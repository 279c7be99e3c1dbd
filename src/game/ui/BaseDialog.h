#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/anim/Figure.h"
#include "engine/core/Component.h"
#include "engine/widgets/Button.h"

// A dialog: its panel "view" slides in over the shade "bg" each time it is shown, and out again when it closes. Whoever
// opens one sets its fields right after; InitUI runs when they are there. From the moment it starts to close it takes no
// more input.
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
    void CickBtnCloseEvent() { CloseAction(); }
    bool Closing() const { return m_closing; }
    // Opens another map, behind the loading display.
    static void ChangToScene(const std::string& scenename);

    std::vector<Ref<Figure>> panelAni;  // when there are any, the panel grows in and they wake up

protected:
    Ref<Object> m_baseView = Child("view");
    Ref<Button> m_bgBtn = Child("bg");
    Vec3 m_local;
    float viewScale = 1;

private:
    void Leave(std::function<void()> then);
    void SetCover(bool covered);
    Task PlayPanelAni();

    bool m_closing = false;
    Ref<Object> m_cover;
};

// Opens dialogs by the name of their layout, under the screen's canvas. Asking for one that doesn't exist opens nothing.
class DialogManager {
public:
    static Object* Open(const std::string& layout, const std::string& sound = "popup_tabs");
    template <class D>
    static D* Open(const std::string& layout, const std::string& sound = "popup_tabs") {
        return PartOf<D>(Open(layout, sound));
    }
    // Whether one is open that isn't on its way out.
    static bool IsOpen(const std::string& name);
};
