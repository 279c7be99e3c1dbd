/*
 * Builds the valley from the saved records and shows what changes when work there ends. OnCreate
 * lays the ground and the mist, makes the walkers and places the things; the first frame sets up
 * the blanket and then the explorers. The walkers report back through two signals: works hangs a
 * clock over the thing, and done leads to CompleteEvent, which lets the model finish the work
 * before anything is shown. The things are kept by itemindex, and the walkers' ground has to
 * follow what StandsInTheWay says of them. Searches pick a thing or a box and end in Show, which
 * moves the camera there.
 */
#include "game/maps/valley/ExplorSceneView.h"

#include <algorithm>

#include "engine/anim/Tween.h"
#include "engine/core/Lists.h"
#include "engine/core/Scene.h"
#include "engine/core/Strings.h"
#include "engine/draw/Image.h"
#include "engine/sound/Sounds.h"
#include "game/board/BaseItem.h"
#include "game/board/GameCameraCtl.h"
#include "game/core/Hooks.h"
#include "game/maps/valley/ExplorBoxItem.h"
#include "game/maps/valley/ExplorItemCreate.h"
#include "game/maps/valley/ExplorOpenCtl.h"
#include "game/maps/valley/ExplorSceneItem.h"
#include "game/maps/valley/ExplorSights.h"
#include "game/ui/FlyingReward.h"
#include "game/ui/Moment.h"

COMPONENT(ExplorSceneView, Component, OpenClound);

static ExplorModel& Model() { return ExplorModel::Instance(); }

// The land

void ExplorSceneView::OnCreate() {
    // Set before the things are made, because their bubbles ask the view about the mist.
    s_shown = this;
    Model().Enter();
    LayLand();
    // The walkers come before PlaceThings, which opens and blocks cells on their ground.
    m_walkers = &Object::Create("explorers", &Owner())->Add<ExplorTargetCtl>();
    m_walkers->works.Listen(this, [this](const auto& worker) { Thing(worker->workobjindex)->ShowCdTime(worker); });
    m_walkers->done.Listen(this, [this](const auto& worker) { CompleteEvent(*worker); });
    PlaceThings();
    Frame();
}

void ExplorSceneView::LayLand() {
    auto& ground = Object::Create("ground", &Owner())->Add<TileMap>();
    for (int part = 0; part < ExplorGround::parts; ++part) {
        bool open = Model().AreaIsOpen(part);
        // A closed part has a cloud map of its own, so that OpenClound can fade it without
        // touching the others.
        TileMap* cloud = open ? nullptr : &Object::Create("cloud" + ToText(part), &Owner())->Add<TileMap>();
        if (cloud) {
            cloud->SetLayer(Layer::Default, cloudOrder);
            m_clouds[part] = cloud;
        }
        Rect around = ExplorGround::Around(part);
        // Half steps keep cells between two full steps from being missed. The same cell then turns
        // up more than once, and Has skips it.
        for (float x = around.x; x < around.x + around.w; x += Grid::width / 2)
            for (float y = around.y; y < around.y + around.h; y += Grid::height / 2) {
                Cell cell = Grid::At({x, y});
                Vec2 place = Grid::Centre(cell).XY() / View::unit;
                // The rectangles around the parts may overlap, so a cell is laid only by the part
                // that PartAt names.
                if (ground.Has(cell) || ExplorGround::PartAt(place) != part)
                    continue;
                // GroundAt wants the place as seen from the middle of its part.
                place -= ExplorGround::MiddleOf(part);
                ground.Set(cell, ExplorConfigManager::GroundAt(part, place.x, place.y));
                if (cloud)
                    cloud->Set(cell, "fog");
            }
    }
    // Needs the finished ground, for its bounds and to see which cells are still empty.
    PlantWoods(ground);
    Object::Create("sights", &Owner())->Add<ExplorSights>();
}

