/*
 * Lays out the town, leads the camera through a visit and turns what happens into popups. OnCreate
 * builds the ground and the fog; OnFirstFrame then listens for events, welcomes newcomers and
 * shows the streets, in that order. News passes through Tell, which collects it while a house is
 * being built and otherwise hands it to PopupQueue at once. The openers at the end make dialogs,
 * or a banner over a newly opened street, out of the queue's entries.
 */
#include "game/maps/town/FairytownScene.h"

#include <cmath>

#include "engine/anim/Tween.h"
#include "engine/assets/Layouts.h"
#include "engine/core/Lists.h"
#include "engine/core/Scene.h"
#include "engine/core/Strings.h"
#include "engine/draw/Label.h"
#include "engine/sound/Sounds.h"
#include "game/board/GameCameraCtl.h"
#include "game/core/GameData.h"
#include "game/core/TaskModel.h"
#include "game/core/Texts.h"
#include "game/core/rows/FairytownLanguage.h"
#include "game/core/rows/SeasonRows.h"
#include "game/events/costumes/Wardrobe.h"
#include "game/life/producers/StatueModel.h"
#include "game/life/tasks/TaskBar.h"
#include "game/maps/town/FairytownDataCtl.h"
#include "game/maps/town/FairytownDialogs.h"
#include "game/maps/town/FairytownPartItem.h"
#include "game/player/display/MainUI.h"
#include "game/story/Stories.h"
#include "game/story/StoryDialogNew.h"
#include "game/ui/ButtonArrow.h"
#include "game/ui/PopupQueue.h"

// HoldNews is registered because FairytownPartItem sends it up by name.
COMPONENT(FairytownScene, Component, HoldNews);

static FairytownDataCtl& Town() { return FairytownDataCtl::Instance(); }

// The land

constexpr int kReach = 3;  // cells of a street on each side of its middle; a lane runs around it

void FairytownScene::OnCreate() {
    s_shown = this;
    LayLand();
    // Streets sort their own things, and the tile maps that LayLand has just made are no things to
    // be sorted, so both are left out.
    for (Object* thing : Owner().Children())
        if (!thing->Get<FairytownPartItem>() && !thing->Get<TileMap>())
            FairytownPartItem::Sort(*thing);
}

void FairytownScene::LayLand() {
    constexpr int kMeadow = 4;  // cells of it around the town
    auto& ground = Object::Create("ground", &Owner())->Add<TileMap>();
    // With round set, only the four corner cells fall away, since only there do |x| and |y| add up
    // to 2 * reach. A reach of 3 covers 49 cells as a square and 45 when round.
    auto fill = [](TileMap& map, Cell middle, int reach, const std::string& tile, bool round) {
        for (int x = -reach; x <= reach; ++x)
            for (int y = -reach; y <= reach; ++y)
                if (!round || std::abs(x) + std::abs(y) < 2 * reach)
                    map.Set(middle + Cell{x, y}, tile);
    };
    auto streets = Owner().AllDown<FairytownPartItem>(true);
    // Each street lays four overlapping patches of reach 8, shifted by 0, 2, 4 and 6 cells along x
    // and back along y.
    for (const auto* street : streets)
        for (int beside = 0; beside < 2 * (kReach + 1); beside += 2)  // so that its edge runs straight
            fill(ground, street->Middle() + Cell{beside, -beside}, kReach + 1 + kMeadow, "meadow", true);
    // Later tiles replace earlier ones, so each layer is finished for all streets before the next
    // begins. In a single loop, the meadow of one street could cover the lane of its neighbour.
    for (const auto* street : streets)
        fill(ground, street->Middle(), kReach + 1, "path", false);
    for (const auto* street : streets) {
        // This leaves a lane one cell wide, as the path reached 4 cells and this reaches 3. The
        // round ground on top then leaves meadow in the four corners.
        fill(ground, street->Middle(), kReach, "meadow", false);
        fill(ground, street->Middle(), kReach, street->ground, true);
        auto area = Town().fairytownData->GetZuruvTownArenInfo(street->areaId);
        // The first street never gets fog: on a first visit it is opened only in Welcome, which
        // runs after this.
        bool first = street->areaId == 1;
        if (first || (area && area->mapisopen))
            continue;
        auto& clouds = Object::Create("yun" + ToText(street->areaId), &Owner())->Add<TileMap>();
        clouds.SetLayer(Layer::Default, 400);
        fill(clouds, street->Middle(), kReach, "fog", false);
        // Kept by street, so that OpenClouds can find the fog it has to clear.
        m_clouds[street->areaId] = &clouds;
    }
    std::vector<Vec2> corners;
    for (const auto* street : streets)
        for (Cell corner : {Cell{-kReach, -kReach}, Cell{-kReach, kReach}, Cell{kReach, -kReach}, Cell{kReach, kReach}})
            corners.push_back(Grid::Centre(street->Middle() + corner).XY());
    if (auto camera = Scene::Find<GameCameraCtl>()) {
        camera->shore = Shore(std::move(corners));
        camera->mostSize = 12;  // the whole town
    }
}

