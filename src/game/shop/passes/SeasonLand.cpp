// The season's garden, far out at sea: clouds that season gold lifts one by one, and what grows there with them.

#include <algorithm>

#include "engine/anim/Tween.h"
#include "engine/assets/Layouts.h"
#include "engine/core/Object.h"
#include "engine/core/Scene.h"
#include "engine/core/Strings.h"
#include "engine/draw/Label.h"
#include "engine/widgets/Slider.h"
#include "game/core/CommonUtils.h"
#include "game/core/EventManager.h"
#include "game/core/GameData.h"
#include "game/core/PlayerView.h"
#include "game/story/Stories.h"
#include "game/core/rows/SeasonUnLockInfo.h"
#include "game/land/GridManager.h"
#include "game/land/ItemCreateManager.h"
#include "game/land/PlotCloud.h"
#include "game/shop/passes/Season.h"
#include "game/ui/DialogManager.h"
#include "game/ui/UITipsManager.h"
#include "game/core/rows/SeasonRows.h"
#include "game/core/Texts.h"

static Rec<SeasonUnLockInfo> NextCloud() { return SeasonRows::GetCurOpenSeason(); }

namespace {
// The cloud over a cell of the garden. The first one that is still there tells how much gold it takes.
class SeasonCloudItem : public PlotCloud {
public:
    static void Create(const Rec<SeasonUnLockInfo>& plot, Object* parent);

    void OnShow() override { Hear(true); }
    void OnHide() override { Hear(false); }
    // Create hands over m_unlockInfo only after the layout exists, so the first Update waits for
    // this moment and does not run in OnShow.
    void OnFirstFrame() override { Update(); }
    void ClickEvent();

private:
    void Hear(bool on) {
        EventManager::Hear(on, this, {{EventType::COLLECTSEASONGOLD, &SeasonCloudItem::OnNews},
                                      {EventType::UPDATEOPENSEASONTILE, &SeasonCloudItem::OnNews},
                                      {EventType::UPDATESEASONREDSTATE, &SeasonCloudItem::OnNews}});
    }
    void OnNews(const EventData&) { Update(); }
    void Update();
    void Lift();
    void Stir();

    Rec<SeasonUnLockInfo> m_unlockInfo;
};

// What the season has put into the garden. Each part waits until so many clouds are gone as its name says.
class SeasonGarden : public Component {
public:
    static void Show();

    void OnFirstFrame() override { Grow(); }
    void OnShow() override { EventManager::addEventListener(EventType::UPDATEOPENSEASONTILE, {this, &SeasonGarden::OnLifted}); }
    void OnHide() override { EventManager::removeEventListener(EventType::UPDATEOPENSEASONTILE, {this, &SeasonGarden::OnLifted}); }

private:
    void OnLifted(const EventData&) { Grow(); }
    void Grow();
};
}
COMPONENT(SeasonCloudItem, PlotCloud, ClickEvent);
COMPONENT(SeasonGarden, Component);

// Both are needed: a player of high enough level outside a season cannot lift clouds, nor can a
// beginner during one.
static bool TakesPart() {
    return GameData::Instance().playInfo->playerLevel >= Season::kFirstLevel && PlayerView::Now().seasonStage() > 0;
}

void SeasonCloudItem::Create(const Rec<SeasonUnLockInfo>& plot, Object* parent) {
    auto cloud = Layouts::Create("seasonCloud", parent)->Get<SeasonCloudItem>();
    cloud->StandOn(Cell::Of(plot->positionStr));
    cloud->m_unlockInfo = plot;
}

// Either pays for the cloud or shows how far the gold has come. It may be called at any news,
// since clouds further on, and players who take no part, return at once.
void SeasonCloudItem::Update() {
    if (m_unlockInfo != NextCloud() || !TakesPart())
        return;
    auto& profile = GameData::Instance().playInfo;
    int needed = m_unlockInfo->needPoint;
    if (profile->seasonGold >= needed) {
        // What is left over stays for the next cloud: 130 gold against a price of 100 leaves 30.
        // The payment is saved before the cloud drifts off.
        profile->seasonGold -= needed;
        profile.Save();
        return Lift();
    }
    At<Object>("price").SetActive(true);
    Hang(At<Object>("price"));
    At<Label>("price/bar/text").SetText(ToText(profile->seasonGold) + "/" + ToText(needed));
    At<Slider>("price/bar").SetValue(float(profile->seasonGold) / float(needed));
}