void ExplorSceneView::OpenGround(int part) {
    // Opening comes before blocking, here and in both callers: the things of a part are marked on
    // its ground afterwards.
    m_walkers->ground.Open(part);
    ExplorSights::Spare(m_walkers->ground, part, At<TileMap>("ground"));
}

// Nobody sees where they end.
void ExplorSceneView::PlantWoods(const TileMap& ground) {
    constexpr float kDeep = 9;
    auto& woods = Object::Create("woods", &Owner())->Add<TileMap>();
    woods.SetLayer(Layer::zuidiceng, 3);
    woods.SetTint(Color::Hex("#C4D6DC"));
    // The bounds are a plain rectangle, so gaps within it where no ground lies are planted as
    // well. The border is 9 deep at the sides and 4.5 above and below.
    Rect around = ground.Bounds().Grown(kDeep, kDeep / 2);
    for (float x = around.x; x < around.x + around.w; x += Grid::width / 2)
        for (float y = around.y; y < around.y + around.h; y += Grid::height / 2)
            if (Cell cell = Grid::At({x, y}); cell.x % 2 == 0 && cell.y % 2 == 0 && !ground.Has(cell))  // a tree for four
                woods.Set(cell, "wood");
}

// It is evening until the morning is found under the temple's roof.
void ExplorSceneView::ShowLight(float seconds) const {
    constexpr int kRoofHatch = 80505, kTemple = 5;
    const auto& things = Model().explorData->sceneItemDatas;
    // The hatch alone decides on the morning, which goes before the open temple in the choice of
    // the sky.
    bool morning = std::ranges::any_of(things, [](const auto& thing) { return thing->objid == kRoofHatch && thing->isrepair; });
    if (auto sky = Scene::Find("sky"))
        sky->Get<Sprite>()->SetPicture(morning ? "valley/far_day" : Model().AreaIsOpen(kTemple) ? "valley/far_bare" : "valley/far");
    auto dusk = Scene::Find("dusk");
    // This is called after each finished work, so a dusk that has already gone is left alone.
    if (dusk && morning && dusk->Alpha() > 0)
        FadeTo(dusk, 0, seconds);
}

void ExplorSceneView::PlaceThings() {
    for (int part = 0; part < ExplorGround::parts; ++part)
        if (Model().AreaIsOpen(part))
            OpenGround(part);
    // The room of the blanket is kept off the walkers' ground.
    m_walkers->ground.Spare(ExplorItemCreate::corner, ExplorItemCreate::wide, ExplorItemCreate::high);
    for (const auto& data : Model().explorData->sceneItemDatas) {
        // A saved thing without a place in the config is left out, as Init couldn't position it.
        // Thing gives null for its index.
        if (!ExplorModel::PlaceOf(data->itemindex))
            continue;
        auto& thing = Object::Create(ToText(data->objid), &Owner())->Add<ExplorSceneItem>();
        thing.Init(data);
        m_things[data->itemindex] = &thing;
        // What isn't open yet blocks nothing here; OpenClound sees to it when the mist lifts.
        if (data->isopen && thing.StandsInTheWay())
            m_walkers->ground.Block(thing.Owner().Position(), true);
    }
    for (const auto& box : ExplorConfigManager::Boxes())
        if (!Model().BoxIsOpen(*box) || ExplorBoxItem::Stays(*box))
            Object::Create("box", &Owner())->Add<ExplorBoxItem>().Init(box);
}

// As far as the player has come
void ExplorSceneView::Frame() const {
    auto camera = Scene::Find<GameCameraCtl>();
    if (!camera)
        return;
    // The corners start the wrong way round, so the first part sets both.
    Vec2 low(1e6f, 1e6f), high(-1e6f, -1e6f);
    for (int part : Model().explorData->openareaids) {
        Rect around = ExplorGround::Around(part);
        low = {std::min(low.x, around.x), std::min(low.y, around.y)};
        high = {std::max(high.x, around.x + around.w), std::max(high.y, around.y + around.h)};
    }
    constexpr float kEdge = 3;
    // The frame is drawn in, not widened: parts from 0 to 10 and 8 to 20 give 0 to 20, and the
    // camera gets 3 to 17.
    camera->bounds = Rect{low.x, low.y, high.x - low.x, high.y - low.y}.Grown(-kEdge, -kEdge / 2);
}

