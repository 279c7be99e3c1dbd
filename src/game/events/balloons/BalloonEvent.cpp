#include "game/events/balloons/BalloonEvent.h"

#include "engine/core/Scene.h"
#include "game/board/BaseItem.h"
#include "game/board/BaseMoveCtl.h"
#include "game/calendar/EventItems.h"
#include "game/calendar/TrackDlg.h"
#include "game/core/Models.h"
#include "game/core/Tables.h"
#include "game/land/HourLimitItem.h"
#include "game/land/ItemCreateManager.h"
#include "game/land/ItemPrefaScript.h"

constexpr int64_t kDay = 86400;
constexpr Vec3 kAbove{0, 0.5f, 0};

static Table<GiftRow> s_gifts("balloonLevelList", "acitivtyExcel");

static const bool s_model = Models::Add<BalloonEvent>(42);
// The finest balloon gives presents for some days.
static const bool s_class = ItemCreateManager::items.OfIds({"10022"}, Use<HourLimitItem>);
static const bool s_opener = DialogManager::Add("OpenBalloonDlg", {
    .layout = "BalloonDlg", .again = DialogManager::Again::Nothing, .sound = "popup_tabs"});

BalloonEvent& BalloonEvent::Instance() {
    static BalloonEvent event;
    return event;
}

BalloonEvent::BalloonEvent()
    : TrackEvent({.order = 32, .ids = {kId}, .length = 2 * kDay, .window = 158400, .needsCell = true, .dialog = "OpenBalloonDlg",
                  .popup = 25, .help = "BalloonHelpDlg", .gift = Tells::Each, .button = "balloonbtn", .place = 32, .removed = {kStands}, .changed = {kBalloons},
                  .begins = EventType::OPENBALLOONEVENT, .ends = EventType::CLOSEBALLOONEVENT},
                 "ballooninfo", {46, "balloonInfo"}) {
    ItemCreateManager::arrived.Add(32, [this](const ItemInfo& info, Object* item) {
        if (info.itemId != kChest || !IsOpen() || std::exchange(run->isShowJiantou, true))
            return;
        run.Save();
        item->Send("ShowJianTou", 8.f);
    });
    // One for all that a merge has made
    BaseMoveCtl::merged.Add(32, [this](const BaseMoveCtl::Merge& merge, ItemCreateFactory& board) {
        const ItemInfo& made = *merge.newInfo;
        if (made.itemType == kBalloons && made.needTime == 0 && &board == ItemCreateManager::Instance())
            AddBalloonJfItem(merge.made * made.eatExp, board.GetItemListByItemId(made.itemId).back()->Position() + kAbove);
    });
    ItemPrefaScript::built.Add(32, [this](ItemPrefaScript& item) {
        if (item.Info()->itemType == kBalloons)
            AddBalloonJfItem(item.Info()->eatExp, item.Owner().Position() + kAbove);
    });
}

std::vector<GiftTrack::Gift> BalloonEvent::OwnGifts() const { return GiftsOf(s_gifts.Rows()); }

void BalloonEvent::FindStand() const { EventItems::Place(kStand); }

void BalloonEvent::AddBalloonJfItem(int points, Vec3 place) {
    if (points < 1 || !IsOpen())
        return;
    balloonJfList.push_back(std::make_shared<BalloonJfInfo>(BalloonJfInfo{points, FloatingPoints::Written(place)}));
    balloonJfList.Save();
    BalloonJfItem::Create(balloonJfList.back());
}

void BalloonEvent::RemovBalloonJfInfo(const Rec<BalloonJfInfo>& info) {
    std::erase(balloonJfList, info);
    balloonJfList.Save();
}

void BalloonEvent::BoardStands() {
    EventItems::Restore(kStand);
    if (!Scene::FindAll<BalloonJfItem>().empty())
        return;
    for (const auto& info : balloonJfList)
        BalloonJfItem::Create(info);
}

// Those that still float were earned in time.
void BalloonEvent::Ending() {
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
    if (Object* balloon = Float("prefabBalloonJf", "balloonjfitem", info->position))
        balloon->Get<BalloonJfItem>()->m_jfInfo = info;
}

void BalloonJfItem::Moved(const std::string& place) {
    m_jfInfo->position = place;
    BalloonEvent::Instance().balloonJfList.Save();
}

void BalloonJfItem::Take() {
    BalloonEvent& event = BalloonEvent::Instance();
    event.RemovBalloonJfInfo(m_jfInfo);
    event.AddPoints(m_jfInfo->jfNum);
    Hooks::rewardFlies("balloon", Owner().Position(), m_jfInfo->jfNum);
    BaseItem::ShowNumber(Owner(), "balloon", m_jfInfo->jfNum);
}

namespace {
class BalloonDlg : public TrackDlg {
public:
    void OnClickFind() {
        if (Event()->IsOpen())
            BalloonEvent::Instance().FindStand();
        CloseAction();
    }
    void ClickHelpBtn() { DialogManager::Open("BalloonHelpDlg"); }
};
}
COMPONENT(BalloonDlg, TrackDlg, OnClickFind, ClickHelpBtn);
