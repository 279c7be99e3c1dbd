/*
 * Keeps one line of text about one item up to date. Show chooses the item and fills in its icon,
 * name and place, and ShowHint works out the advice. OnUpdate calls ShowHint again when the board,
 * the tap hint or the time left has changed, and it also turns new touches into Show or Hide.
 * Other code reaches the bar through Tell, as do the hooks registered here for new items and
 * tapped signs. TapHint and ShowHint use m_item unchecked, so it must be set before they run.
 */
#include "game/land/ItemInfoBar.h"

#include <algorithm>

#include "engine/anim/Tween.h"
#include "engine/core/Lists.h"
#include "engine/core/Object.h"
#include "engine/core/Scene.h"
#include "engine/core/Strings.h"
#include "engine/draw/Image.h"
#include "engine/draw/Label.h"
#include "engine/input/Fingers.h"
#include "engine/input/Touch.h"
#include "game/board/BaseMoveCtl.h"
#include "game/board/ItemFamily.h"
#include "game/board/ItemSceneTips.h"
#include "game/board/OrdinaryItem.h"
#include "game/board/SignTap.h"
#include "game/board/ThreeAlike.h"
#include "game/board/Workers.h"
#include "game/core/EventManager.h"
#include "game/core/GameModelManager.h"
#include "game/core/Texts.h"
#include "game/core/TimeUtil.h"
#include "game/core/rows/ItemRows.h"
#include "game/land/ClearView.h"
#include "game/land/GuideDlg.h"
#include "game/land/ItemCreateManager.h"
#include "game/land/LimitTime.h"
#include "game/ui/BaseDialog.h"
#include "game/ui/MapSigns.h"
#include "game/ui/Moment.h"
#include "game/ui/PopupQueue.h"

COMPONENT(ItemInfoBar, Component);

constexpr float kSeconds = 8;  // time enough to read it
constexpr int kOntoTwo = 90271, kFirstTwo = 90283, kTheThird = 90284, kThreeMake = 90281, kMakeMore = 151552;
constexpr int kLastOfFamily = 90276, kFriend = 90277;
constexpr const char* kDot = "  ·  ";

// Does nothing in a scene without a bar.
void ItemInfoBar::Tell(const BaseItem* item, Wants wants) {
    if (auto bar = Scene::Find<ItemInfoBar>())
        item ? bar->Show(*item, wants) : bar->Hide();
}

// m_item is asked first, so likes left over after Hide no longer count.
bool ItemInfoBar::SpeaksOf(const Object& thing) const {
    return m_item && (&m_item->Owner() == &thing || Holds(m_likes, Ref<const Object>(&thing)));
}

// Whoever is led to a merge sees what it merges with.
void ItemInfoBar::Uncover(const ThreeAlike& likes) {
    constexpr int kThree = 3;
    m_likes.clear();
    // The item's own cell and cells without an item are passed over, so m_likes holds only others.
    for (const std::string& cell : likes.With(m_item->Tile()->localPos, kThree))
        if (const Object* like = m_item->Board().GetItemByLocal(cell); like && like != &m_item->Owner()) {
            // Recorded before it is uncovered, so that isSpokenOf already answers true for it.
            m_likes.emplace_back(like);
            ItemSceneTips::Uncover(*like);
        }
}

static const bool s_made = [] {
    ItemCreateManager::arrived.Add({Came::Made, Came::Begun}, [](const ItemInfo&, Object* item) {
        ItemInfoBar::Tell(item->Get<BaseItem>());
    });
    SignTap::taken.Add([](const Object& sign) {
        if (auto item = sign.GetUp<BaseItem>())
            ItemInfoBar::Tell(item);
    });
    ItemSceneTips::isSpokenOf.Add([](const Object& thing) {
        auto bar = Scene::Find<ItemInfoBar>();
        return bar && bar->SpeaksOf(thing);
    });
    // The value means nothing; it lets the registrations run as the initialiser of a static.
    return true;
}();

static GameModelManager& Tables() { return GameModelManager::Instance(); }

// The third of seven, say
static std::pair<int, int> PlaceInFamily(const BaseItem& item) {
    const std::string& id = item.Info()->itemId;
    ItemFamily family = item.Board().FamilyOf(id);
    std::vector<std::string> all = std::move(family.first);
    all.insert(all.end(), family.second.begin(), family.second.end());
    if (!family.joint.empty())
        all.push_back(family.joint);
    // The order is the first list, then the second, then the joint member. With three in the
    // first, two in the second and a joint one, the first of the second list is 4 of 6. An id that
    // isn't found gives 0 of 0, which callers treat as no place at all.
    auto own = std::ranges::find(all, id);
    return own == all.end() ? std::pair(0, 0) : std::pair(int(own - all.begin()) + 1, int(all.size()));
}