void ExplorSceneView::OnFirstFrame() {
    // Finished work throws its finds on the blanket, so that is set up before the explorers take
    // up theirs.
    ItemCreateFactory::Shown()->InitCreateItem();
    m_walkers->InitNpcInfo();
    ShowLight(0);
}

void ExplorSceneView::OpenClound(int area) {
    constexpr float kMistLifts = 0.8f, kFirstLook = 2;
    LookOn(kMistLifts + kFirstLook);
    auto cloud = m_clouds.find(area);
    if (cloud != m_clouds.end() && cloud->second) {
        Object* mist = &cloud->second->Owner();
        // The mist is destroyed when it has faded, but its entry goes at once, so a second call
        // for the area finds nothing to fade.
        FadeTo(mist, 0, kMistLifts).OnEnd([mist] { mist->Destroy(); });
        m_clouds.erase(cloud);
    }
    Sounds::Play("map_unlock");
    OpenGround(area);
    // Only now are the things of this part marked, after OpenGround has opened the cells they
    // stand on.
    for (const auto& [index, thing] : m_things)
        if (thing->Data()->arenaid == area && thing->StandsInTheWay())
            m_walkers->ground.Block(thing->Owner().Position(), true);
    Frame();
    // Things under the mist didn't answer taps and had no bubble, so they are asked again.
    UpdateTaskFlags();
    Owner().SendDown("WanderOn");
    // The camera goes to something that can be finished right away, or else to the middle of the
    // new part.
    if (ExplorSceneItem* thing = CanBeDoneIn(area))
        return Show(thing->Owner());
    constexpr float kHorizon = 184 * View::unit;  // above the middle of what stands there: one sees how far it goes
    EventManager::dispatchEvent(EventType::MOVECAMERA, Vec3(ExplorGround::Around(area).Centre() + Vec2(0, kHorizon)));
}

// What a task wants there, and for which everything lies on the blanket already
ExplorSceneItem* ExplorSceneView::CanBeDoneIn(int area) const {
    for (const auto& [index, thing] : m_things) {
        const ExplorSceneItemData& data = *thing->Data();
        // Things without needitems are left out, because CanCompleteBuild holds for an empty list
        // too.
        if (data.arenaid == area && Model().AnswersTap(data) && Model().IsNeedInTask(data.objid) && !ExplorModel::RowOf(data)->needitems.empty()
            && thing->CanCompleteBuild())
            return thing;
    }
    return nullptr;
}

// Work

ExplorSceneItem* ExplorSceneView::Thing(int index) const {
    // Null for an index that was never placed, so callers with an index from outside have to
    // check.
    auto thing = m_things.find(index);
    return thing == m_things.end() ? nullptr : thing->second.Get();
}

void ExplorSceneView::UpdateTaskFlags() {
    // Inactive things have been removed or have no row to read a wish from.
    for (const auto& [index, thing] : m_things)
        if (thing->Owner().Active())
            thing->UpdateTaskFlag();
}

// Stamina that was spent there moves three things on, as long as they aren't full.
void ExplorSceneView::ShowGains(const ExplorModel::Done& done, Vec3 place, Object& thing) const {
    if (done.tili)
        FlyingReward::FlyGoldItem(ExplorOpenCtl::stamina, place, done.tili);
    if (done.points && (done.scores || done.sprints))
        BaseItem::ShowNumber(thing, done.scores ? "explorscore" : "explorsprint", done.points);
    // With both gains the second number waits half a second, or it would cover the first.
    if (done.points && done.scores && done.sprints)
        After(&thing, 0.5f, [&thing, points = done.points] { BaseItem::ShowNumber(thing, "explorsprint", points); });
    auto fly = [&](const char* what, bool counts) {
        // At most five pictures fly, however many points there are: 3 points send 3, and 12 send
        // 5.
        if (done.points && counts)
            FlyingReward::FlySceneGoldItem(what, place, std::min(done.points, 5));
    };
    fly("explorscore", done.scores);
    fly("explorsprint", done.sprints);
    fly("tilibanktili", ExplorOpenCtl::Instance().BankIsOpen());
}

