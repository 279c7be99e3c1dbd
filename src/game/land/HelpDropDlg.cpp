/*
 * Lets the player drag groups of items onto nine places, three on each of three islands, and saves
 * the choice at once. InitUI loads it, fills the list and hides the places of islands not owned;
 * Show redraws icons and marks from m_helpDropInfo. A drag runs from TakeUp, which makes a copy of
 * the icon, through OnDrag to OnDragEnd, which changes the places and saves. FlyBack then takes
 * the copy to where the group belongs, and only on arrival is it destroyed and the dialog redrawn.
 */
#include "game/land/HelpDropDlg.h"

#include <algorithm>

#include "engine/anim/Tween.h"
#include "engine/core/Strings.h"
#include "engine/data/Store.h"
#include "engine/draw/Image.h"
#include "engine/draw/View.h"
#include "engine/draw/Window.h"
#include "engine/sound/Sounds.h"
#include "engine/widgets/Arrange.h"
#include "engine/widgets/FillRow.h"
#include "game/core/EventManager.h"
#include "game/core/GameData.h"
#include "game/core/rows/ItemRows.h"

COMPONENT(HelpDropDlg, BaseDialog, ClickImgEvent, ClickBtnEvent, HideItemTips);

constexpr const char* kGuide = "helpdropguide";  // 1 as long as the hand is still to be shown
constexpr int kAllPlaces = HelpDropSaveInfo::kIslands * HelpDropSaveInfo::kPlaces;

static void ShowIcon(Object* image, int itemId) {
    image->Get<Image>()->SetPicture(ItemRows::IconOf(ToText(itemId)));
}

static bool Owns(int island) { return GameData::Instance().playInfoCtl.LandIsOpen(HelpDropSaveInfo::kFirstIsland + island); }

// "2_3" is the third place of the second island.
Sought<Object> HelpDropDlg::PlaceAt(int place) const {
    // Place 5 gives 5 / 3 + 1 = 2 and 5 % 3 + 1 = 3, so it is "2_3".
    int island = place / HelpDropSaveInfo::kPlaces + 1, number = place % HelpDropSaveInfo::kPlaces + 1;
    return Owner().Find("view/" + ToText(island) + "_" + ToText(number));
}

Sought<Object> HelpDropDlg::GroupOf(int id) const { return m_groups->Find(ToText(id)); }

void HelpDropDlg::InitUI() {
    m_helpDropInfo = HelpDropSaveInfo::Load();
    for (int island = 0; island < HelpDropSaveInfo::kIslands; ++island)
        Owner().Find("view/typetf" + ToText(island + 1))->SetActive(!Owns(island));
    for (int place = 0; place < kAllPlaces; ++place) {
        PlaceAt(place)->SetActive(Owns(place / HelpDropSaveInfo::kPlaces));
        PlaceAt(place)->Get<Button>()->argument = ToText(place);
    }
    FillRow(*m_groups, HelpDropSaveInfo::Groups(), [](Object& entry, const auto& group) {
        // GroupOf finds an entry by this name, so the list must be filled before Show runs.
        entry.SetName(ToText(group->id));
        entry.Get<Button>()->argument = ToText(group->id);
        ShowIcon(entry.Find("icon"), group->iconId);
    });
    Show();
    if (Store::Int(kGuide) == 1)
        MoveGuidHandle();
}

void HelpDropDlg::Show() {
    for (const auto& group : HelpDropSaveInfo::Groups())
        GroupOf(group->id)->Find("gou")->SetActive(m_helpDropInfo.isSelectIn(group->id));
    for (int place = 0; place < kAllPlaces; ++place) {
        auto icon = PlaceAt(place)->Find("icon");
        // Off until a group matches, so a free place, which holds 0, shows nothing.
        icon->SetActive(false);
        for (const auto& group : HelpDropSaveInfo::Groups())
            if (group->id == m_helpDropInfo.At(place)) {
                icon->SetActive(true);
                ShowIcon(icon, group->iconId);
            }
    }
}

void HelpDropDlg::ClickImgEvent(int place) {
    m_helpDropInfo.At(place) = 0;
    m_helpDropInfo.Save();
    Show();
}

void HelpDropDlg::ClickBtnEvent(int id) {
    HideItemTips();
    for (const auto& group : HelpDropSaveInfo::Groups())
        if (group->id == id)
            FillRow(*m_tips, group->items, [](Object& icon, const std::string& item) { ShowIcon(&icon, ToInt(item)); });
    m_tips->SetActive(true);
    // The width read below depends on the icons just filled in, so they are arranged first.
    m_tips->Get<Arrange>()->Settle();
    // Above its group, and within the dialog
    constexpr float kRim = 16;
    // In a parent 600 wide, tips 200 wide may stand up to (600 - 200) / 2 - 16 = 184 from the
    // middle; a group at 250 gets them at 184.
    const float most = (m_tips->Parent()->Size().x - m_tips->Size().x) / 2 - kRim;
    const Vec3 place = m_tips->Parent()->ToLocal(GroupOf(id)->Position());
    m_tips->SetLocalPosition({std::clamp(place.x, -most, most), place.y + 92});
}

void HelpDropDlg::HideItemTips() { m_tips->SetActive(false); }

