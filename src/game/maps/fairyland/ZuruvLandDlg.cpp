// The fairyland's levels, the button that leads to them, and what tells about it.

#include <algorithm>

#include "engine/anim/Tween.h"
#include "engine/assets/Layouts.h"
#include "engine/core/Scene.h"
#include "engine/core/Strings.h"
#include "engine/draw/Image.h"
#include "engine/sound/Sounds.h"
#include "engine/widgets/ScrollView.h"
#include "engine/widgets/Slider.h"
#include "game/core/CommonUtils.h"
#include "game/core/EventManager.h"
#include "game/core/GameData.h"
#include "game/core/Hooks.h"
#include "game/core/rows/ItemRows.h"
#include "game/maps/fairyland/Fairyland.h"
#include "game/maps/fairyland/ZuruvLand.h"
#include "game/player/avatars/GetHeadPanel.h"
#include "game/ui/BaseDialog.h"
#include "game/ui/HelpPages.h"
#include "game/ui/PopupQueue.h"
#include "game/ui/RewardCell.h"
#include "game/ui/Rewards.h"
#include "game/ui/SideButtons.h"

static FairylandInfo& Dream() { return *Fairyland::Instance().fairylandInfo; }
static std::string IconOf(int itemId) { return ItemRows::IconOf(ToText(itemId)); }

namespace {
// Each treasure makes the fog's dream clearer: a cloud goes from the picture, and a gift waits.
class ZuruvLandDlg : public BaseDialog {
public:
    void InitUI() override;
    void ClickHint(int level);
    void ClickHelpEvent() { DialogManager::Open(Dream().IsAllLevelActivity() ? "ZuruvLandDescPanel2" : "ZuruvLandDescPanel"); }
    void ClickMagnifiersEvent();

    int activitylevelId = 0;  // has woken just now

private:
    void UpdateLevelItem(Object& item, const ZuruvLandLevelInfo& level);
    void ClickGetRewardEvent(Object& item, const ZuruvLandLevelInfo& level);
    void ShowExtra(int level);
    void Uncover(int place);
    Task SayHint();

    TaskRef m_hint;
};
}
COMPONENT(ZuruvLandDlg, BaseDialog, ClickHint, ClickHelpEvent, ClickMagnifiersEvent);

static const bool s_opener = DialogManager::Add("OpenZuruvLandDlg", {
    .layout = "ZuruvLandDlg", .name = "fairylanddlg", .again = DialogManager::Again::Nothing, .sound = "popup_open",
    .pass = [](Object& dialog, const Value& level) {
        const int* woken = level.If<int>();
        dialog.Get<ZuruvLandDlg>()->activitylevelId = woken ? *woken : 0;
    }});

void ZuruvLandDlg::InitUI() {
    auto& list = At<ScrollView>("view/levels");
    Object* model = list.Content()->ChildAt(0);
    const auto& levels = FairylandRows::Levels();
    Object* next = nullptr;
    for (const auto& level : levels) {
        Object* item = model->Copy(list.Content());
        item->SetActive(true);
        item->SetName(ToText(level->level));
        item->Find("hint")->Get<Button>()->argument = ToText(level->level);
        UpdateLevelItem(*item, *level);
        bool waits = Dream().LevelIsActivated(level->level) && !Dream().RewardIsGet(level->level);
        if (level->level == activitylevelId || (!next && (waits || !Dream().LevelIsActivated(level->level))))
            next = item;
    }
    model->SetActive(false);
    size_t awake = Dream().activityLevels.size();
    At<Slider>("view/bar").SetValue(float(awake) / float(levels.size()));
    TextAt("view/bar/text")->SetText(ToText(int(awake)) + "/" + ToText(int(levels.size())));
    At<Object>("view/fdjbtn").SetActive(!Dream().IsAllLevelActivity());
    After(&Owner(), 0.5f, [&list, next] {
        if (next)
            list.GlideTo(list.Within(list.OffsetOf(*next)), 0.3f);
    });
    if (auto woken = FairylandRows::RowOf(activitylevelId))
        Uncover(woken->activityplace);
}

void ZuruvLandDlg::UpdateLevelItem(Object& item, const ZuruvLandLevelInfo& level) {
    bool awake = Dream().LevelIsActivated(level.level), taken = Dream().RewardIsGet(level.level);
    At<Object>("view/bannerbg/" + ToText(level.activityplace)).SetActive(!awake || level.level == activitylevelId);
    Image* treasure = item.Find("icon")->Get<Image>();
    treasure->SetPicture(IconOf(level.needItemId));
    treasure->SetLook(awake ? Look::Normal : Look::Grey);
    item.Find("lock")->SetActive(!awake);
    auto gift = item.Find("gift")->Get<RewardCell>();
    gift->ShowGift(Rewards::Read(level.rewards), taken ? RewardCell::Taken : awake ? RewardCell::Ready : RewardCell::Waiting);
    item.Find("gift/icon")->Get<Image>()->SetPicture("UIIcon/" + level.rewardIcon);
    item.Find("gift/more")->SetActive(false);
    gift->take = [this, &item, row = FairylandRows::RowOf(level.level)] { ClickGetRewardEvent(item, *row); };
    item.Find("hint")->SetActive(level.lanId != 0);
}

