// The fairyland's levels, the button that leads to them, and what tells about it.

#include <algorithm>
#include <ranges>

#include "engine/anim/Tween.h"
#include "engine/assets/Layouts.h"
#include "engine/core/Lists.h"
#include "engine/core/Scene.h"
#include "engine/core/Strings.h"
#include "engine/draw/Image.h"
#include "engine/sound/Sounds.h"
#include "engine/widgets/FillRow.h"
#include "engine/widgets/ScrollView.h"
#include "engine/widgets/Slider.h"
#include "game/core/CommonUtils.h"
#include "game/core/EventManager.h"
#include "game/core/GameData.h"
#include "game/core/Hooks.h"
#include "game/core/Texts.h"
#include "game/core/rows/ItemRows.h"
#include "game/maps/fairyland/Fairyland.h"
#include "game/maps/fairyland/ZuruvLand.h"
#include "game/player/avatars/GetHeadPanel.h"
#include "game/ui/BaseDialog.h"
#include "game/ui/HelpPages.h"
#include "game/ui/PopupQueue.h"
#include "game/ui/Rewards.h"
#include "game/ui/SideButtons.h"

static FairylandInfo& Dream() { return *Fairyland::Instance().fairylandInfo; }
static std::string IconOf(int itemId) { return ItemRows::IconOf(ToText(itemId)); }

namespace {
// Each treasure makes the fog's dream clearer: a cloud lifts from it, and a gift waits.
class ZuruvLandDlg : public BaseDialog {
public:
    void InitUI() override;
    void ClickHint(int level);
    void ClickGift(int level);
    void ClickHelpEvent() { DialogManager::Open(Dream().IsAllLevelActivity() ? "ZuruvLandDescPanel2" : "ZuruvLandDescPanel"); }
    void ClickMagnifiersEvent();

    // Has to be set before InitUI runs, which uses it for the cloud, the glide and Uncover; 0
    // stands for no level.
    int activitylevelId = 0;  // has woken just now

private:
    void ShowParts();
    void ShowCloud(const ZuruvLandLevelInfo& level);
    void UpdateLevelItem(const ZuruvLandLevelInfo& level);
    void TakeGift(const ZuruvLandLevelInfo& level);
    void ShowExtra(int level);
    void Uncover(const ZuruvLandLevelInfo& level);
    // One bubble at a time, over a treasure
    void Say(const char* bubble, int level);
    void HideBubbles();
    Task HideLater();

    Sought<Object> ItemOf(int level) const { return At<ScrollView>("view/levels").Content()->Find(ToText(level)); }

    TaskRef m_said;
};
}
COMPONENT(ZuruvLandDlg, BaseDialog, ClickHint, ClickGift, ClickHelpEvent, ClickMagnifiersEvent);

static const bool s_opener = DialogManager::Add("OpenZuruvLandDlg", {
    .layout = "ZuruvLandDlg", .name = "fairylanddlg", .again = DialogManager::Again::Nothing, .sound = "popup_open",
    .pass = [](Object& dialog, const Value& level) {
        const int* woken = level.If<int>();
        dialog.Get<ZuruvLandDlg>()->activitylevelId = woken ? *woken : 0;
    }});

// The first that still sleeps, or 0
static int NextLevel() {
    // Takes the first sleeping row in table order, not the one after the highest that is awake:
    // with rows 1 to 4, and 1, 2 and 4 awake, it is 3.
    auto next = First(FairylandRows::Levels(), [](const auto& level) { return !Dream().LevelIsActivated(level->level); });
    return next ? next->level : 0;
}

static bool GiftWaits(int level) { return Dream().LevelIsActivated(level) && !Dream().RewardIsGet(level); }

void ZuruvLandDlg::InitUI() {
    auto& list = At<ScrollView>("view/levels");
    const auto& levels = FairylandRows::Levels();
    FillRow(*list.Content(), levels, [&](Object& item, const auto& level) {
        const std::string number = ToText(level->level);
        // The name comes first, because UpdateLevelItem finds its item through ItemOf, which
        // searches by this name.
        item.SetName(number);
        for (const char* part : {"icon", "hint", "gift", "take"})
            item.At<Button>(part).argument = number;
        UpdateLevelItem(*level);
        ShowCloud(*level);
    });
    ShowParts();
    const size_t awake = Dream().activityLevels.size();
    At<Slider>("view/state/bar").SetValue(float(awake) / float(levels.size()));
    At<Label>("view/state/bar/text").SetText(ToText(int(awake)) + "/" + ToText(int(levels.size())));
    for (const char* untilAllIsAwake : {"view/fdjbtn", "view/sleeper/says"})
        At<Object>(untilAllIsAwake).SetActive(!Dream().IsAllLevelActivity());
    // Say places a bubble once, from where the item is at that moment. When the list moves the
    // bubble would stay behind, so it goes.
    list.moved.Listen(this, [this] { HideBubbles(); });
    auto gift = First(levels, [](const auto& level) { return GiftWaits(level->level); });
    // The list glides to the level that has just woken, else to the first gift that waits, else to
    // the first sleeper. If level 6 has just woken while the gift of 4 waits, it is 6. The result
    // is 0, and the list stays where it is, when all are awake and all gifts are taken.
    const int first = activitylevelId ? activitylevelId : gift ? gift->level : NextLevel();
    if (first)
        After(&Owner(), 0.5f, [&list, item = ItemOf(first)] { list.GlideTo(list.Within(list.OffsetOf(*item)), 0.3f); });
    if (auto woken = FairylandRows::RowOf(activitylevelId))
        Uncover(*woken);
}