// Twice from the groups to the first place that is free to take one.
void HelpDropDlg::MoveGuidHandle() {
    // Written before the hand moves, so that it isn't shown again at the next opening, even if the
    // dialog is closed early.
    Store::SetInt(kGuide, 2);
    EventManager::dispatchEvent(EventType::REOVEHELPGUID);
    auto hand = Owner().Find("view/hand");
    // Each round replaces the movement begun in the round before, so the lowest place shown wins.
    // If only the second island is owned, that is place 3; if none is, the hand isn't started.
    for (int place = kAllPlaces - 1; place >= 0; --place)
        if (PlaceAt(place)->Active()) {
            Tweens::Kill(hand);
            hand->SetActive(true);
            MoveLocal(hand, PlaceAt(place)->LocalPosition(), 1.3f).SetLoops(2).OnEnd([hand = Ref<Object>(hand)] {
                hand->SetActive(false);
            });
        }
}

// Dragging

static bool Under(const Object* widget, Vec2 screen) {
    constexpr float kReach = 46;
    // Measured on the screen with the window's scale taken out, so the reach is the same in every
    // window: at a scale of 2, 80 pixels count as 40 and still hit. What is inactive can't be hit,
    // which keeps groups off islands not owned.
    return widget->Active() && ((View::ToScreen(widget->Position()) - screen) / Window::Scale()).Length() < kReach;
}

int HelpDropDlg::PlaceUnder(Vec2 screen) const {
    for (int place = 0; place < kAllPlaces; ++place)
        if (Under(PlaceAt(place), screen))
            return place;
    return -1;
}

int HelpDropDlg::GroupUnder(Vec2 screen) const {
    for (const auto& group : HelpDropSaveInfo::Groups())
        if (Under(GroupOf(group->id), screen))
            return group->id;
    return 0;
}

void HelpDropDlg::OnDragBegin(const Touch& touch) {
    HideItemTips();
    // There is one copy at a time, held or still flying back. A finger that comes meanwhile is
    // noted, and OnDrag takes up for it once the copy is gone.
    if (m_dragItem)
        m_waits = touch.id;
    else
        TakeUp(touch);
}

void HelpDropDlg::TakeUp(const Touch& touch) {
    m_waits = kNone;
    // Where the touch began counts, not where it is now, because a finger that had to wait may
    // have moved on.
    m_from = PlaceUnder(touch.start);
    m_group = m_from >= 0 ? m_helpDropInfo.At(m_from) : GroupUnder(touch.start);
    // Nothing is taken up from a free place or from beside the groups. A group that already has a
    // place can't be dragged from the list, or it would stand in two places.
    if (m_group == 0 || (m_from < 0 && m_helpDropInfo.isSelectIn(m_group)))
        return;
    auto icon = (m_from >= 0 ? PlaceAt(m_from) : GroupOf(m_group))->Find("icon");
    m_finger = touch.id;
    m_dragItem = icon->CopyLook(&Owner());
    m_dragItem->SetPosition(icon->Position());
    ScaleTo(m_dragItem, 1.2f, 0.1f);
    icon->SetAlpha(0.3f);
    Sounds::Play("object_tap");
}

void HelpDropDlg::OnDrag(const Touch& touch) {
    if (!m_dragItem && touch.id == m_waits)
        TakeUp(touch);
    if (m_dragItem && touch.id == m_finger)
        m_dragItem->SetPosition(touch.world);
}

// Back over the list it is taken out; on another place two groups change theirs.
void HelpDropDlg::OnDragEnd(const Touch& touch) {
    // A finger lifted while it waits gives up its turn.
    if (touch.id == m_waits)
        m_waits = kNone;
    if (!m_dragItem || touch.id != m_finger)
        return;
    m_finger = kNone;
    auto source = m_from >= 0 ? PlaceAt(m_from) : GroupOf(m_group);
    // Undoes the fading from TakeUp, wherever the drag ends.
    source->Find("icon")->SetAlpha(1);
    int place = touch.phase == Phase::Ended ? PlaceUnder(touch.screen) : -1;
    if (place >= 0)
        Drop(place);
    else if (m_from >= 0 && GroupUnder(touch.screen) != 0)
        m_helpDropInfo.At(m_from) = 0;
    m_helpDropInfo.Save();
    // The copy goes to the place it was dropped on, to the list if its group was just taken out,
    // and otherwise back to where it came from.
    FlyBack(place >= 0 ? PlaceAt(place) : m_from >= 0 && m_helpDropInfo.At(m_from) == 0 ? GroupOf(m_group) : source);
}

void HelpDropDlg::Drop(int place) {
    // The exchange also serves a free place: from 2 to a free 4, the group moves to 4 and 2 gets
    // the 0. A group from the list has nothing to give in return, so the one it replaces loses its
    // place.
    if (m_from >= 0)
        std::swap(m_helpDropInfo.At(m_from), m_helpDropInfo.At(place));
    else
        m_helpDropInfo.At(place) = m_group;
    Sounds::Play("object_release");
}

void HelpDropDlg::FlyBack(Object* to) {
    MoveTo(m_dragItem, to->Position(), 0.1f).OnEnd([this] {
        // Show waits for the copy to arrive, so the new icon appears just as the copy goes.
        m_dragItem->Destroy();
        Show();
    });
}
