/*
 * Shows one street as the saved data has it and plays the building of a house. InitArea decides
 * whether the street is seen at all and then has UpdatePart set each part to its open or unopen
 * look. ShowBuildAction saves first and starts Build, which animates the part, refreshes this
 * street and the next, and releases the news that was held back meanwhile. The small touch
 * components at the end let a finished house bounce and pass a tap on an unfinished one to its
 * mark.
 */
#include "game/maps/town/FairytownPartItem.h"

#include <cmath>

#include "engine/anim/Tween.h"
#include "engine/assets/Layouts.h"
#include "engine/core/Scene.h"
#include "engine/core/Strings.h"
#include "engine/input/Collider.h"
#include "engine/input/Touch.h"
#include "engine/sound/Sounds.h"
#include "game/core/EventManager.h"
#include "game/core/rows/SeasonRows.h"
#include "game/maps/town/FairytownBuild.h"
#include "game/maps/town/FairytownDataCtl.h"

COMPONENT(FairytownPartItem, Component, ShowBuildAction);
SETTINGS(FairytownPartItem, areaId, cell, ground, tone);

static FairytownDataCtl& Town() { return FairytownDataCtl::Instance(); }

void FairytownPartItem::Sort(Object& thing) {
    // The order comes from the thing's own height, not from that of each picture, so a house stays
    // together as one layer. At y = -2 it gets 20, at y = 1.5 it gets -15, and the lower one is
    // drawn on top.
    for (Visual* look : thing.AllDown<Visual>(true))
        look->SetOrder(int(std::lrint(-10 * thing.Position().y)));
}

void FairytownPartItem::OnCreate() {
    // The street has to be in place before the sorting, which reads world positions.
    Owner().SetPosition(Grid::Centre(Middle()));
    for (Object* thing : Owner().Children())
        if (thing->Name() != "done")
            Sort(*thing);
    // Each light is sorted by itself; sorting "done" as a whole would give them all one order.
    for (Object* light : Owner().Find("done")->Children())
        Sort(*light);
}

Sought<Object> FairytownPartItem::Thing(int partId) const {
    return Owner().Find(partId == FairytownAreaInfo::kStatue ? "statue" : "part" + ToText(partId));
}

void FairytownPartItem::InitArea() {
    auto area = Town().fairytownData->GetZuruvTownArenInfo(areaId);
    Owner().SetActive(area && area->mapisopen);
    // A missing record leaves the street inactive as well. This check protects InitPart and
    // ShowDone, which use the record without testing it.
    if (Owner().Active())
        UpdatePart();
}

void FairytownPartItem::UpdatePart() {
    for (const auto& house : SeasonRows::GetZuruvTownConfig(areaId))
        InitPart(house->partid);
    if (Thing(FairytownAreaInfo::kStatue))
        InitPart(FairytownAreaInfo::kStatue);
    // UpdatePart also runs on a plain refresh, so the lamps appear here without growing.
    ShowDone(false);
}

void FairytownPartItem::InitPart(int partId) {
    auto area = Town().fairytownData->GetZuruvTownArenInfo(areaId);
    auto thing = Thing(partId);
    bool built = partId == FairytownAreaInfo::kStatue ? area->statuebuild : area->PartIsOpen(partId);
    thing->Find("open")->SetActive(built);
    thing->Find("unopen")->SetActive(!built);
    if (!built)
        thing->At<FairytownBuild>("unopen/build").UpdateBuild(areaId, partId);
}

void FairytownPartItem::GoOn() const {
    // The state is the outer loop, so a buildable part anywhere in the street goes before a
    // waiting one that is found sooner. Only for a waiting one is the mark clicked too.
    for (auto state : {FairytownBuild::Buildable, FairytownBuild::Waiting})
        for (FairytownBuild* mark : Owner().AllDown<FairytownBuild>())
            if (mark->Now() == state) {
                EventManager::dispatchEvent(EventType::MOVECAMERA, mark->Owner().Parent()->Position());
                return state == FairytownBuild::Waiting ? mark->ClickMark() : void();
            }
}