// What still sleeps is a pale shape, the others wear what the player has chosen.
void ZuruvLandDlg::ShowParts() {
    for (int part = 1; part <= FairylandInfo::kParts; ++part) {
        // Parts count from 1, decorations from 0. A 0 in it means that nothing is worn: the part
        // then shows its default decoration under a flat colour at 0.6.
        const int worn = Dream().decorations[size_t(part - 1)];
        auto& look = At<Image>("view/land/part" + ToText(part));
        look.SetPicture("figure/fairyland_parts_" + ToText(worn ? worn : FairylandRows::DefaultDecoration(part)));
        look.SetFlat(Color::Hex("#E9DDFA"), worn ? 0 : 0.6f);
    }
}

// It lies over what still sleeps, and over what wakes up just now.
void ZuruvLandDlg::ShowCloud(const ZuruvLandLevelInfo& level) {
    Object& cloud = At<Object>("view/land/bannerbg/" + ToText(level.activityplace));
    // A level that has just woken already counts as activated, so without the second test Uncover
    // would have no cloud to lift.
    cloud.SetActive(!Dream().LevelIsActivated(level.level) || level.level == activitylevelId);
    // The next one to wake shows through a little: 0.6 against 0.96 for the others, the one that
    // lifts now included.
    cloud.SetAlpha(level.level == NextLevel() ? 0.6f : 0.96f);
}

// Runs for each row in InitUI and again after TakeGift, so each part of the item is set for both
// cases and nothing of the earlier state stays.
void ZuruvLandDlg::UpdateLevelItem(const ZuruvLandLevelInfo& level) {
    Object& item = *ItemOf(level.level);
    const bool awake = Dream().LevelIsActivated(level.level), taken = Dream().RewardIsGet(level.level);
    const bool waits = awake && !taken, next = level.level == NextLevel();
    item.At<Image>("bow").SetPicture(awake ? "dream/bow" : "dream/dots");
    item.At<Image>("stand").SetPicture(awake ? "isle/buoy_free" : next ? "isle/buoy_next" : "isle/buoy_later");
    item.Find("halo")->SetActive(next);
    Image& treasure = item.At<Image>("icon");
    treasure.SetPicture(IconOf(level.needItemId));
    treasure.SetLook(awake ? Look::Normal : Look::Grey);
    item.Find("lock")->SetActive(!awake);
    item.Find("hint")->SetActive(level.lanId != 0);
    auto gift = item.Find("gift");
    Image& icon = gift->At<Image>("icon");
    gift->Get<Image>()->SetPicture(taken ? "skin/slot_done" : "skin/slot");
    icon.SetPicture("UIIcon/" + level.rewardIcon);
    icon.SetLook(taken ? Look::SeeThrough : Look::Normal);
    gift->Find("check")->SetActive(taken);
    gift->Find("rays")->SetActive(waits);
    item.Find("take")->SetActive(waits);
    // A tween on the icon ends first. A refreshed item would otherwise get a second one, and a
    // taken gift would keep moving.
    Tweens::Kill(&icon.Owner());
    if (waits)
        CommonUtils::DoEffect(&icon.Owner(), gift->Find("rays"));
}

// Its gift, or what is in it
void ZuruvLandDlg::ClickGift(int level) {
    auto row = FairylandRows::RowOf(level);
    // A level that still sleeps, or whose gift is taken, comes past this and shows its rewards in
    // the bubble.
    if (GiftWaits(level))
        return TakeGift(*row);
    FillRow(At<Object>("view/gifttips/giftcontent"), Rewards::Read(row->rewards), [](Object& thing, const auto& reward) {
        thing.At<Image>("img").SetPicture(IconOf(reward.itemId));
        thing.At<Label>("num").SetText("x" + ToText(reward.itemNum));
    });
    Say("gifttips", level);
}