// Gives nothing if there is no such street; ShowNewStreet relies on that.
Sought<FairytownPartItem> FairytownScene::Street(int areaId) const {
    return PartOf<FairytownPartItem>(Owner().Find("area" + ToText(areaId)));
}

// Whoever is led there sees it.
void FairytownScene::OpenClouds(int areaId) {
    constexpr float kArrives = 0.5f, kPart = 0.9f;
    After(&Owner(), kArrives, [this, areaId] {
        // The street appears while the fog still covers it, and the fog then fades to reveal it.
        Street(areaId)->InitArea();
        // Taking the entry out of the map means that a second call for this street finds no fog
        // and starts no second fade. The object itself lives until the fade has ended.
        if (auto clouds = m_clouds.extract(areaId)) {
            Sounds::Play("fog_open");
            FadeTo(&clouds.mapped()->Owner(), 0, kPart).OnEnd([cloud = Ref<Object>(&clouds.mapped()->Owner())] { cloud->Destroy(); });
        }
    });
}

// A visit

void FairytownScene::OnFirstFrame() {
    Sounds::PlayMusic("bgm_fairytown");
    Hear(true);
    int areaId = Town().GetCurActivityAreaId();
    // The view starts at the current street. If the work is in another one, the camera is then
    // sent there.
    if (auto camera = Scene::Find<GameCameraCtl>())
        camera->ShowPlace(Street(areaId)->Owner().Position());
    if (int goal = Town().AreaInWork(); goal != areaId)
        EventManager::dispatchEvent(EventType::MOVECAMERA, Street(goal)->Owner().Position());
    // This has to come before InitArea, because it may open the first street, which would
    // otherwise stay hidden during the first visit.
    Welcome();
    for (auto* street : Owner().AllDown<FairytownPartItem>(true))
        street->InitArea();
    ShowSnail();
}

// The Postal Snail asks in each street whether anybody there is the last one home. He is a little further each time.
void FairytownScene::ShowSnail() const {
    constexpr Vec2 kCorner{-4.6f, 0.1f}, kLane{4.2f, -2.4f};
    auto snail = Owner().Find("snail");
    bool allHome = Town().GetBuildCount() == FairytownDataCtl::CountHouses();
    // When everybody is home, he stands in the last street.
    auto street = Street(allHome ? FairytownDataCtl::kAreas : Town().GetCurActivityAreaId());
    // He keeps to the stretch from 0.2 to 0.8 of the lane as progress goes from 0 to 1. At 0.5 he
    // is halfway, 2.5 to the left of the street's middle and 1.1 below it.
    float way = 0.2f + 0.6f * Town().GetActivityProgerss(street->areaId);
    snail->SetPosition(street->Owner().Position() + Vec3(kCorner + kLane * way));
    FairytownPartItem::Sort(*snail);
}

// Whoever comes for the first time hears what has happened here, and then how a statue is made.
void FairytownScene::Welcome() {
    constexpr int kArrival = 10002;
    auto area = Town().fairytownData->AddFairytownAreaInfo(1);
    // The exchange opens the street and tells whether it was closed, so the data is saved only
    // when this changes something.
    if (!std::exchange(area->mapisopen, true))
        Town().fairytownData.Save();
    // The arrival is told once; afterwards its id is in the story list.
    if (Holds(GameData::Instance().playInfo->storyList, kArrival))
        return;
    PopupQueue::OpenDiaogByName("townArrival", 0, [] {
        auto story = DialogManager::Open<StoryDialogNew>("StroyDialogNew", "");
        story->UpdateBySotryId(kArrival);
        story->told = Stories::Told;
        story->closeCallBack = [](int) {
            if (!Town().HasCanActivityPart())
                PointAtButton(Scene::Find("ui/mainbtn").Get());  // where the first house waits
            if (!Town().CanBuild(1, 0))
                PopupQueue::AskFor({kStatueHelp, 1}, PopupQueue::kStays);
        };
        return &story->Owner();
    });
}

