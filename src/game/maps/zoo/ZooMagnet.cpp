// The magnet in the zoo: equal animals gather round the one that is tapped.

#include "engine/core/Object.h"
#include "engine/core/Scene.h"
#include "game/board/ItemSceneTips.h"
#include "game/board/Likes.h"
#include "game/core/CommondInfo.h"
#include "game/land/FeiJIItem.h"
#include "game/land/MapVeil.h"
#include "game/maps/zoo/RoleData.h"
#include "game/shop/offers/Magnet.h"
#include "game/ui/SideButtons.h"

constexpr int kFromLevel = 9;

// Also for who has paid before the zoo has one to give
static MagnetInfo* Info() {
    constexpr int kZoos = 2;
    auto& magnet = RoleData::Instance().magnetInfo;
    if (!magnet) {
        magnet = std::make_shared<MagnetInfo>();
        magnet->isfree = true;
        magnet->type = kZoos;
        RoleData::SaveRoleData();
    }
    return magnet.get();
}

static void Show(Object* thing, bool shown) {
    if (thing)
        thing->SetLocalScale(shown ? 1 : 0);
}

// Planes, and the bubbles that would hide what shines
static std::vector<Ref<Object>> s_hidden;

template <class T>
static void Hide() {
    for (T* part : Scene::FindAll<T>()) {
        s_hidden.emplace_back(&part->Owner());
        part->Owner().SetActive(false);
    }
}

static void Hold(bool on) {
    static std::vector<Ref<BaseItem>> lifted;
    CommondInfo::zoousemagent = on;
    MapVeil::Show(on);
    Show(Scene::Find("Canvas/ui").Get(), !on);  // the zoo itself may be gone
    Show(Scene::Find("guests").Get(), !on);
    Likes::Lower(std::exchange(lifted, {}));
    for (Object* part : std::exchange(s_hidden, {}))
        if (part)
            part->SetActive(true);
    if (!on)
        return;
    lifted = Likes::Lift(*ItemCreateFactory::Shown());
    Hide<FeiJIItem>();
    Hide<ItemSceneTips>();
}

static const bool s_magnet = Magnet::Add({.scene = "ZoomScene", .info = Info, .use = Hold});

static const bool s_button =
    SideButtons::Add({"btnlist", 2, "magnetbtn", [] {
        const auto& magnet = RoleData::Instance().magnetInfo;
        return RoleData::Instance().ShownLevel() >= kFromLevel || (magnet && magnet->GetLeftDuration() > 0);
    }});
