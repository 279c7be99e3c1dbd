/*
 * Runs the balloon fair. What is merged or built sends up floating points, kept both as a saved
 * record and as an object on the map that holds the same record. Remove takes the record out of
 * the list and Count adds its points. After a restart BoardStands makes the objects again from the
 * records, and Ending counts the ones that are left.
 */
#include "game/events/balloons/BalloonEvent.h"

#include "engine/core/Clock.h"
#include "engine/core/Log.h"
#include "engine/core/Scene.h"
#include "engine/sound/Sounds.h"
#include "game/board/BaseItem.h"
#include "game/board/BaseMoveCtl.h"
#include "game/calendar/EventItems.h"
#include "game/core/Models.h"
#include "game/core/Tables.h"
#include "game/events/WhatHelps.h"
#include "game/land/HourLimitItem.h"
#include "game/land/ItemCreateManager.h"

constexpr Vec3 kAbove{0, 0.5f, 0};
constexpr const char* kWonder = "10022";

static Table<GiftRow> s_gifts("balloonLevelList", "acitivtyExcel");

static const bool s_model = Models::Add<BalloonEvent>();
// The finest balloon gives presents for some days.
static const bool s_class = ItemCreateManager::items.OfIds({kWonder}, Use<HourLimitItem>);

BalloonEvent& BalloonEvent::Instance() {
    static BalloonEvent event;
    return event;
}

// The handlers below keep a pointer to this event, which holds because Instance keeps it in a
// static.
BalloonEvent::BalloonEvent()
    : TrackEvent({.order = 32, .ids = {kId}, .length = 2 * Clock::kDay, .window = 158400, .needsCell = true, .dialog = "OpenBalloonDlg",
                  .popup = 25, .help = "BalloonHelpDlg", .gift = Tells::Each, .button = "balloonbtn", .place = 32, .removed = {kStands}, .changed = {kBalloons},
                  .begins = EventType::OPENBALLOONEVENT, .ends = EventType::CLOSEBALLOONEVENT},
                 "ballooninfo", {46, "balloonInfo"}) {
    ItemCreateManager::arrived.Add(kNew, [this](const ItemInfo& info, Object* item) {
        // The exchange has to stay last: the flag is then used up by the right chest in an open
        // fair, and not by whatever arrives first.
        if (info.itemId != kChest || !IsOpen() || std::exchange(run->isShowJiantou, true))
            return;
        run.Save();
        item->Send("ShowJianTou", 8.f);
    });
    // One for all that a merge has made
    BaseMoveCtl::merged.Add(MapKind::Main, [this](const BaseMoveCtl::Merge& merge, ItemCreateFactory& board) {
        const ItemInfo& made = *merge.newInfo;
        // One that still takes time to build is left to the Built handler below, or it would count
        // twice. Two made at once with 5 points apiece send up a single balloon of 10.
        if (made.itemType == kBalloons && made.needTime == 0)
            AddBalloonJfItem(merge.made * made.eatExp, board.GetItemListByItemId(made.itemId).back()->Position() + kAbove);
    });
    ItemCreateManager::arrived.Add(Came::Built, [this](const ItemInfo& info, Object* item) {
        if (info.itemType == kBalloons)
            AddBalloonJfItem(info.eatExp, item->Position() + kAbove);
    });
}

std::vector<GiftTrack::Gift> BalloonEvent::OwnGifts() const { return GiftsOf(s_gifts.Rows()); }

void BalloonEvent::LeadIn() { EventItems::LeadBackTo(kStand); }
void BalloonEvent::Find() { WhatHelps{.missing = {kWonder}, .stand = kStand}.Find(); }

void BalloonEvent::AddBalloonJfItem(int points, Vec3 place) {
    // Balloons without points send up nothing, and the run is written to below, so there has to be
    // one.
    if (points < 1 || !HasRun())
        return;
    if (!IsOpen()) {  // it was built while the player was away
        // The points go straight into the sum, because Remove refuses every balloon once the fair
        // isn't open.
        run->jifenSum += points;
        return SaveTrack();
    }
    // List and object share this record, so a new place that Moved writes into it is in the list
    // as well.
    balloonJfList.push_back(std::make_shared<BalloonJfInfo>(BalloonJfInfo{points, FloatingPoints::Written(place)}));
    balloonJfList.Save();
    LogInfo("AddBalloonJfInfo");
    BalloonJfItem::Create(balloonJfList.back());
}

bool BalloonEvent::RemovBalloonJfInfo(const Rec<BalloonJfInfo>& info) {
    // The number erased tells whether the record was still listed; a second call for the same
    // balloon gives false.
    bool known = std::erase(balloonJfList, info) > 0;
    balloonJfList.Save();
    return known;
}

void BalloonEvent::BoardStands() {
    EventItems::Restore(kStand);
    for (const auto& info : balloonJfList)
        BalloonJfItem::Create(info);
}

// Those that still float were earned in time.
void BalloonEvent::Ending() {
    // The points are summed before the list is emptied, and the empty list is saved too, or they
    // would be counted again. Balloons of 10, 20 and 5 add 35. The objects go last, as they have
    // no record in the list any more.
    for (const auto& info : balloonJfList)
        run->jifenSum += info->jfNum;
    balloonJfList.clear();
    balloonJfList.Save();
    SaveTrack();
    for (BalloonJfItem* balloon : Scene::FindAll<BalloonJfItem>())
        balloon->Owner().Destroy();
}

// Floating

COMPONENT(BalloonJfItem, FloatingPoints);

void BalloonJfItem::Create(const Rec<BalloonJfInfo>& info) {
    // If no object comes back, the record still stays in the list, and its points are counted at
    // the end.
    if (Object* balloon = Float("prefabBalloonJf", "balloonjfitem", info->position, info))
        balloon->Get<BalloonJfItem>()->m_jfInfo = info;
}

void BalloonJfItem::Moved(const std::string& place) {
    m_jfInfo->position = place;
    BalloonEvent::Instance().balloonJfList.Save();
}

// When time is up, the end counts those that still float.
bool BalloonJfItem::Remove() { return BalloonEvent::Instance().IsOpen() && BalloonEvent::Instance().RemovBalloonJfInfo(m_jfInfo); }

void BalloonJfItem::Count() {
    BalloonEvent::Instance().AddPoints(m_jfInfo->jfNum);
    Hooks::rewardFlies("balloon", Owner().Position(), m_jfInfo->jfNum);
    BaseItem::ShowNumber(Owner(), "balloon", m_jfInfo->jfNum);
}

void BalloonJfItem::OnPress(const Touch& touch) {
    // The base class handles the touch first; m_held is read after that, so a press that doesn't
    // take hold makes no sound.
    FloatingPoints::OnPress(touch);
    if (m_held)
        Sounds::Play("firefly_tap");
}