// What building brings

void FairytownScene::Hear(bool on) {
    EventManager::Hear(on, this, {
        {EventType::UPDATETASKEVENT, &FairytownScene::OnTask},
        {EventType::PLAYSTORY, &FairytownScene::OnStory},
        {EventType::FAIRYTOWNAREABUILDCOMPLETE, &FairytownScene::OnStreetDone},
        {EventType::OPENDRESSDLG, &FairytownScene::OnCostume},
        {EventType::FAIRYTOWNBUILDCOMPLETE, &FairytownScene::OnStreetOpen},
    });
}

void FairytownScene::OnTask(const EventData& event) {
    // The event may carry something else, or a task that isn't complete; neither makes news.
    const auto* task = event.data.If<Rec<TaskStateInfo>>();
    if (task && TaskModel::Instance().IsComplete(**task))
        Tell(TaskBar::taskDone, (*task)->taskId);
}

// It waits for its turn, and is told on the main map if the player leaves before.
void FairytownScene::OnStory(const EventData& event) {
    int id = event.data.To<int>();
    if (Holds(GameData::Instance().playInfo->storyList, id))
        return;
    Stories::Await(id);
    Tell(MainUI::kStory, id);
}

// It follows the feast. Who leaves before hears of it on the land.
void FairytownScene::OnCostume(const EventData& event) {
    const int dress = event.data.To<int>();
    PopupQueue::AskFor({Wardrobe::popup, dress}, PopupQueue::kStays);
    Tell(Wardrobe::popup, dress);
}

void FairytownScene::HoldNews(bool held) {
    // The flag changes first, so that news coming in from now on is told at once.
    m_held = held;
    if (!held)
        TellAll();
}

void FairytownScene::Tell(int popup, int data) {
    m_news.push_back({popup, data});
    if (!m_held)
        TellAll();
}

// The queue shows what it gets last.
void FairytownScene::TellAll() {
    // The list is emptied before anything is asked for, so news that arrives meanwhile goes into a
    // fresh one and doesn't disturb the loop. Going backwards keeps the order for the player: A,
    // B, C are asked for as C, B, A, and A is shown first.
    auto news = std::exchange(m_news, {});
    for (auto next = news.rbegin(); next != news.rend(); ++next)
        PopupQueue::AskFor({next->popup, next->data});
}

static Object* ShowNewStreet(const DlgInfo& info) {
    auto* town = FairytownScene::Instance();
    // The entry may get its turn when there is no town on show; then no banner is made.
    auto street = town ? town->Street(info.data) : nullptr;
    if (!street)
        return nullptr;
    EventManager::dispatchEvent(EventType::MOVECAMERA, street->Owner().Position());
    town->OpenClouds(info.data);
    Object* banner = Layouts::Create("townBanner", Scene::Find("Canvas"));
    banner->At<Label>("name").SetText(Texts::Of(SeasonRows::GetZuruvTownLanguage(info.data)->areaname));
    banner->SetAlpha(0);
    // The fog goes between 0.5 s and 1.4 s, so the banner, which waits 1.3 s, fades in as the last
    // of it clears. It destroys itself at the end.
    Sequence::On(banner).Wait(1.3f).Append(FadeTo(banner, 1, 0.2f)).Join(PunchScale(banner, 0.1f, 0.4f)).Wait(1.4f)
        .Append(FadeTo(banner, 0, 0.5f)).OnEnd([banner] { banner->Destroy(); });
    return banner;
}

// The array exists only to have the openers registered at start-up.
static const bool s_openers[] = {
    PopupQueue::AddOpener(FairytownScene::kStreetDone, [](const DlgInfo& info) { return FairytownbuildComplete::Open(info.data); }),
    PopupQueue::AddOpener(FairytownScene::kStreetOpen, ShowNewStreet),
    PopupQueue::AddOpener(FairytownScene::kStatueHelp, [](const DlgInfo& info) -> Object* {
        const std::string statue = FairytownAreaInfo::StatueOf(info.data);
        // The statue may have been made since the help was asked for; then nothing opens.
        return StatueModel::Instance().StatueHasComplete(statue) ? nullptr : FairytownHelp::Open(statue);
    }),
};
