/*
 * Shows a short note on the map for a finished task. Praise waits until the map is free, drops a
 * note that has become needless or is already on show, and otherwise creates the object and fills
 * it in. The object then runs ComeAndGo by itself: it drops in, stays a while, flies to the task
 * button or fades, and destroys itself.
 */
#include "game/life/tasks/TasksComp.h"

#include <algorithm>

#include "engine/anim/Tween.h"
#include "engine/assets/Layouts.h"
#include "engine/core/Clock.h"
#include "engine/core/Scene.h"
#include "engine/draw/Image.h"
#include "engine/draw/Label.h"
#include "engine/sound/Sounds.h"
#include "game/core/Texts.h"
#include "game/core/rows/ItemRows.h"
#include "game/life/tasks/DailyTaskModel.h"
#include "game/life/tasks/NewbieTaskModel.h"
#include "game/life/tasks/WeeklyTaskModel.h"
#include "game/ui/PopupQueue.h"

COMPONENT(TasksComp, Component);

static bool IsClaimed(int desc) {
    const Goals* lists[] = {&DailyTaskModel::Instance(), &WeeklyTaskModel::Instance(), &NewbieTaskModel::Instance()};
    return std::ranges::none_of(lists, [=](const Goals* list) { return list->HasRewardFor(desc); });
}

// Two lists may ask for the same: one word of praise is enough. Whoever has claimed its reward on the page that covered the map needs none.
Task TasksComp::Praise(int desc, std::string icon) {
    // Shared by all calls, so that each finds the note created before it.
    static Ref<Object> last;
    const bool waits = PopupQueue::MapCovered();
    while (PopupQueue::MapCovered())
        co_await Seconds(0.5f);
    // waits was read before the loop, because after it the map is uncovered in either case.
    // Without a wait, the claim isn't looked up.
    if (waits && IsClaimed(desc))
        co_return;
    Object* before = last && !last->Dying() ? last.Get() : nullptr;
    if (before && before->At<Label>("view/text").GetText() == Texts::WithSprites(desc))
        co_return;
    last = Layouts::Create("TaskComp", Scene::Find("Canvas"));
    last->Get<TasksComp>()->UpdateDlg(desc, icon);
    // Two places take turns: if the note before is at 0, this one goes to -84; if that one is at
    // -84, this one goes to 0.
    if (before)
        last->SetLocalPosition({0, before->LocalPosition().y < 0 ? 0.f : -84.f});
}

void TasksComp::UpdateDlg(int desc, const std::string& icon) {
    At<Label>("view/text").SetText(Texts::WithSprites(desc));
    At<Image>("view/icon").SetPicture(ItemRows::IconOf(icon));
}

Task TasksComp::ComeAndGo() {
    auto view = Owner().Find("view");
    Vec3 place = view->LocalPosition();
    Sounds::Play("popup_new_recipe");
    view->SetLocalPosition(place + Vec3(0, 90));
    view->SetAlpha(0);
    MoveLocal(view, place, 0.35f).SetEase(Ease::OutBack);
    FadeTo(view, 1, 0.2f);
    constexpr double kStays = 1.8;
    // Ends after 1.8 seconds, or sooner if something covers the map, in which case the note fades
    // instead of flying.
    for (const double until = Clock::Time() + kStays; Clock::Time() < until && !PopupQueue::MapCovered();)
        co_await NextFrame();
    auto button = Scene::Find("PrefabmainPanel/goals/dailyTask");
    if (button && !PopupQueue::MapCovered()) {
        MoveTo(view, button->Position(), 0.45f).SetEase(Ease::InCubic);
        ScaleTo(view, 0.15f, 0.45f).SetEase(Ease::InCubic);
        co_await Seconds(0.45f);
        PunchScale(button, 0.2f, 0.3f);
    } else {
        FadeTo(view, 0, 0.3f);
        co_await Seconds(0.3f);
    }
    Owner().Destroy();
}