void ZuruvLandDlg::TakeGift(const ZuruvLandLevelInfo& level) {
    // Read before TakeReward and Give, so that the comparison further down tells whether the
    // stamina limit has changed; only then is the event sent.
    int limit = GameData::Instance().playInfo->GetLimitMaxTiLi();
    // Closing() is tested first, so a tap on a dialog that is closing doesn't reach TakeReward.
    // Where TakeReward refuses, nothing is handed out below.
    if (Closing() || !Fairyland::Instance().TakeReward(level.level))
        return;
    for (const ItemReawrdInfo& reward : Rewards::Read(level.rewards))
        Give(reward, ItemOf(level.level)->Find("gift")->Position());
    UpdateLevelItem(level);
    if (GameData::Instance().playInfo->GetLimitMaxTiLi() != limit)
        EventManager::dispatchEvent(EventType::UPDATEPLAYLEVELEXP);
    ShowExtra(level.level);
}

// What it gives for good is the player's already.
void ZuruvLandDlg::ShowExtra(int level) {
    // Besides the usual rewards three levels open a dialog of their own: 9 and 13 the
    // GetHeadPanel, 11 the one for the stamina limit. For the others nothing happens here.
    constexpr int kPortrait = 9, kStamina = 11, kFrame = 13, kFrameId = 60, kMore = 5;
    if (level == kPortrait || level == kFrame) {
        auto panel = Layouts::Create("GetHeadPanel", Scene::Find("Canvas"))->Get<GetHeadPanel>();
        level == kFrame ? panel->OpenPanel(kFrameId) : panel->OpenPanel(FairylandRows::RowOf(level)->rewardIcon);
    } else if (level == kStamina) {
        Ref<Object> dialog = DialogManager::Call("OpenAddStrengthLimit", kMore);
        int limit = GameData::Instance().playInfo->GetLimitMaxTiLi();
        // The limit has already been raised by now, so the earlier value is counted back: 105
        // shows as 100 and 105.
        dialog->At<Label>("view/row/pretf").SetText(ToText(limit - kMore));
        dialog->At<Label>("view/row/afttf").SetText(ToText(limit));
    }
}

// Its cloud lifts, and the rainbow grows as far as its treasure.
void ZuruvLandDlg::Uncover(const ZuruvLandLevelInfo& level) {
    // Pointers, not references: the lambda captures by value, and capturing a reference that way
    // would copy the object itself.
    Object* cloud = &At<Object>("view/land/bannerbg/" + ToText(level.activityplace));
    Object* light = &At<Object>("view/land/bannerbg/effect");
    ScaleTo(ItemOf(level.level)->Find("bow"), {0, 1, 1}, 0.6f).From().SetDelay(0.8f).SetEase(Ease::OutCubic);
    // The glide in InitUI starts after 0.5 and takes 0.3, so at 0.8 the item is in place and the
    // cloud starts to lift.
    After(&Owner(), 0.8f, [=] {
        Sounds::Play("fog_open");
        light->SetLocalPosition(cloud->LocalPosition());
        light->SetActive(true);
        FadeTo(light, 0, 1.2f);
        MoveLocalY(cloud, cloud->LocalPosition().y + 60, 0.6f);
        FadeTo(cloud, 0, 0.6f).OnEnd([cloud] { cloud->SetActive(false); });
    });
}

void ZuruvLandDlg::ClickHint(int level) {
    const int hint = FairylandRows::RowOf(level)->lanId;
    if (hint == 0)
        return;
    At<Label>("view/rewardTips/text").SetText(Texts::Of(hint));
    Say("rewardTips", level);
}

void ZuruvLandDlg::Say(const char* name, int level) {
    constexpr float kAbove = 168, kEdge = 16;
    // Without this the timer of an earlier bubble would go on and hide the new one before its 3
    // seconds are over.
    m_said.Stop();
    HideBubbles();
    Object& bubble = At<Object>(std::string("view/") + name);
    const Vec2 over = m_baseView->ToLocal(ItemOf(level)->Position());
    // How far the bubble's middle may lie from the middle of the view with 16 left at the edge:
    // 300 wide in a view of 750 gives 209, so an over.x of 280 becomes 209. std::clamp needs this
    // to be 0 or more.
    const float room = (m_baseView->Size().x - bubble.Size().x) / 2 - kEdge;
    bubble.SetLocalPosition({std::clamp(over.x, -room, room), over.y + kAbove});
    bubble.SetActive(true);
    PunchScale(&bubble, 0.08f, 0.25f);
    m_said = Start(HideLater());
}

// Leaves the timer of m_said running; when that ends it hides what is already hidden.
void ZuruvLandDlg::HideBubbles() {
    for (const char* bubble : {"view/rewardTips", "view/gifttips"})
        At<Object>(bubble).SetActive(false);
}