// Everything is saved by then; what flies only shows it.
void ExplorSceneView::CompleteEvent(ExplorNpcInfo& explorer) {
    if (!Model().IsOn() || !explorer.workdstate)
        return;
    // Looked up before Complete, which is handed the explorer's record and may change it.
    ExplorSceneItem& thing = *Thing(explorer.workobjindex);
    constexpr float kIsSeen = 1.2f;  // before anything flies over what is so large
    // It lives until the end of the method, so it covers the finds and the gains below.
    const FlyingReward::Later later(thing.IsHigh() ? kIsSeen : FlyingReward::Later::Seconds());
    auto done = Model().Complete(explorer);
    Vec3 place = thing.Owner().Position();
    ExplorItemCreate::Blanket().Throw(done.items, place);
    // Work can change a second thing, the guest. An index of 0 means there is none.
    for (int changed : {done.index, done.guest})
        if (ExplorSceneItem* look = changed ? Thing(changed) : nullptr) {
            look->UpdateItem();
            look->Pop();
        }
    // Complete has changed the record by now, so this frees the cell of what has gone or opened a
    // way.
    if (!thing.StandsInTheWay())
        m_walkers->ground.Block(place, false);
    ShowGains(done, place, thing.Owner());
    if (done.area) {  // first one sees what has become of the thing
        constexpr float kLook = 2;
        LookOn(kLook + 0.1f);
        // The area is copied, since done ends with this method and the mist lifts two seconds
        // later.
        After(&Owner(), kLook, [this, area = done.area] { OpenClound(area); });
    }
    constexpr float kSunrise = 6;
    ShowLight(kSunrise);
    UpdateTaskFlags();
    Owner().SendDown("WanderOn");
}

// Searches

void ExplorSceneView::Hear(bool on) {
    // One table serves for both switching on and off, so an event added here is also dropped
    // again.
    EventManager::Hear(on, this, {
        {EventType::EXPLORSEARCHEVENT, &ExplorSceneView::OnSearchItemEvent},
        {EventType::UPDATEEMPTYTILE, &ExplorSceneView::OnBlanketEvent},
        {EventType::COMPOSENEWITEM, &ExplorSceneView::OnComposeNewEvent},
    });
}

// A merge changes many cells, and is looked at once.
void ExplorSceneView::OnBlanketEvent(const EventData&) {
    // The first event of a merge starts the task, and those that follow find it running. The view
    // is a parameter and not captured: the lambda is gone after this statement, while a coroutine
    // keeps its parameters.
    if (!m_asking.Running())
        m_asking = Start([](ExplorSceneView* self) -> Task {
            co_await NextFrame();
            self->UpdateTaskFlags();
        }(this));
}

void ExplorSceneView::OnComposeNewEvent(const EventData& event) {
    int itemId = ToInt(event.data.To<std::string>());
    int count = int(ExplorItemCreate::Blanket().GetItemsById(itemId).size());
    // The new item is counted with its equals on the blanket, and the model says whether that
    // completes something a task wants.
    auto data = Model().IsOn() ? Model().CheckCanCompleteTask({itemId, count}) : nullptr;
    if (ExplorSceneItem* thing = data ? Thing(data->itemindex) : nullptr)
        canBeDone(*thing);
}

