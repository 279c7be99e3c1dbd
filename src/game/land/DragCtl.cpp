/*
 * Adds this game's lessons, helpers, tips and tasks to the carrying and merging of BaseMoveCtl.
 * The lesson in guidId decides what may be touched and dropped, and the guide hears how it went
 * through TellLesson. GameData's SelectItemInfo names the item in hand: DragEventFun sets it, and
 * OutOfHand clears it after a release or when the item is hidden. Outcome settles what a merge
 * makes; ComposeNewInfo and Composed then deal with its consequences, from a friend's level to the
 * tasks it counts for.
 */
#include "game/land/DragCtl.h"

#include <map>
#include <set>

#include "engine/core/Object.h"
#include "engine/core/Strings.h"
#include "engine/data/Store.h"
#include "engine/sound/Sounds.h"
#include "game/board/MergeRule.h"
#include "game/core/BuildModel.h"
#include "game/core/CommonUtils.h"
#include "game/core/CommondInfo.h"
#include "game/core/EventManager.h"
#include "game/core/GameData.h"
#include "game/core/Hooks.h"
#include "game/core/ItemIds.h"
#include "game/core/PlayerView.h"
#include "game/core/SoundManager.h"
#include "game/core/Texts.h"
#include "game/core/rows/ItemRows.h"
#include "game/land/GuideDlg.h"
#include "game/net/AdManager.h"
#include "game/ui/DialogManager.h"
#include "game/ui/UITipsManager.h"

COMPONENT(DragCtl, BaseMoveCtl, ShowJianTouGuid, HideJianTou);

using enum GuideDlg::Lesson;

// Lessons

// In these an item only goes where it merges.
static bool TeachesMerging() {
    int lesson = GameData::Instance().guidId;
    return lesson == FirstMerges || lesson == FiveIntoTwo || lesson == Wildcard;
}

bool DragCtl::MayPress() const {
    if (!m_itemInfo || !GuideDlg::MayTouch(m_itemInfo->itemId))
        return false;
    // A press that is allowed takes the guide's hand away; a refused one leaves it to go on
    // pointing.
    if (auto guide = GuideDlg::Shown())
        guide->Send("HideHandGuide");
    return true;
}

static void TellLesson(bool merged) {
    if (auto guide = TeachesMerging() ? GuideDlg::Shown() : nullptr)
        guide->Send("MosueUpFun", merged);
}

void DragCtl::OnRelease(const Touch& touch) {
    // Has to be read before the base handles the release, which may end the carrying. Only that
    // change calls OutOfHand.
    const bool carried = IsCarried();
    BaseMoveCtl::OnRelease(touch);
    if (carried && !IsCarried())
        OutOfHand();
    TellLesson(false);
}

// It is gone while a finger still carries it: another one has taken it up, or leads to another map.
void DragCtl::OnHide() {
    // Comes before the base's part, while the item still knows that it is carried. Otherwise it
    // would stay in hand, and a wildcard's sound would go on.
    if (IsCarried())
        OutOfHand();
    BaseMoveCtl::OnHide();
}

void DragCtl::OutOfHand() {
    TakeInHand(nullptr);
    if (IsWildcard())
        Sounds::Stop("crystal_drag");
    if (m_itemInfo && m_itemInfo->itemId == ItemIds::redWorker)
        EventManager::dispatchEvent(EventType::SELECTREDWORKER, false);
}

bool DragCtl::MayDrop() const {
    // In this lesson only the red worker may be dropped, and only on the cell -2, 6. In the
    // merging lessons a drop has to merge; otherwise anything goes.
    if (GameData::Instance().guidId == RedWorkers)
        return m_itemInfo->itemId == ItemIds::redWorker && lastVec3Int == Cell{-2, 6};
    return !TeachesMerging() || Merges();
}

// The item that a lesson waits for shows itself as soon as it comes.
void DragCtl::SetItem(const Rec<MapTileInfo>& tileInfo) {
    // Asked before the base takes the tile, so the arrow comes with the item's first tile and not
    // with each later one.
    bool first = !m_tileInfo;
    BaseMoveCtl::SetItem(tileInfo);
    if (!first || !m_itemInfo || tileInfo->limit)
        return;
    int lesson = GameData::Instance().guidId;
    static Ref<Object> s_tree;  // one shows the way better than a dozen
    // The tree is shared by all items: another one gets the arrow only when the first is gone or
    // has lost its own.
    bool felling = (lesson == 3 || lesson == 9) && m_itemInfo->kindType == ItemInfo::Felling &&
                   !(s_tree && s_tree->Find("jianTou"));
    if (felling)
        s_tree = &Owner();
    bool energy = lesson == 1 && m_itemInfo->itemId == ItemIds::smallestOrb;
    if (felling || energy || (lesson == 5 && m_itemInfo->itemId == ItemIds::littleRed))
        ShowJianTouGuid();
    // The camera goes to the tree or the orb, but stays where it is for littleRed.
    if (felling || energy)
        EventManager::dispatchEvent(EventType::MOVECAMERA, tileInfo->GetworldPosVec());
}

