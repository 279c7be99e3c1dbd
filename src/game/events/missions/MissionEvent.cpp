/*
 * Runs the fire and the ship as two objects of one class, told apart by a table row. Stories lead
 * the player to what gives parts; a tapped tool then takes others of its kind along, and each adds
 * points. Progress is nothing but these points, from which the number of mended places is worked
 * out. The site in the scene, if there is one, shows the mending, and the gift waits for it.
 */
#include "game/events/missions/MissionEvent.h"

#include <algorithm>

#include "engine/core/Clock.h"
#include "engine/core/Scene.h"
#include "engine/data/Store.h"
#include "game/board/BaseItem.h"
#include "game/calendar/EventItems.h"
#include "game/core/Models.h"
#include "game/core/Tables.h"
#include "game/events/WhatHelps.h"
#include "game/events/missions/MissionSite.h"
#include "game/land/ItemCreateManager.h"
#include "game/land/KanFaItem.h"
#include "game/story/Stories.h"
#include "game/ui/DialogManager.h"

// The values follow the order of the fields in Kind. The events keep references to these rows, and
// Of takes them by position, so the fire has to stay first. Six places from text 321 on use 321 to
// 326; the ship's seven use 332 to 338.
static const MissionEvent::Kind kKinds[] = {
    {MissionEvent::kFire, "outfireinfo", "outfireInfo", 44, 6, 321, "2290", "64", "2289", "65", "OpenOutfireDlg", "OutfireDlg",
     "OutfireEndDlg", "outfirebtn", "prefabfirenode", 23, 3510, 3520, 3530, EventType::OPENOUTFIREEVENT, EventType::CLOSEOUTFIREEVENT},
    {MissionEvent::kShip, "repairShipinfo", "repairShipInfo", 51, 7, 332, "2296", "78", "2295", "79", "OpenRepairShipDlg",
     "RepairShipDlg", "RepairShipEndDlg", "repairShipbtn", "ship", 29, 3511, 3512, 3513, EventType::OPENREPAIRSHIPEVENT,
     EventType::CLOSEREPAIRSHIPEVENT}};

static Table<ChosenGiftRow> s_fireGifts("outfireLevelList", "acitivtyExcel"), s_shipGifts("repairShipLevelList", "acitivtyExcel");

MissionEvent& MissionEvent::Of(int id) {
    static MissionEvent fire(kKinds[0]), ship(kKinds[1]);
    // Each id other than kShip gets the fire.
    return id == kShip ? ship : fire;
}

// One call is enough, since Of makes both events together.
static const bool s_model = Models::Register([] { MissionEvent::Of(MissionEvent::kFire); });

MissionEvent::MissionEvent(const Kind& kind)
    : GoalEvent({.order = kind.id, .ids = {kind.id}, .length = Clock::kDay, .window = 75600,
                  .notDuring = kind.id == kShip ? std::vector{kFire, kPrince} : std::vector<int>(), .dialog = kind.dialog, .popup = kind.popup,
                  .story = kind.story, .gift = Tells::Each, .button = kind.button, .place = kind.id, .figure = kind.figure,
                  .removed = {kind.sources}, .changed = {kind.tools}, .begins = kind.begins, .ends = kind.ends},
                 kind.key, {kind.place, kind.member}),
      m_kind(kind) {
    DialogManager::Add(kind.dialog, {.layout = kind.layout, .again = DialogManager::Again::Nothing, .sound = "popup_tabs"});
    // The tap always counts as handled; UseTools itself answers one that has nothing to mend.
    ItemCreateManager::taps.OfIds({kind.tool}, [this](BaseItem& tool) {
        UseTools(tool);
        return true;
    });
    Stories::AddSequel(kind.story, [this, story = kind.sourceStory] {
        constexpr float kLooks = 1.5f;
        auto site = Scene::Find<MissionSite>();
        if (!site)
            return;
        site->LeadTo();
        // Gives the player time to look at the site. Whether a source is needed is asked only
        // after that, as the board may have changed.
        After(&site->Owner(), kLooks, [this, story] {
            if (NeedsSource())
                Stories::Play(story);
        });
    });
    // Both stories end by leading to a tool or a source, so whoever plays one needn't do that,
    // too.
    for (int story : {kind.sourceStory, kind.nextStory})
        Stories::AddSequel(story, [this] { FindSource(); });
    KanFaItem::usedUp.Add(kind.id, [this](const KanFaItem& item, std::string&) {
        if (item.Info()->itemType != m_kind.sources || !IsOpen() || AllMended())
            return;
        // The first time, the flag was false: it is saved and the story is played. Later a hint
        // without a story is enough, after 1.5 seconds and only if no other source is on the
        // board.
        if (std::exchange(run->isFirstKFOver, true)) {
            constexpr float kIsGone = 1.5f;
            After(&item.Board().Owner(), kIsGone, [this] {
                if (NeedsSource())
                    FindSource(false);
            });
            return;
        }
        run.Save();
        Stories::Play(m_kind.nextStory);
    });
    ItemCreateManager::arrived.Add(kind.id, kNew, [this](const ItemInfo& info, Object* item) {
        // The exchange stands last, so the flag is set only by a tool that arrives during the open
        // event. Only the first is pointed out.
        if (info.itemId != m_kind.tool || !IsOpen() || std::exchange(run->isShowItemJt, true))
            return;
        run.Save();
        EventItems::PointOut(item);
    });
}

