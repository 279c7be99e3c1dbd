#include "engine/anim/Tween.h"
#include "engine/core/Object.h"
#include "engine/input/Rest.h"
#include "game/core/EventManager.h"
#include "game/core/GameData.h"
#include "game/core/Hooks.h"
#include "game/player/gallery/HiddenThingsWay.h"
#include "game/player/gallery/PictureChapters.h"
#include "game/ui/DialogManager.h"
#include "game/ui/Guide.h"
#include "game/ui/SideButtons.h"

namespace {
// The way to the gallery. It tells when a picture has opened.
class FindFaultBnt : public Component {
public:
    void OnShow() override;
    void OnHide() override;
    void UpdateView() { redPoint->SetActive(PictureChapters::AnyCalls()); }
    void OpenFindFaultDlg() { DialogManager::Call("OpenFindFaultDlg", 1); }

private:
    void UpdateRedPoint(const EventData&) { UpdateView(); }
    void ShowTips(const EventData&);

    Ref<Object> redPoint = Child("redPoint"), progress = Child("progress");
};
}
COMPONENT(FindFaultBnt, Component, UpdateView, OpenFindFaultDlg);

static const bool s_button = SideButtons::Add({"gongnengList", 3, "findFaultbtn", [] {
    constexpr int kFriends = 2;
    return GameData::Instance().playInfo->roleLevel >= kFriends;
}});

// Whoever has left for the map before the first hidden thing is led back to the pictures, once: not on the way out, but when they
// come again and seem to look for something to do.
static Guide s_wayBack(Guide::Kept("galleryWay"), HiddenThingsWay::Leads,
                       {{.mark = 1, .find = [] { return SideButtons::Of("findFaultbtn"); }, .text = 8991}});

void FindFaultBnt::OnShow() {
    if (HiddenThingsWay::Leads())
        Hooks::eachSecond.Add(this, [] {
            constexpr double kRest = 10;
            if (HiddenThingsWay::Leads() && FingersRestFor() >= kRest)
                s_wayBack.Begin();
        });
    progress->SetActive(false);
    EventManager::addEventListener(EventType::ONUPDATEFINDFAULTRED, {this, &FindFaultBnt::UpdateRedPoint});
    EventManager::addEventListener(EventType::ONOPENFINDFAULTLEVEL, {this, &FindFaultBnt::ShowTips});
}

void FindFaultBnt::OnHide() {
    EventManager::removeEventListener(EventType::ONUPDATEFINDFAULTRED, {this, &FindFaultBnt::UpdateRedPoint});
    EventManager::removeEventListener(EventType::ONOPENFINDFAULTLEVEL, {this, &FindFaultBnt::ShowTips});
}

void FindFaultBnt::ShowTips(const EventData&) {
    progress->SetActive(true);
    Tweens::Kill(progress);
    After(progress, 2, [tips = progress] { tips->SetActive(false); });
}