// Of what leaves the map by itself
static std::string TimeLeft(const BaseItem& item) {
    constexpr int kTimeLeft = 4002;
    auto clock = LimitTime::Of(&item.Owner());
    const int left = clock ? clock->Get<MapClock>()->left : 0;
    // An item without a clock and one whose time is up both give an empty text, which means there
    // is nothing to say.
    return left > 0 ? Texts::Of(kTimeLeft) + TimeUtil::FormaTimeToKuang(left) : "";
}

static bool SeesWhereItGoes(const BaseItem& item, const ThreeAlike& likes) {
    constexpr int kThree = 3;
    std::vector<Vec3> places;
    for (const std::string& cell : likes.With(item.Tile()->localPos, kThree))
        if (cell != item.Tile()->localPos)
            places.push_back(item.Board().GetItemByLocal(cell)->Get<BaseMoveCtl>()->Home());
    return ClearView().Shows(places);
}

// What to do by now, so that it merges. Until three are there, only of a friend: all else comes by itself.
static std::string HowToMerge(const BaseItem& item, const ThreeAlike& likes) {
    const std::string &made = item.Info()->composeId, &cell = item.Tile()->localPos;
    // The most direct advice comes first: it needs a merge that works from this cell and the
    // others in clear view. Failing that, the text depends on whether the item already lies beside
    // another like it.
    if (likes.Exist() && likes.Merges(cell) && SeesWhereItGoes(item, likes))
        return Texts::WithSprites(kOntoTwo, made);
    if (likes.Exist())
        return Texts::WithSprites(likes.LiesBesideAnother(cell) ? kTheThird : kFirstTwo, made);
    const std::string threeMake = Texts::WithSprites(kThreeMake, made);
    const bool isFriendsTurn = likes.Count() > 0 && ItemRows::GetItemInfoById(made)->IsFriend();
    // With two of them counted and a friend to come, this reads "2/3" followed by what three make.
    return isFriendsTurn ? Replace(Texts::Of(kMakeMore), "|param1|", ToText(likes.Count()) + "/3") + kDot + threeMake : threeMake;
}

static std::string Hint(const BaseItem& item, const std::string& now) {
    const ItemInfo& info = *item.Info();
    // A tap hint or time left always comes first, and what three make is only added to it. The
    // friend and end of family texts are for items with neither.
    if (!now.empty())
        return item.CanMerge() ? now + kDot + Texts::WithSprites(kThreeMake, info.composeId) : now;
    if (info.IsFriend())
        return Texts::Of(kFriend);
    auto [place, count] = PlaceInFamily(item);
    // The test for more than one leaves out families of a single member, and also the 0 of 0 of an
    // item that wasn't found, where place and count are equal too.
    return count > 1 && place == count ? Texts::Of(kLastOfFamily) : "";
}

void ItemInfoBar::Show(const BaseItem& item, Wants wants) {
    if (GuideDlg::Shown() || !item.Info())
        return Hide();
    m_shown = true;
    m_toMerge = wants == Wants::Merge && item.CanMerge();  // a wildcard has words of its own
    // Likes of the item before would otherwise still count in SpeaksOf.
    m_likes.clear();
    m_item = &item;
    const ItemInfo& info = *item.Info();
    auto icon = m_bar->Find("icon");
    icon->Get<Image>()->SetPicture(Tables().IconOf(info.itemId));
    m_bar->At<Label>("name").SetText(Texts::Of(ToInt(info.itemName)));
    auto [place, count] = PlaceInFamily(item);
    m_bar->At<Label>("place").SetText(count > 1 ? ToText(place) + "/" + ToText(count) : "");
    // Hide may have left a fade running, and its end would switch off the bar that is just being
    // shown. Active state and alpha are then set afresh, as the fade may have changed both.
    Tweens::Kill(m_bar);
    m_bar->SetActive(true);
    m_bar->SetAlpha(1);
    ShowHint();
    PunchScale(icon, 0.2f, 0.25f);
    // Only Show sets this time; a new hint from OnUpdate doesn't prolong it.
    After(m_bar, kSeconds, [this] { Hide(); });
}