std::vector<GiftTrack::Gift> MissionEvent::OwnGifts() const {
    return GiftsOf((m_kind.id == kFire ? s_fireGifts : s_shipGifts).Rows());
}

// The player first sees how the last house is saved.
bool MissionEvent::IsDone() const { return run && m_kind.id == kFire && AllMended() && !MissionSite::Busy(); }

void MissionEvent::AddPoints(int points) {
    if (!IsOpen())
        return;
    // Has to be taken before the points are added: with 20 points seen is 2, and after two more
    // tools the dialog shows the third and the fourth place being saved. A number that is already
    // there stays until the dialog takes it.
    if (!seen)
        seen = Mended();
    run->jifenSum += points;
    SaveTrack();
}

void MissionEvent::ShowGift() {
    // Asks the base class, because this class's own HasReward is also true when all is over and
    // mended, even with no gift to claim.
    if (GoalEvent::HasReward())
        ShowNow();
}

void MissionEvent::Thank() {
    // The fire's end dialog is opened by MissionDlg when it closes.
    if (m_kind.id == kShip)
        DialogManager::Open(m_kind.end, "quest_completed");
}

// A progress may name a moment, "openOutfire", after which no fire comes for six days. The game never does: each fire that is
// announced comes.
bool MissionEvent::HasPlayed(int64_t start) const {
    // Six days in seconds, 6 * 86400.
    constexpr int64_t kRest = 518400;
    return GoalEvent::HasPlayed(start) || (m_kind.id == kFire && start <= Store::Int64("openOutfire") + kRest);
}

// Also false without a board. A single item of the family, whichever it is, is enough to need no
// other.
bool MissionEvent::NeedsSource() const {
    auto* board = ItemCreateManager::Instance();
    return board && IsOpen() && !AllMended() && !board->GetItemByItemType(m_kind.sources);
}

// Whoever has made a tool already only has to use it.
void MissionEvent::FindSource(bool isAsked) const {
    auto* board = ItemCreateManager::Instance();
    Object* tool = board ? board->GetItemByItemId(m_kind.tool) : nullptr;
    // A tool goes before a source on the board, and that before the one in the scene, which is
    // also the way out when there is no board. isAsked chooses between leading there and merely
    // pointing it out.
    if (Object* item = tool || !board ? tool : board->GetItemByItemType(m_kind.sources))
        isAsked ? EventItems::LeadTo(item) : EventItems::PointOut(item);
    else if (auto source = Scene::Find<MissionSource>())
        source->LeadTo(isAsked);
}

void MissionEvent::Find() const {
    WhatHelps{.taken = {m_kind.tool}, .source = [this] { FindSource(); }}.Find();
}

void MissionEvent::UseTools(BaseItem& tapped) {
    // With nothing to mend the tool only moves under the finger and isn't used up.
    if (!IsOpen() || AllMended())
        return tapped.ClickAni();
    auto tools = tapped.Board().GetItemsToGive(m_kind.tool);
    // The tapped tool is handed to CollectAll by itself, so it mustn't be among the others.
    std::erase(tools, &tapped.Owner());
    // One place is kept for the tapped tool. With 4 of 6 mended and three others, 6 - 4 - 1 leaves
    // one, so two tools are used. It can't fall below zero, as AllMended was ruled out above.
    tools.resize(std::min(tools.size(), size_t(m_kind.places - Mended() - 1)));
    auto site = Scene::Find<MissionSite>();
    // The site learns the whole number, the tapped tool included, before the first one is
    // collected.
    if (site)
        site->Expect(int(tools.size()) + 1);
    tapped.Board().CollectAll(
        &tapped.Owner(), tools, [this](const ItemInfo&, Vec3) { AddPoints(kPoints); },
        [=, site = Ref<MissionSite>(site)](const ItemInfo& info, Vec3 from) {
            if (site)
                site->Mend(info, from);
        });
    // Without a site there is no mending to watch, so the gift needn't wait.
    if (!site)
        ShowGift();
}
