/*
 * Plays the running game by touching, dragging and letting time pass, and checks that the board
 * and the screen agree. Time passes through Frames, which also separates the steps of a gesture in
 * Touch and CarryFrom. Drag calls Celebrate first, which clears what lies over the map: lit spots
 * and buttons, then the steps of guideDlg. The helpers are static and share the stride, which
 * decides how many frames a stretch of time is cut into.
 */
#pragma once

#include <algorithm>
#include <map>
#include <ranges>
#include <stdexcept>
#include <string>
#include <vector>

#include "MapTest.h"
#include "engine/data/Store.h"
#include "engine/widgets/Veil.h"
#include "game/board/BaseMoveCtl.h"
#include "game/land/GridManager.h"
#include "game/land/ItemCreateManager.h"
#include "game/ui/BaseDialog.h"
#include "game/ui/GuideBase.h"

// The main map as a player has it, played by a finger that never tires.
class PlayTest : public MapTest {
protected:
    void SetUp() override {
        MapTest::SetUp();
        View::Main()->SetSize(9);
        // The stride is static and outlives a test, so a longer one must not reach the next test.
        m_stride = 1;
    }
    // Who lives through many days sees fewer frames of them.
    static void Frames(int count) {
        // The last frame is cut short to keep the time exact: Frames(31) with a stride of 4 runs
        // seven frames of 4/60 and one of 3/60. A stride below 1 would never use up the count.
        for (; count > 0; count -= m_stride)
            App::Frame(float(std::min(count, m_stride)) / 60);
    }
    static void Tap(Vec3 place) {
        Frames(31);
        Touch(place);
        Frames(2);
    }
    // Hides the static Enter of the base, so a call by way of MapTest leaves the view's size as it
    // is.
    static void Enter() {
        MapTest::Enter();
        View::Main()->SetSize(9);
    }
    // Levels, stories, finished tasks and offers come while one plays.
    static void Celebrate() {
        constexpr int kMost = 60, kRest = 80;  // what has waited comes when the finger has rested for a second
        // A lit spot goes before a button, and after each success both are asked again, since
        // closing one thing may bring up another. The sixtieth success throws instead of looping
        // for ever.
        for (int steps = 0; FollowLight() || GoOn(); Frames(kRest))
            if (++steps == kMost) {
                TakePicture("lost");
                std::string over;  // from back to front
                for (const Object* part : Scene::Find("Canvas")->Children())
                    over += part->Shown() ? " " + part->Name() : "";
                throw std::runtime_error("nothing leads back to the map from " + (WayOn() ? WayOn()->Path() : "a lesson") + " among" + over);
            }
        // FollowLesson runs at most 59 times here, and the dialog is looked up anew before each
        // turn.
        for (int steps = 0; Scene::Find("Canvas/guideDlg"); FollowLesson())
            if (++steps == kMost) {
                TakePicture("lesson");
                const GameData& game = GameData::Instance();
                throw std::runtime_error("lesson " + std::to_string(game.guidId) + " has no end, step " + std::to_string(game.guidStep));
            }
    }
    static bool GoOn() {
        Ref<Object> button = WayOn();
        if (!button)
            return false;
        Frames(60);
        // The button may have gone during the 60 frames. The answer is still true, so Celebrate
        // looks again at what is there now.
        if (button)
            Touch(button->Position());
        return true;
    }
    // Touches what a lesson leaves bright.
    static bool FollowLight() {
        constexpr int kStep = 20;
        Ref<GuideBase> lesson = Scene::Find("Canvas")->GetDown<GuideBase>();
        if (!lesson || Scene::Find("zooMask"))
            return false;
        Frames(60);
        // Tries points 20 units apart, x from -660 to 660 and y from -370 to 370, and touches the
        // first one in a hole. A hole narrower than the step can slip through; then the answer is
        // false and Celebrate turns to GoOn.
        for (int x = -660; lesson && x < 667; x += kStep)
            for (int y = -370; y < 375; y += kStep)
                if (Vec3 place = Scene::Find("Canvas")->ToWorld({float(x), float(y)}); lesson->InHole(place)) {
                    Touch(place);
                    return true;
                }
        return false;
    }
    // What leads out of whatever lies on top of the map, or none
    static Object* WayOn() {
        // Within one dialog the order counts: OrderIngredientPay's leaveBtn comes before its
        // close, so a question that is shown gets its answer first.
        static const std::vector<std::string> kWays{
            "StroyDialogNew", "TaskCompDlg/view/okBtn", "OpenRoleDialog/view/desc/okBtn", "LevelDialog/view/okBtn",
            "CollectTips/view/okBtn", "ParachutePanel/view/close", "UseBaoshi/view/yesBtn", "StatueDialog/view/okBtn",
            "DxUpgrade/view/okBtn", "DailyTaskDlg/view/close", "GetRedAnimalDlg/view/okBtn", "SunDiaLog/view/close",
            "FollowPanel/view/close", "SignInDlg/view/close", "MergeRole/view/okBtn", "DialogDecTwo/view/okBtn",
            "OrderIngredientPay/view/sure/leaveBtn", "OrderIngredientPay/view/close", "DialogOrder/view/shop/close",
            "BuyLandDialog/view/close", "DxCompPay/view/sure/leaveBtn", "RoleAwakePay/view/sure/leaveBtn",
            "OpenBoxDlgNew/view/openBtn", "OpenBoxDlgNew/view/typelist1/content/card/btn", "SelectBoxConfigPanel/view/okBtn",
            "MagentPanel/close", "PetCardGetDlg/view/continue", "ZuruvLandActivityParts/view/ok"};
        // Children lie from back to front, so the search begins with the topmost. A part that
        // offers no shown button is passed over for the one below it.
        for (Object* part : std::views::reverse(Scene::Find("Canvas")->Children())) {
            if (!part->Shown())
                continue;
            for (const std::string& path : kWays)
                if (path == part->Name() || path.starts_with(part->Name() + "/"))
                    if (auto button = Scene::Find(path); button && button->Shown())
                        return button;
            // But for what players open for themselves
            if (auto dialog = part->Get<BaseDialog>(); dialog && !dialog->Closing() && part->Name() != "SettingDlg")
                if (auto close = part->Find("view/close"); close && close->Shown())
                    return close;
        }
        // Asking has an effect here: when no part offers a button, the mask goes, and the stored
        // travelGuide with it. FollowLight stands back while the mask exists, so that control gets
        // here.
        if (auto lead = Scene::Find("zooMask")) {  // they travel another day
            lead->Destroy();
            Store::Delete("travelGuide");
        }
        return Scene::Find("dailyMask") ? Scene::Find("PrefabmainPanel/goals/dailyTask").Get() : nullptr;
    }
    // No frame runs after the release; callers let time pass themselves.
    static void Touch(Vec3 place) {
        Input::Press(0, View::ToScreen(place));
        Frames(2);
        Input::Release(0);
    }
    // What the hand shows, and where there is none, the button.
    static void FollowLesson() {
        struct Move { int guidId, guidStep; Cell from, to; };
        static const Move kMoves[]{{0, 0, {-3, -1}, {-2, -2}},   {0, 1, {-2, -2}, {-3, -3}},  {0, 2, {-3, -3}, {-1, -3}},
                                   {101, 0, {-7, -10}, {-6, -10}}, {103, 0, {-7, 0}, {-6, -1}}, {103, 1, {-6, -1}, {-6, 0}},
                                   {105, 2, {-2, 7}, {-2, 6}}};
        Frames(120);
        if (auto lesson = Scene::Find("Canvas/guideDlg")) {
            auto speech = lesson->Find("box/paper");
            // Three points on the upper edge of the speech, left end, middle and right end, must
            // lie outside the hole in the dark.
            for (float side : {-0.5f, 0.f, 0.5f})
                EXPECT_FALSE(lesson->At<Veil>("dark").InHole(speech->ToWorld({side * speech->Size().x, speech->Size().y / 2})))
                    << "the speech covers what it is about";
        }
        const GameData& game = GameData::Instance();
        // Moves are found by lesson and step. Those of lesson 0 form a chain: what lands on {-2,
        // -2} is taken from there to {-3, -3}, and then to {-1, -3}.
        auto move = std::find_if(std::begin(kMoves), std::end(kMoves), [&](const Move& move) {
            return move.guidId == game.guidId && move.guidStep == game.guidStep;
        });
        // Carry, not Drag, because Drag would call Celebrate and come back here. Without a listed
        // move the next button is touched, and without that button a fixed cell, if the dialog is
        // still open.
        if (move != std::end(kMoves))
            Carry(move->from, move->to);
        else if (auto next = Scene::Find("Canvas/guideDlg/box/next"))
            Touch(next->Position());
        else if (Scene::Find("Canvas/guideDlg"))
            Touch(Grid::Centre({-2, 7}));
        Frames(120);
    }
    static void Drag(Cell from, Cell to) {
        Celebrate();
        Carry(from, to);
    }
    static void Carry(Cell from, Cell to) { CarryFrom(Grid::Stand(from), to); }
    static void CarryFrom(Vec3 from, Cell to) {
        Frames(30);  // a finger doesn't press twice at once
        Input::Press(0, View::ToScreen(from));
        Frames(2);
        // Stopping halfway for a frame makes this a movement with a point in between, not a jump
        // to the target.
        Input::Move(0, View::ToScreen((from + Grid::Centre(to)) * 0.5f));
        Frames(1);
        Input::Move(0, View::ToScreen(Grid::Centre(to)));
        Frames(2);
        Input::Release(0);
        Frames(2);
    }
    // Items by id, as the saved board has them; each must stand on the screen once, on its own cell.
    static std::map<std::string, int> Counts() {
        std::map<std::string, int> counts;
        int shown = 0;
        for (const auto& [key, tile] : GlobalManager::mainMapCtl().m_openDic) {
            EXPECT_EQ(key, tile->localPos);
            // A cell must be in the idle list exactly when its tile is empty and has no limit; an
            // index below zero means it isn't listed.
            bool free = GlobalManager::mainMapCtl().IsInIdleList(key) >= 0;
            EXPECT_EQ(free, tile->Empty() && !tile->limit) << key;
            Object* item = ItemCreateManager::Instance()->GetItemByLocal(key);
            EXPECT_EQ(bool(item), !tile->itemId.empty()) << key;
            if (!item)
                continue;
            EXPECT_EQ(item->Get<BaseMoveCtl>()->Tile()->itemId, tile->itemId);
            ++counts[tile->itemId];
            ++shown;
        }
        // Catches what the loop can't see, such as an item that stands on no open cell.
        EXPECT_EQ(shown, ItemCreateManager::Instance()->Count());
        return counts;
    }
    static inline int m_stride = 1;  // sixtieths of a second in each frame
};