// The time is so long that the arrow stays until something takes it away, as HideJianTou does.
void DragCtl::ShowJianTouGuid() { Owner().Send("ShowJianTou", 1e9f); }

void DragCtl::HideJianTou() {
    if (auto arrow = Owner().Find("jianTou"))
        arrow->Destroy();
}

// Carrying

bool DragCtl::MayDrag() const { return BaseMoveCtl::MayDrag() && !CommondInfo::usemagent && !held(m_itemInfo->itemId); }

bool DragCtl::MayShowTips() const {
    return BaseMoveCtl::MayShowTips() && !BuildModel::Instance().GetBuildinfoByLocalPos(m_tileInfo->localPos);
}

bool DragCtl::IsPointedAt() const { return BaseMoveCtl::IsPointedAt() || GuideDlg::AsksToTap(m_itemInfo->itemId); }

void DragCtl::TakeInHand(const Rec<ItemInfo>& item) {
    // Stores the item first and tells inHand only of a change, so taking the same one twice or
    // letting go twice isn't heard again.
    if (std::exchange(GameData::Instance().SelectItemInfo, item) != item)
        inHand(item);
}

void DragCtl::DragEventFun() {
    // Whatever starts here, the wildcard's sound and the worker's selection, has to be ended in
    // OutOfHand.
    TakeInHand(m_itemInfo);
    if (IsWildcard())
        SoundManager::PlaySoundEffect("crystal_drag", true);
    if (m_itemInfo->itemId == ItemIds::redWorker)
        EventManager::dispatchEvent(EventType::SELECTREDWORKER, true);
}

// Once a game, when he has ten minutes left.
static void WarnOfRedWorkersEnd(const std::string& cell) {
    GameData& game = GameData::Instance();
    Rec<RedWorkerInfo> worker = game.playInfoCtl.GetRedWorkerByLocals(cell);
    // 600 seconds left are enough for the warning, 601 are not. The flag is shared, so one
    // worker's warning silences those of the others.
    if (!worker || worker->leftTime > 600 || game.redWorkTipTime != 0)
        return;
    game.redWorkTipTime = 1;
    DialogManager::Open("redworkerTip");
}

void DragCtl::dragOneType() {
    // A copy, since the base call may change the tile; the worker's time is looked at only when he
    // has come to another cell.
    const std::string before = m_tileInfo->localPos;
    BaseMoveCtl::dragOneType();
    if (m_itemInfo->itemId == ItemIds::redWorker && m_tileInfo->localPos != before)
        WarnOfRedWorkersEnd(m_tileInfo->localPos);
}

// Whoever asks about a thing of another season hears when it can be used.
void DragCtl::TipsClosed() {
    constexpr int kOtherSeason = 579, kFamilies = 40;
    // The family is the season's stage plus 40: in stage 2, things of family 42 are in season and
    // the others bring the tip.
    if (m_itemInfo->kindType == ItemInfo::Seasonal && ToInt(m_itemInfo->itemType) != PlayerView::Now().seasonStage() + kFamilies)
        UITipsManager::ShowTextTips(Texts::Of(kOtherSeason), 2.5f);
}

// Some things are dropped on their like in the hope that they merge.
void DragCtl::Pushed(const ItemInfo& occupant) {
    constexpr int kMaterials = 1, kMoreMaterials = 2, kCowsLiveElsewhere = 251, kHensLiveElsewhere = 252;
    if (occupant.itemId != m_itemInfo->itemId)
        return;
    if (m_itemInfo->kindType == kMaterials || m_itemInfo->kindType == kMoreMaterials)
        UITipsManager::ShowYuanliaoTips(m_itemInfo->itemId);
    if (m_itemInfo->itemId == ItemIds::cow)
        Hooks::showTip(kCowsLiveElsewhere);
    if (m_itemInfo->itemId == ItemIds::hen)
        Hooks::showTip(kHensLiveElsewhere);
}

// Merging

bool DragCtl::AsksForWildcard(const Merge& merge) const {
    // The lesson about the wildcard lets it merge without asking.
    return GameData::Instance().guidId != Wildcard && BaseMoveCtl::AsksForWildcard(merge);
}