// The next cloud may follow.
void SeasonCloudItem::Lift() {
    constexpr int kFirstStory = 2380;
    DriftAway();
    if (m_unlockInfo->index == 1)
        Stories::Play(kFirstStory);
    EventManager::dispatchEvent(EventType::OPENSEASONTILE, m_unlockInfo);
}

void SeasonCloudItem::ClickEvent() {
    constexpr int kFromLevelTen = 1065, kWhenItBegins = 151553;
    if (!TakesPart()) {
        // The hint about the level is given only while a season is on and the level is what is
        // missing. Otherwise the player hears when it begins, whatever their level.
        const bool isForOthers = GameData::Instance().playInfo->playerLevel < Season::kFirstLevel && Season::HasStageNow();
        UITipsManager::ShowTextTips(Texts::Of(isForOthers ? kFromLevelTen : kWhenItBegins), 2, Tone::Locked);
        for (SeasonCloudItem* cloud : Scene::FindAll<SeasonCloudItem>())
            cloud->Stir();
    } else if (m_unlockInfo == NextCloud())
        DialogManager::Open("SeasonShowPanel");
}

// They breathe in twice, and stay.
void SeasonCloudItem::Stir() {
    constexpr float kWider = 1.08f, kBreath = 0.2f;
    constexpr int kInAndOutTwice = 4;
    auto cloud = Owner().Find("cloud");
    // Four half turns are wider, back, wider, back, so the cloud ends at the size it began with;
    // an odd number would leave it wide. One that still moves is left alone, so quick taps do not
    // pile up.
    if (!Tweens::Running(cloud))
        ScaleTo(cloud, kWider, kBreath).SetEase(Ease::InOutQuad).SetLoops(kInAndOutTwice, Loop::BackAndForth);
}

// A new season finds all that has been lifted, and puts its own things there.
void SeasonGarden::Show() {
    auto grid = Scene::Find<GridManager>();
    if (!grid || !ItemCreateManager::Instance())
        return;
    grid->ShowPlots(GridManager::seasonPlots);
    if (auto old = grid->Owner().Find("seasongarden"))
        old->Destroy();
    // The layout differs by season, but the object always gets the same name, by which the next
    // call finds and removes it. Stage 0 shows the garden of the first season.
    Layouts::Create("seasongarden" + ToText(std::max(1, PlayerView::Now().seasonStage())), &grid->Owner())->SetName("seasongarden");
    // Clouds that are already there hear the news of the season themselves and need no replacing.
    if (!Scene::FindAll<SeasonCloudItem>().empty())
        return;
    for (const auto& plot : SeasonRows::GetSeasonList())
        if (!PlayerView::Now().cellOpen(plot->positionStr))
            SeasonCloudItem::Create(plot, &grid->Owner());
}

// Compares the number of open cells with each part's name, which therefore has to be a number. The
// part called "3" is hidden with two clouds lifted and shown from the third on.
void SeasonGarden::Grow() {
    const auto& clouds = SeasonRows::GetSeasonList();
    auto lifted = std::ranges::count_if(clouds, [](const auto& plot) { return PlayerView::Now().cellOpen(plot->positionStr); });
    for (Object* part : Owner().Children())
        part->SetActive(lifted >= ToInt(part->Name()));
}

static const bool s_garden = [] {
    static struct Listener : Living {
        void OnNews(const EventData&) { SeasonGarden::Show(); }
    } listener;
    EventManager::addEventListener(EventType::INITMAINITEMCOMPLETE, {&listener, &Listener::OnNews});
    EventManager::addEventListener(EventType::UPDATESEASONREDSTATE, {&listener, &Listener::OnNews});
    return true;
}();