Task ZuruvLandDlg::HideLater() {
    co_await Seconds(3);
    HideBubbles();
}

void ZuruvLandDlg::ClickMagnifiersEvent() {
    CloseAction([] { EventManager::dispatchEvent(EventType::PREVIEWFAIRYLAND); });
}

// The way there

namespace {
class ZuruvLandBtn : public Component {
public:
    void OnShow() override {
        // The gift state is polled each second; the call below spares the button a first second
        // with an old red point.
        Hooks::eachSecond.Add(this, [this] { UpdateView(); });
        UpdateView();
    }
    void UpdateView() { Owner().Find("redPoint")->SetActive(Dream().HasNoGetReward()); }
    void ClickBtnEvent() { DialogManager::Call("OpenZuruvLandDlg", 0); }
};

// The fog dreams: the player is told once.
class ZuruvLandOpenPanel : public BaseDialog {
public:
    void ClickBtnEvent() {
        CloseAction([] { DialogManager::Call("OpenZuruvLandDlg", 0); });
    }
};

// A part of the dream has become clear.
class ZuruvLandActivityParts : public BaseDialog {
public:
    void InitUI() override {
        // The way goes from the level to the part it wakes, and from there to that part's default
        // decoration, whose item gives icon and name. itemName holds the number of a text.
        int decoration = FairylandRows::DefaultDecoration(FairylandRows::RowOf(level)->activePartsId);
        At<Image>("view/icon").SetPicture(IconOf(decoration));
        At<Label>("view/name").SetText(Texts::Of(ToInt(ItemRows::GetItemInfoById(ToText(decoration))->itemName)));
        Spin(&At<Object>("view/rays"), 24);
    }
    void ClickClose() {
        // level is copied into the lambda, as the dialog may be gone when it runs. There may be no
        // land either, hence the test.
        CloseAction([level = level] {
            if (auto* land = ZuruvLand::Instance())
                land->ActivityPartsEvent(level);
        });
    }

    int level = 1;
};

// What each treasure is worth once all of it is awake
class ZuruvLandDesc2 : public HelpPages {
public:
    void InitUI() override {
        constexpr int kFirst = 2441, kLast = 2454;
        HelpPages::InitUI();
        Object& worth = At<Object>("view/pages/list/content/page/worth");
        // iota leaves out its end, so the + 1 brings in 2454: 14 items from 2441 on.
        FillRow(worth, std::views::iota(kFirst, kLast + 1), [](Object& item, int itemId) {
            Rec<ItemInfo> treasure = ItemRows::GetItemInfoById(ToText(itemId));
            item.At<Image>("icon").SetPicture(IconOf(itemId));
            item.At<Label>("text").SetText(treasure->eatExp > 0 ? "×" + ToText(treasure->eatExp) : "");
        });
    }
};
}
COMPONENT(ZuruvLandBtn, Component, UpdateView, ClickBtnEvent);
COMPONENT(ZuruvLandOpenPanel, BaseDialog, ClickBtnEvent);
COMPONENT(ZuruvLandActivityParts, BaseDialog, ClickClose);
COMPONENT(ZuruvLandDesc2, HelpPages);

static const bool s_button = SideButtons::Add({"btns", 90, "ZuruvLandBtn", Fairyland::IsAwake});

static Object* Introduce(const DlgInfo&) {
    auto* land = ZuruvLand::Instance();
    // std::exchange sets the flag and gives its old value, so this gets through once. The land is
    // tested first: without one the flag stays as it is, and a later call can still introduce it.
    if (!land || std::exchange(Dream().isfirstopen, true))
        return nullptr;
    Fairyland::Instance().fairylandInfo.Save();
    land->UpdateLaqndState();
    EventManager::dispatchEvent(EventType::MOVECAMERA, land->Owner().Position());
    return DialogManager::Open("ZuruvOpenPanel", "popup_open");
}

static const bool s_popups[] = {
    PopupQueue::AddOpener(Fairyland::introduction, Introduce),
    PopupQueue::AddOpener(Fairyland::woken, [](const DlgInfo&) {
        // back() must not be called on an empty list; 0 then opens the dialog with no level just
        // woken.
        return DialogManager::Call("OpenZuruvLandDlg", Dream().activityLevels.empty() ? 0 : Dream().activityLevels.back());
    }),
    PopupQueue::AddOpener(Fairyland::partWoken, [](const DlgInfo& info) {
        auto dialog = DialogManager::Open<ZuruvLandActivityParts>("ZuruvLandActivityParts", "quest_completed");
        dialog->level = info.data;
        return &dialog->Owner();
    }),
};
