/*
 * Brings a dialog in and out and decides when it takes input. OnCreate notes where the panel
 * rests, DoMoveView moves it there and calls PanelInit on arrival, and CloseAction and HidePanel
 * both leave through Leave. m_closing marks either way out, m_ending only the one that destroys
 * the dialog; ShowAgain needs the difference to turn back a dialog that is merely hiding.
 */
#include "game/ui/BaseDialog.h"

#include <algorithm>

#include "engine/anim/Tween.h"
#include "engine/core/Object.h"
#include "engine/draw/Image.h"
#include "engine/draw/OnePicture.h"
#include "engine/draw/View.h"
#include "engine/draw/Window.h"
#include "engine/input/Fingers.h"
#include "engine/input/Touch.h"
#include "engine/sound/Sounds.h"
#include "game/core/CommondInfo.h"
#include "game/ui/DialogManager.h"

COMPONENT(BaseDialog, Component, CickBtnCloseEvent, ClickHelpBtn);
SETTINGS(BaseDialog, panelAni, help, fillsScreen);

constexpr float kBelow = -1200;  // where panels come from and go to

void BaseDialog::OnCreate() {
    // Must be noted before the first way in, which moves the panel away from its place.
    m_local = m_baseView->LocalPosition();
    m_bgBtn = PartOf<Button>(Owner().Find("bg"));
    // The shade takes no taps until the panel has arrived; DoMoveView switches it on then.
    if (m_bgBtn)
        m_bgBtn->SetInteractive(false);
    ScaleView();
    AwakeUI();
}

// Whole-number division: only a screen at least twice as wide as high, and less than three times, counts.
bool BaseDialog::IsWideScreen() {
    Vec2 screen = Window::Size();
    // 2400 by 1080 gives 2 and counts as wide, 1920 by 1080 gives 1 and does not.
    return int(screen.x) / int(screen.y) == 2;
}

void BaseDialog::ScaleView() {
    if (fillsScreen)
        return;
    if (IsWideScreen())
        viewScale = 0.88f;
    m_baseView->SetLocalScale(viewScale);
}

// A world comes and goes as one picture.
static Tween See(Object& dialog, float part) {
    auto known = dialog.Get<OnePicture>();
    OnePicture* picture = known ? known.Get() : &dialog.Add<OnePicture>();
    // Stops the fade that is still running, so that two never write the same value. The new one
    // starts from what is seen now and can therefore turn round halfway.
    Tweens::KillId("seen", &dialog);
    picture->comes = part > picture->seen;
    return NumberTo(&dialog, picture->seen, part, 0.3f, [picture](float seen) { picture->seen = seen; }).SetId("seen", &dialog);
}

static void FadeShade(const Object& dialog, float alpha, float seconds) {
    if (auto shade = dialog.Find("bg")) {
        Tweens::Kill(shade);
        FadeTo(shade, alpha, seconds);
    }
}

void BaseDialog::DoMoveView() {
    // ShowAgain may call this while the panel is still leaving, so the flag, the touches and the
    // running move are put right before the way in starts.
    m_closing = false;
    LetThrough(false);
    Tweens::Kill(m_baseView);
    auto arrived = [this] {
        if (m_bgBtn)
            m_bgBtn->SetInteractive(true);
        PanelInit();
    };
    Unfold();
    if (m_lasts)
        Start(CloseInTime());
    if (fillsScreen) {
        // Only a new picture starts unseen; one that was fading out comes back from where it is.
        if (!Owner().Get<OnePicture>())
            Owner().Add<OnePicture>().seen = 0;
        See(Owner(), 1).OnEnd(arrived);
        return;
    }
    if (auto shade = Owner().Find("bg")) {
        shade->SetAlpha(0);
        FadeShade(Owner(), 1, 0.25f);
    }
    if (!panelAni.empty()) {
        // An earlier way out may have left the panel far below, and this way in only scales it.
        m_baseView->SetLocalPosition(m_local);
        m_baseView->SetLocalScale(0);
        ScaleTo(m_baseView, viewScale, 0.4f).SetEase(Ease::OutCubic).OnEnd(arrived);
        Start(PlayPanelAni());
        return;
    }
    m_baseView->SetLocalPosition({m_local.x, kBelow, m_local.z});
    MoveLocalY(m_baseView, m_local.y, 0.4f).SetEase(Ease::OutCubic).OnEnd(arrived);
}