void ZuruvLandDlg::ClickGetRewardEvent(Object& item, const ZuruvLandLevelInfo& level) {
    int limit = GameData::Instance().playInfo->GetLimitMaxTiLi();
    if (Closing() || !Fairyland::Instance().TakeReward(level.level))
        return;
    for (const ItemReawrdInfo& reward : Rewards::Read(level.rewards))
        Give(reward, item.Find("gift")->Position());
    UpdateLevelItem(item, level);
    if (GameData::Instance().playInfo->GetLimitMaxTiLi() != limit)
        EventManager::dispatchEvent(EventType::UPDATEPLAYLEVELEXP);
    ShowExtra(level.level);
}

// What it gives for good is the player's already.
void ZuruvLandDlg::ShowExtra(int level) {
    constexpr int kPortrait = 9, kStamina = 11, kFrame = 13, kFrameId = 60, kMore = 5;
    if (level == kPortrait || level == kFrame) {
        auto panel = Layouts::Create("GetHeadPanel", Scene::Find("Canvas"))->Get<GetHeadPanel>();
        level == kFrame ? panel->OpenPanel(kFrameId) : panel->OpenPanel(FairylandRows::RowOf(level)->rewardIcon);
    } else if (level == kStamina) {
        Object* dialog = DialogManager::Call("OpenAddStrengthLimit", kMore);
        int limit = GameData::Instance().playInfo->GetLimitMaxTiLi();
        dialog->Find("view/row/pretf")->Get<Text>()->SetText(ToText(limit - kMore));
        dialog->Find("view/row/afttf")->Get<Text>()->SetText(ToText(limit));
    }
}

// Its piece of the picture comes to light.
void ZuruvLandDlg::Uncover(int place) {
    Object* cloud = &At<Object>("view/bannerbg/" + ToText(place));
    Object* light = &At<Object>("view/bannerbg/effect");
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
    TextAt("view/rewardTips/text")->SetText(CommonUtils::SetLanguageText(FairylandRows::RowOf(level)->lanId));
    m_hint.Stop();
    m_hint = Start(SayHint());
}

Task ZuruvLandDlg::SayHint() {
    Object& bubble = At<Object>("view/rewardTips");
    bubble.SetActive(true);
    PunchScale(&bubble, 0.08f, 0.25f);
    co_await Seconds(4);
    bubble.SetActive(false);
}

void ZuruvLandDlg::ClickMagnifiersEvent() {
    CloseAction([] { EventManager::dispatchEvent(EventType::PREVIEWFAIRYLAND); });
}

// The way there

namespace {
class ZuruvLandBtn : public Component {
public:
    void OnShow() override {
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
        int decoration = FairylandRows::DefaultDecoration(FairylandRows::RowOf(level)->activePartsId);
        At<Image>("view/icon").SetPicture(IconOf(decoration));
        TextAt("view/name")->SetText(CommonUtils::SetLanguageText(ToInt(ItemRows::GetItemInfoById(ToText(decoration))->itemName)));
        Spin(&At<Object>("view/rays"), 24);
    }
    void ClickClose() {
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
        Object* row = Owner().Find("view/pages/list/content/page/worth");
        for (int itemId = kFirst; itemId <= kLast; ++itemId) {
            Rec<ItemInfo> treasure = ItemRows::GetItemInfoById(ToText(itemId));
            Object* item = row->ChildAt(0)->Copy(row);
            item->SetActive(true);
            item->Find("icon")->Get<Image>()->SetPicture(IconOf(itemId));
            item->Find("text")->Get<Label>()->SetText(treasure->eatExp > 0 ? "×" + ToText(treasure->eatExp) : "");
        }
        row->ChildAt(0)->SetActive(false);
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
        return DialogManager::Call("OpenZuruvLandDlg", Dream().activityLevels.empty() ? 0 : Dream().activityLevels.back());
    }),
    PopupQueue::AddOpener(Fairyland::partWoken, [](const DlgInfo& info) {
        auto* dialog = DialogManager::Open<ZuruvLandActivityParts>("ZuruvLandActivityParts", "quest_completed");
        dialog->level = info.data;
        return &dialog->Owner();
    }),
};
