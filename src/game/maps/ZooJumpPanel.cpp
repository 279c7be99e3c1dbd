#include "game/maps/ZooJumpPanel.h"

#include <algorithm>
#include <vector>

#include "engine/anim/Tween.h"
#include "engine/assets/Layouts.h"
#include "engine/core/Scene.h"
#include "engine/data/Store.h"
#include "engine/input/Rest.h"
#include "engine/widgets/ScrollView.h"
#include "game/core/CommondInfo.h"
#include "game/core/GameData.h"
#include "game/core/Hooks.h"
#include "game/maps/EnterSceneItem.h"
#include "game/story/Stories.h"
#include "game/ui/GuideBase.h"
#include "game/ui/PopupQueue.h"
#include "game/ui/SawEnough.h"
#include "game/ui/SideButtons.h"

COMPONENT(ZooJumpPanel, BaseDialog);

static std::vector<ZooJumpPanel::Card>& Cards() {
    static std::vector<ZooJumpPanel::Card> cards;
    return cards;
}

bool ZooJumpPanel::Add(Card card) {
    auto at = std::ranges::upper_bound(Cards(), card.order, {}, &Card::order);
    Cards().insert(at, std::move(card));
    return true;
}

static const bool s_cards =
    ZooJumpPanel::Add({"mainEnter", 0, ZooJumpPanel::Home, [] { return true; }, [] {
        return CommondInfo::NameScene != "MainScene" && GameData::Instance().playInfo->CountTiLiEnough();
    }}) &&
    ZooJumpPanel::Add({"zooEnter", 20, ZooJumpPanel::Zoo, [] {
        constexpr int kHeardOf = 7;  // the player's level; from the next one on it can be seen from afar
        return GameData::Instance().playInfo->playerLevel > kHeardOf && Layouts::SceneExists("ZoomScene");
    }});

bool ZooJumpPanel::HasOthers() {
    return std::ranges::count_if(Cards(), [](const Card& card) { return card.shown(); }) > 1;
}

static const bool s_button = SideButtons::Add({"gongnengList", 2, "fudao", ZooJumpPanel::HasOthers});

namespace {
// On the button that leads here: its red point tells that another map calls.
class EnterRedIconCtl : public Component {
public:
    void OnShow() override { Start(Watch()); }

private:
    Task Watch() {
        for (;;) {
            UpdateRedPanel();
            co_await Seconds(1);
        }
    }
    void UpdateRedPanel() {
        redTrans->SetActive(std::ranges::any_of(Cards(), [](const ZooJumpPanel::Card& card) {
            return card.calls && card.shown() && card.calls();
        }));
    }

    Ref<Object> redTrans = Child("redPoint");
};
}
COMPONENT(EnterRedIconCtl, Component);

// The guide

static const char* const kGuide = "travelGuide";  // until the panel is opened, also after a restart

static Ref<GuideBase> s_mask;

bool ZooJumpPanel::Leads() { return s_mask && !s_mask->HasLetGo(); }

// Whoever has had enough of it only wants to play on.
static Object* Point(Object* target) {
    Object* mask = Layouts::Create("guidebase", Scene::Find("Canvas"));
    mask->SetName("zooMask");
    s_mask = mask->Get<GuideBase>();
    s_mask->Guid(target, GuideBase::Rounded);
    s_mask->ShowArrowUI(target, GuideBase::kAbove);
    s_mask->givenUp = [] { Store::Delete(kGuide); };
    return mask;
}

void ZooJumpPanel::ShowZooOpenGuid(int guide) {
    constexpr double kAtPlay = 25;  // the day's gift has come by then
    SideButtons::Update();
    auto display = Scene::Find("PrefabmainPanel");
    auto button = display ? display->Find("gongnengList/fudao") : nullptr;
    if (!button)
        return;
    Store::SetInt(kGuide, guide);
    if (PlayedFor() >= kAtPlay)  // nobody is led away who has just come
        Point(button);
}

// An expedition may have ended before anybody set out.
static bool LeadsSomewhere(int guide) {
    return std::ranges::any_of(Cards(), [=](const ZooJumpPanel::Card& card) { return card.guide == guide && card.shown(); });
}

// Who couldn't be led right after the talk is led when they seem to look for something to do.
static const bool s_again = Hooks::eachSecond.Add([] {
    constexpr double kRest = 10;
    const int guide = Store::Int(kGuide);
    if (guide && FingersRestFor() >= kRest && !PopupQueue::MapCovered() && LeadsSomewhere(guide) && SideButtons::Of("fudao") && !s_mask)
        ZooJumpPanel::ShowZooOpenGuid(guide);
});

static const bool s_sequels = Stories::AddSequel(2310, [] { ZooJumpPanel::ShowZooOpenGuid(ZooJumpPanel::Zoo); }) &&
                              Stories::AddSequel(79999, [] { ZooJumpPanel::ShowZooOpenGuid(ZooJumpPanel::Exploration); });

static const bool s_opener = DialogManager::Add("OpenJumpPanel", {
    .layout = "ZooJumpPanel", .again = DialogManager::Again::Nothing, .sound = "popup_tabs",
    .pass = [](Object& dialog, const Value& guide) {
        const int* asked = guide.If<int>();
        dialog.Get<ZooJumpPanel>()->isGuid = asked && *asked ? *asked : Store::Int(kGuide);
        Store::Delete(kGuide);
        if (s_mask)
            s_mask->Leave();
    }});

// The panel

void ZooJumpPanel::InitUI() {
    auto& list = At<ScrollView>("view/maps");
    Object* target = nullptr;
    for (const Card& card : Cards()) {
        if (!card.shown())
            continue;
        Object* map = Layouts::Create(card.layout, list.Content());
        map->Get<EnterSceneItem>()->ShowByScene();
        if (isGuid != None && card.guide == isGuid && map->Find("go")->Active())  // or the player is there already
            target = map;
    }
    if (!target)
        return;
    // When the panel has come in, that one alone is bright. Nobody has to go there now.
    After(&Owner(), 0.5f, [this, target = Ref<Object>(target), &list] {
        list.GlideTo(list.OffsetOf(*target), 0);
        Point(target->Find("go"))->SetParent(&Owner());
    });
}