// The panel comes when the camera is there, and finds its room on the screen then.
void ExplorSceneView::Show(Object& thing) {
    EventManager::dispatchEvent(EventType::MOVECAMERA, thing.Position());
    // Stops an earlier search that is still waiting, so that just the last thing tells what it
    // wants. The Ref covers a thing that goes away during the wait.
    m_showing.Stop();
    m_showing = Start([](Ref<Object> thing) -> Task {
        constexpr float kArrives = 0.55f;
        co_await Seconds(kArrives);
        if (thing)
            thing->Send("Tell");
    }(&thing));
}

// To the middle of the screen, of those that one could work on; or else where somebody works already, or will when a task asks.
ExplorSceneItem* ExplorSceneView::Nearest(const std::vector<ExplorModel::Thing>& things) const {
    ExplorSceneItem* nearest = nullptr;
    Vec3 middle = View::Main()->Owner().Position();
    auto rank = [=](const ExplorSceneItem& thing) {
        int waits = Model().AnswersTap(*thing.Data()) ? 0 : Model().At(thing.Data()->itemindex) ? 1 : 2;
        // Pairs compare their first part first: a thing 8 away that answers a tap comes before one
        // 1 away where somebody works. Depth is left out, as the camera has its own.
        return std::pair(waits, (thing.Owner().Position() - middle).XY().Length());
    };
    for (const auto& data : things)
        if (ExplorSceneItem* thing = Thing(data->itemindex); thing && (!nearest || rank(*thing) < rank(*nearest)))
            nearest = thing;
    return nearest;
}

// To one of them. What still lies in the mist is there when that has lifted.
void ExplorSceneView::Search(const std::vector<int>& objids) {
    std::vector<ExplorModel::Thing> things;
    // Things of all the ids are gathered before one is chosen, so an open one of the last id goes
    // before a hidden one of the first.
    for (int objid : objids)
        std::ranges::copy(Model().GetOpneSceneDatas(objid), std::back_inserter(things));
    if (ExplorSceneItem* thing = Nearest(things))
        return Show(thing->Owner());
    for (int objid : objids)
        if (auto hidden = Model().GetNoOpenSceneData(objid))
            return LeadIntoMist(hidden->arenaid);
}

// To the thing or the box that opens a part, which may lie in the mist itself
void ExplorSceneView::LeadIntoMist(int area) {
    auto opens = [=](const auto& place) { return place->openareaid == area; };
    auto thing = First(ExplorConfigManager::Things(), opens);
    auto box = First(ExplorConfigManager::Boxes(), opens);
    // If the opener lies in a closed part itself, the search goes on for what opens that one. With
    // 4 opened from 3 and 3 from an open 2, the player is led to the opener of 3.
    int before = thing ? thing->arenaid : box ? box->arenaid : 0;
    if (!Model().AreaIsOpen(before))
        return LeadIntoMist(before);
    if (thing)
        return Show(Thing(thing->itemindex)->Owner());
    // Boxes aren't kept by index like the things, so the one in the scene is found by its config
    // entry.
    for (auto* shown : Scene::FindAll<ExplorBoxItem>())
        if (shown->Box() == box)
            Show(shown->Owner());
}

// A find may only have to be merged.
void ExplorSceneView::SearchTask(const ExplorTaskConfig& task) {
    std::vector<int> ids;
    for (const std::string& id : Split(task.needitem, ','))
        ids.push_back(ToInt(id));
    // For such a task the list names things, and the whole of it is searched. Otherwise it names
    // items, and the first one counts: the blanket may show what makes it, or the things that drop
    // it are searched.
    if (task.tasktype == ExplorTaskConfig::OnThings)
        Search(ids);
    else if (!ExplorItemCreate::Blanket().ShowWhatMakes(ids.front()))
        Search(ExplorConfigManager::GetDropItemObj(ids.front()));
}

void ExplorSceneView::OnSearchItemEvent(const EventData& event) {
    // The event carries the item's id as text, as ClickNeed sends it.
    Search(ExplorConfigManager::GetDropItemObj(ToInt(event.data.To<std::string>())));
}