// Where players have no workers, the tap itself begins the work.
static int WithoutWorkers(int hint) {
    // Only these two hints mention workers and are exchanged; any other passes through, including
    // 0 for no hint.
    constexpr int kBegin = 176701, kHurry = 176702;
    return hint == Texts::sendWorker ? kBegin : hint == Texts::workerIsBusy ? kHurry : hint;
}

// The first source with something to say wins: why a chest is closed, the item's own hint, then
// the wanted hook and last the awaited one. On the way to a merge it stays empty, which leaves
// ShowHint free to speak of merging.
std::string ItemInfoBar::TapHint() const {
    if (m_toMerge)
        return "";
    auto chest = m_item->Owner().Get<OrdinaryItem>();
    if (std::string why = chest ? chest->WhyClosed() : ""; !why.empty())
        return why;
    ItemCreateFactory& board = m_item->Board();
    if (const int hint = board.Staff().Exist() ? m_item->TapHint() : WithoutWorkers(m_item->TapHint()))
        return Texts::WithSprites(hint);
    const std::string tap = wanted(board.Kind(), *m_item);
    return tap.empty() ? awaited(board.Kind(), *m_item) : tap;
}

void ItemInfoBar::ShowHint() {
    m_boardHasChanged = false;
    m_tapHint = TapHint();
    m_timeLeft = TimeLeft(*m_item);
    constexpr float kAboveHint = 14;
    // The dot only stands between two texts, so a single one has none at its edge.
    const bool both = !m_timeLeft.empty() && !m_tapHint.empty();
    const std::string now = m_timeLeft + (both ? kDot : "") + m_tapHint;
    std::string hint;
    if (now.empty() && m_item->CanMerge()) {
        const ThreeAlike likes = ThreeAlike::Like(*m_item);
        hint = HowToMerge(*m_item, likes);
        // Others are uncovered only for a player who is led here, or when the item has a child
        // named "jianTou". Otherwise the advice is given in words alone.
        if (m_toMerge || m_item->Owner().Find("jianTou"))
            Uncover(likes);
    } else
        hint = Hint(*m_item, now);
    m_bar->At<Label>("hint").SetText(hint);
    auto name = m_bar->Find("name");
    // Without a hint the name sits at height 0; with one it moves up by 14 to make room. Its x
    // stays as it is.
    name->SetLocalPosition({name->LocalPosition().x, hint.empty() ? 0 : kAboveHint});
}

// The item is let go at once while the bar still fades for 0.2 seconds, so the text must not be
// refreshed in that time. OnUpdate sees to this by testing m_item.
void ItemInfoBar::Hide() {
    m_shown = false;
    m_item = nullptr;
    Tweens::Kill(m_bar);
    FadeTo(m_bar, 0, 0.2f).OnEnd([bar = m_bar] { bar->SetActive(false); });
}

// A dialog that leaves lets touches through, and so does a great moment: what is touched then has its line.
static bool MapIsCovered() {
    // Without a canvas nothing covers the map.
    auto canvas = Scene::Find("Canvas");
    return canvas && std::ranges::any_of(canvas->Children(), [](const Object* part) {
        auto dialog = part->Get<BaseDialog>();
        return PopupQueue::Covers(part) && !IsMoment(*part) && !(dialog && dialog->Closing());
    });
}

// The listener only sets a flag, so several changes between two updates cost one ShowHint.
void ItemInfoBar::OnShow() { EventManager::addEventListener(EventType::UPDATEEMPTYTILE, {this, &ItemInfoBar::OnBoardChanged}); }
void ItemInfoBar::OnHide() { EventManager::removeEventListener(EventType::UPDATEEMPTYTILE, {this, &ItemInfoBar::OnBoardChanged}); }

void ItemInfoBar::OnUpdate() {
    // m_shown outlasts the item: if m_item has become null because the item is gone, the bar is
    // still known to be up and gets hidden, and only once.
    if (m_shown && (!m_item || m_item->Owner().Dying() || MapIsCovered()))
        Hide();
    if (m_item && (m_boardHasChanged || TapHint() != m_tapHint || TimeLeft(*m_item) != m_timeLeft))
        ShowHint();
    const Touch* touch = NewestTouch();
    // Only the moment a finger comes down on the map counts, not a finger that stays, one on a
    // widget or one of too many.
    if (!touch || touch->phase != Phase::Began || touch->fromWidget || touch->tooMany)
        return;
    auto item = PartOf<BaseItem>(HitBy(*touch));
    // Touching the very item that the player was led to keeps the advice on merging; any other
    // item is told of in full.
    if (item)
        Show(*item, m_toMerge && m_item == item ? Wants::Merge : Wants::Any);
    else if (m_item)
        Hide();
}