BaseMoveCtl::Merge DragCtl::Outcome() const {
    Merge merge = BaseMoveCtl::Outcome();
    if (!merge.newInfo)
        return merge;
    // Stands before MayMake, so that the rule judges the item that is really made.
    if (merge.newInfo->itemId == "130" && GameData::Instance().playInfo->roleLevel >= 2)
        merge.newInfo = ItemRows::GetItemInfoById("1980");
    // An empty merge, without newInfo, means that nothing comes of it.
    if (!MergeRule::MayMake(merge.newInfo->itemId))
        return {};
    // However many are merged, one friend comes. Four with a wildcard leave 1 over; five without
    // one leave none.
    if (merge.newInfo->IsFriend())
        merge.made = 1, merge.left = IsWildcard() && merge.count > 3;  // nobody else is over
    // Five make one frog and leave 2.
    if (MergeRule::IsFrog(*merge.newInfo))
        merge.made = 1, merge.left = merge.count - 3;
    return merge;
}

// Only a friend whose turn hasn't come yet makes them wait.
void DragCtl::Refused() {
    constexpr int kMeetFirst = 142000;
    // At role level 3 the tip shows the face of the friend for level 4.
    int next = GameData::Instance().playInfo->roleLevel + 1;
    std::string face = Texts::Sprite(CommonUtils::GetRoleItemIdByRoleLv(next));
    UITipsManager::ShowUiTips(Replace(Texts::Of(kMeetFirst), "|role|", face), Tone::Locked);
}

void DragCtl::ComposeNewInfo(const Merge& merge) {
    constexpr int kFiveGiveTwo = 372, kRoleRanking = 1;
    GameData& game = GameData::Instance();
    const std::string& made = merge.newInfo->itemId;
    // Stored before the reminder is considered, so the merge that gives two isn't followed by the
    // advice to try it.
    if (merge.made > 1)
        Store::SetInt(GuideDlg::fiveGiveTwo, GuideDlg::Seen);
    // Reminds once a game, up to player level 7, and only while the lesson has been told but not
    // yet seen to work.
    bool reminds = Store::Int(GuideDlg::fiveGiveTwo) == GuideDlg::Told && !game.isShowFifToTwo && game.playInfo->playerLevel <= 7;
    if (merge.count <= 4 && reminds && made != "20" && made != "30" && game.guidId != Wildcard) {
        game.isShowFifToTwo = 1;
        Hooks::showTip(kFiveGiveTwo);
    }
    if (made == ItemIds::frog || made == ItemIds::snail)
        Store::SetInt("iscanCompQwxl", made == ItemIds::frog ? 1 : 2);
    if (!merge.newInfo->IsFriend())
        return;
    // Outcome holds friends to one for each merge, so the level rises by exactly one. It is saved
    // before the hooks run, and they find the new level.
    ++game.playInfo->roleLevel;
    game.playInfo.Save();
    Hooks::friendCame();
    Hooks::rankingChanged(kRoleRanking);
}

static void CountFive() {
    Hooks::dailyTask(2, 1);
    Hooks::newbieTask(10, 1);
    Hooks::weeklyTask(13, 1);
    Hooks::mainTask(10, "");
}

// Points on a new player's way, as the analytics know them.
static void ReportStep(const std::string& made) {
    static const std::map<std::string, std::string> kPoints{{"70", "904"}, {"80", "905"}, {"10", "906"}};
    // Making "70" reports "904"; an item that isn't in the list reports nothing.
    if (auto point = kPoints.find(made); point != kPoints.end())
        AdManager::GameBuryingPoint(point->second);
}

void DragCtl::Composed(const Merge& merge) {
    static const std::set<std::string> kOrbs{"1910", "1920", "1930", "1940", "1950"};
    const std::string& made = merge.newInfo->itemId;
    Hooks::dailyTask(1, 1);
    Hooks::newbieTask(16, 1);
    Hooks::weeklyTask(14, 1);
    Hooks::monthlyPassTask(7, 1);
    // Exactly five; no other number counts for these tasks.
    if (merge.count == 5)
        CountFive();
    if (merge.newInfo->itemType == FamilyIds::orbs)
        Hooks::dailyTask(12, 1);
    if (kOrbs.contains(made))
        Hooks::newbieTask(26, 1);
    // One item can count several times: a "1950" also counts for the newbie task above.
    if (made == "2001" || made == "1950")
        Hooks::weeklyTask(made == "2001" ? 22 : 23, 1);
    if (made == "20")
        Hooks::newbieTask(3, 1);
    // Asked while the lesson still runs, for the guide hears of the merge only from TellLesson
    // below.
    if (IsWildcard() && GameData::Instance().guidId == Wildcard)
        Hooks::newbieTask(25, 1);
    TellLesson(true);
    ReportStep(made);
    if (merge.newInfo->IsFriend())
        EventManager::dispatchEvent(EventType::COMPOSEROLEISOK, merge.newInfo);
}