// A whole street has its lamps on, for good.
void FairytownPartItem::ShowDone(bool lightsUp) {
    auto area = Town().fairytownData->GetZuruvTownArenInfo(areaId);
    auto done = Owner().Find("done");
    done->SetActive(area->AllPartComplete());
    if (done->Active() && lightsUp)
        for (Object* light : done->Children())
            ScaleTo(light, 0, 0.5f).From().SetEase(Ease::OutBack);
}

// It is built and saved at once; the player sees it grow, and hears afterwards what it has brought.
void FairytownPartItem::ShowBuildAction(int partId) {
    // Nothing is built or saved if the part can't be built at the moment of the tap.
    if (!Town().CanBuild(areaId, partId))
        return;
    // The hold has to come before the saving, so that whatever news it brings queues up in
    // FairytownScene until Build lets it go.
    Owner().SendUp("HoldNews", true);
    Town().BuildPartCompete(areaId, partId);
    Start(Build(partId));
}

Task FairytownPartItem::Build(int partId) {
    // An early return added below would have to hide the mask and send HoldNews false as well, or
    // the news would stay held.
    auto mask = Scene::Find("Canvas")->Find("maskbg");
    mask->SetActive(true);
    auto thing = Thing(partId);
    thing->Find("unopen")->SetActive(false);
    auto open = thing->Find("open");
    open->SetActive(true);
    Sounds::Play("gnome_build");
    Layouts::Create("townDust", thing);
    // The house starts flat, shoots up to 1.14 of its height in 0.45 s and settles by 0.85 s, just
    // within the 0.9 s wait below. The tenant pops up from 0.8 s to 1.2 s, before the refresh at
    // 1.4 s.
    open->SetLocalScale({1.15f, 0, 1});
    Sequence::On(open).Append(ScaleTo(open, {0.9f, 1.14f, 1}, 0.45f).SetEase(Ease::InOutSine)).Append(ScaleTo(open, 1, 0.4f).SetEase(Ease::OutBack));
    if (auto tenant = open->Find("who"))
        ScaleTo(tenant, 0, 0.4f).From().SetDelay(0.8f).SetEase(Ease::OutBack);
    co_await Seconds(0.9f);
    Sounds::Play("drift_click");
    co_await Seconds(0.5f);
    UpdatePart();
    // This comes after UpdatePart, which shows the lamps at rest; here they grow if the street has
    // just been completed.
    ShowDone(true);
    // Progress here can change what the next street's marks say. If there is no such street, next
    // is empty.
    if (auto next = PartOf<FairytownPartItem>(Owner().Parent()->Find("area" + ToText(areaId + 1))); next && next->Owner().Active())
        next->UpdatePart();
    mask->SetActive(false);
    Owner().SendUp("HoldNews", false);
}

namespace {
class House : public Component, public Touchable {
public:
    void OnFirstFrame() override {
        // The box is narrower and lower than the picture: a house of 2 by 3 gets one 1.6 wide,
        // centred, and 2.55 high from its foot.
        Vec2 size = Owner().Size();
        Owner().Add<Collider>().SetBox({-size.x * 0.4f, 0, size.x * 0.8f, size.y * 0.85f});
    }
};

// One that isn't built yet answers as its mark does.
class HouseToCome : public House {
public:
    void OnClick(const Touch&) override {
        if (auto mark = Owner().Parent()->Find("build"); mark->Active())
            mark->Get<FairytownBuild>()->ClickMark();
    }
};

// One that is there bounces when it is tapped.
class ScaleNode : public House {
public:
    void OnClick(const Touch&) override {
        // A tap during a bounce is ignored, so that two sequences don't pull at the same scale.
        if (Tweens::Running(&Owner()))
            return;
        Sounds::Play("object_tap");
        Sequence::On(&Owner()).Append(ScaleTo(&Owner(), 0.8f, 0.1f)).Append(ScaleTo(&Owner(), 1, 0.1f));
    }
};
}
COMPONENT(HouseToCome, Component);
COMPONENT(ScaleNode, Component);