// The ribbon and the close button follow their panel by a moment.
void BaseDialog::Unfold() {
    float delay = 0.2f;
    // The delay grows only for parts that exist: the ribbon starts at 0.2 seconds and the cross at
    // 0.3, or at 0.2 when there is no ribbon.
    for (const char* part : {"caitiao", "close"})
        if (auto object = m_baseView->Find(part)) {
            object->SetLocalScale(0);
            ScaleTo(object, 1, 0.32f).SetEase(Ease::OutBack).SetDelay(delay);
            delay += 0.1f;
        }
}

Task BaseDialog::PlayPanelAni() {
    co_await Seconds(0.2f);
    for (Figure* figure : panelAni) {
        figure->Play(0, "stand1", false);
        figure->OnClipEnd(figure, [figure](const std::string&) { figure->Play(0, "stand2", true); });
    }
}

constexpr const char* kSheet = "closingSheet";

void BaseDialog::LetThrough(bool touches) {
    if (auto sheet = touches ? nullptr : Owner().Find(kSheet))
        sheet->Destroy();
    // A part is marked only if it has no mark yet, and a mark is removed only where there is one,
    // so a repeated call changes nothing.
    for (Object* part : Owner().Children())
        if (auto passed = PartOf<Intangible>(part); passed && !touches)
            part->Remove(*passed);
        else if (!passed && touches)
            part->Add<Intangible>();
}

// Where something is still to follow, nothing comes in between: an unseen sheet takes every touch until then.
static void HoldTouches(Object& dialog) {
    // Has to be made after Leave has called LetThrough, which would otherwise mark the sheet as
    // intangible like the other children, and it would hold nothing.
    Object* sheet = Object::Create(kSheet, &dialog);
    sheet->SetSize({4000, 4000});
    sheet->Add<Image>();
}

// One that goes by itself, as a chest's page does, may have a sound of its own.
void BaseDialog::Leave(std::function<void()> then) {
    constexpr float kSameTap = 0.35f;
    // Sets the flag and asks for its old value in one step. A second call while the dialog is
    // leaving ends here, and its callback is dropped.
    if (std::exchange(m_closing, true))
        return;
    LetThrough(true);
    MoveUiShips();
    if (NewestTouch() || !Sounds::Begun(kSameTap))
        Sounds::Play("button_click");
    Tweens::Kill(m_baseView);
    if (!fillsScreen)
        FadeShade(Owner(), 0, 0.3f);
    Tween leaves = fillsScreen ? See(Owner(), 0) : MoveLocalY(m_baseView, kBelow, 0.3f).SetEase(Ease::InSine);
    leaves.OnEnd(std::move(then));
}

void BaseDialog::CloseAction(std::function<void()> callBack) {
    // Read before Leave sets m_closing. A close that comes during a hide does not count as ending,
    // since the hide goes on and the dialog can be shown again.
    m_ending = m_ending || !m_closing;
    // Worked out now, because the next statement moves the callback away and sets m_closing.
    const bool follows = callBack && !m_closing;
    Leave([this, callBack = std::move(callBack)] {
        Owner().Destroy();
        if (callBack)
            callBack();
    });
    if (follows)
        HoldTouches(Owner());
}

void BaseDialog::HidePanel(std::function<void()> callBack) {
    const bool follows = callBack && !m_closing;
    Leave([this, callBack = std::move(callBack)] {
        // Here the callback runs while the dialog is still active; it is switched off only
        // afterwards.
        if (callBack)
            callBack();
        Owner().SetActive(false);
    });
    if (follows)
        HoldTouches(Owner());
}

void BaseDialog::LastsWhile(std::function<bool()> lasts) {
    bool watched = m_lasts != nullptr;
    // Conditions add up: the new one is joined to the earlier ones, and the first that fails
    // closes the dialog. A watcher already running asks m_lasts afresh each time, so it needs no
    // second one beside it.
    m_lasts = [before = std::move(m_lasts), lasts = std::move(lasts)] { return (!before || before()) && lasts(); };
    if (!watched)
        Start(CloseInTime());
}

Task BaseDialog::CloseInTime() {
    co_await Until([this] { return !m_lasts(); });
    CloseAction();
}

void BaseDialog::ShowAgain() {
    // A hidden dialog comes in through OnShow once it is active. One still sliding out is active
    // already and has to be turned back directly, unless it is ending.
    if (!Owner().Active())
        Owner().SetActive(true);
    else if (m_closing && !m_ending)
        DoMoveView();
}

void BaseDialog::ClickHelpBtn() { DialogManager::Open(help); }

void BaseDialog::ChangToScene(const std::string& scenename) {
    CommondInfo::NameScene = scenename;
    DialogManager::Open("prefab_loading", "");
}
