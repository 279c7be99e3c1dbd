/*
 * Shows the buttons and counters of the zoo and starts what a visit has to tell. Requests for
 * stories arrive as events and are handed to PopupQueue as panels. A new level runs in a chain:
 * TellLevel, then TellAnimal, then AnimalIsMet if there is a family to meet, with LevelIsDone at
 * the end. It hears events from OnShow until OnHide, and UpdateCounters brings numbers and buttons
 * up to date.
 */
#include "game/maps/zoo/ZooMainUI.h"

#include <algorithm>

#include "engine/anim/Tween.h"
#include "engine/core/Lists.h"
#include "engine/core/Object.h"
#include "engine/core/Scene.h"
#include "engine/core/Strings.h"
#include "engine/data/Store.h"
#include "engine/draw/View.h"
#include "engine/sound/Sounds.h"
#include "game/core/CommonUtils.h"
#include "game/core/GameData.h"
#include "game/core/GameModelManager.h"
#include "game/core/Hooks.h"
#include "game/core/MyEnum.h"
#include "game/core/ShownMoney.h"
#include "game/core/Texts.h"
#include "game/core/rows/ZooLevelInfo.h"
#include "game/land/FeiJIItem.h"
#include "game/life/tasks/TasksComp.h"
#include "game/maps/zoo/BasePanel.h"
#include "game/maps/zoo/RoleData.h"
#include "game/maps/zoo/ZooCargo.h"
#include "game/maps/zoo/ZooDropButton.h"
#include "game/maps/zoo/ZooLessons.h"
#include "game/maps/zoo/ZooMessages.h"
#include "game/maps/zoo/ZooOffers.h"
#include "game/maps/zoo/ZooStories.h"
#include "game/shop/passes/MonthlyPass.h"
#include "game/story/Stories.h"
#include "game/story/StoryDialogNew.h"
#include "game/ui/PopupQueue.h"
#include "game/ui/Purse.h"
#include "game/ui/SideButtons.h"

COMPONENT(ZooMainUI, BaseMainUI, Fold, ClickOpen, OnClickedGiftBtn, OnClickedAirBtn, OnClickedSetBtn);

static RoleData& Zoo() { return RoleData::Instance(); }

// Panels

void ZooMainUI::ClickOpen(const std::string& panel) { BasePanel::Open(panel); }
void ZooMainUI::OnClickedAirBtn() { DialogManager::Call("OpenJumpPanel"); }
void ZooMainUI::OnClickedSetBtn() { DialogManager::Open("SettingDlg"); }

// A visit

void ZooMainUI::OnFirstFrame() {
    constexpr int kHoleInTheHedge = 2320;
    Sounds::PlayMusic("bgm_zoo");
    const bool isNew = Zoo().zooGuide == 0 && !ZooStories::IsTold(kHoleInTheHedge);  // or was killed before it could begin
    // The exchange stands first so that hasEntered is set in any case. Either a first visit or a
    // lesson that never began leads to the opening story, and then GoOn is left to that story's
    // sequel.
    if (!std::exchange(Zoo().hasEntered, true) || isNew)
        EventManager::dispatchEvent(EventType::PLAYSTORY, kHoleInTheHedge);
    else {
        // A story that was broken off is asked for again before the lessons go on.
        if (const int story = Store::Int(Stories::BeingTold()))
            EventManager::dispatchEvent(EventType::PLAYSTORY, story);
        BasePanel::Teach("all", ZooLessons::GoOn);
    }
    Zoo().isInBoxGuide = false;
    RoleData::SaveRoleData();
    // A level whose telling was cut short is told again from the start. Without one, a family that
    // hasn't been met yet still gets its turn.
    if (Zoo().inLevelState)
        TellLevel();
    else
        TellAnimal();
}

void ZooMainUI::OnShow() {
    Hear(true);
    UpdateCounters();
    BaseMainUI::OnShow();
}

void ZooMainUI::OnHide() {
    Hear(false);
    BaseMainUI::OnHide();
}

void ZooMainUI::Hear(bool on) {
    EventManager::Hear(on, this, {
        {EventType::ZOOBAGCHANGE, &ZooMainUI::OnTextChange},
        {EventType::ZOOTEXTCHANGE, &ZooMainUI::OnTextChange},
        {EventType::ZOOLEVELUPEVENT, &ZooMainUI::OnLevelUpEvent},
        {EventType::LEVELINLUCK, &ZooMainUI::OnAirshipsMayLand},
        {EventType::PLAYSTORY, &ZooMainUI::OnPlayStoryEvent},
        {EventType::TASKCOMPLETETASK, &ZooMainUI::OnTaskDone},
    });
}

void ZooMainUI::OnAirshipsMayLand(const EventData&) {
    for (auto* plane : Scene::FindAll<FeiJIItem>())
        if (plane->Info()) {
            plane->UpdateFeiJiInfo(plane->Info());
            if (ZooCargo::Instance().StandsAside(*plane->Info()))
                plane->ComeIntoView();
        }
}

void ZooMainUI::OnTaskDone(const EventData& event) {
    // The sender has to pack exactly this pair, the number of the text first and the icon second.
    auto [text, icon] = event.data.To<std::pair<int, std::string>>();
    Start(TasksComp::Praise(text, icon));
}

void ZooMainUI::EachSecond() { Owner().Find("shopBtn/redPoint")->SetActive(Zoo().HasFreeChest()); }

static Object* OpenStory(int id) {
    auto story = DialogManager::Open<StoryDialogNew>("StroyDialogNew", "");
    story->UpdateBySotryId(id);
    story->closeCallBack = Stories::Ended;
    // Entered and saved on opening, not on closing, so the story is in the list even if the player
    // leaves in the middle.
    GameData::Instance().playInfoCtl.AddStoryId(id);
    GameData::Instance().playInfo.Save();
    return &story->Owner();
}

void ZooMainUI::OnPlayStoryEvent(const EventData& event) {
    int id = event.data.To<int>();
    // The number makes a name of its own for each story, such as story2320.
    PopupQueue::OpenDiaogByName("story" + ToText(id), BasePanel::Story, [=] { return OpenStory(id); });
}

// New levels. Each is paid when it is reached; here it is told, then the family that comes with it, and then its land opens.

static int AnimalOf(int level) { return GameModelManager::Instance().ZooLevelInfo()[size_t(level)]->unlock; }

void ZooMainUI::TellLevel() {
    SideButtons::Update();
    BasePanel::Tell(BasePanel::Level, "ZooLevelUp", {}, [] {
        if (auto bag = Scene::Find<ZooBagButton>())
            bag->TellRoom();
        // The family waits for this callback, so its panel is asked for after that of the level.
        TellAnimal();
    });
}

void ZooMainUI::TellAnimal() {
    // A type of 0 or less means that the level brings no family. If there is none or it is known
    // already, the level is finished here; otherwise AnimalIsMet finishes it, so LevelIsDone is
    // called on one path only.
    if (int type = AnimalOf(Zoo()._level); type > 0 && !Holds(Zoo().activeAnimalList, type))
        BasePanel::Tell(BasePanel::Animal, "ZooAnimalUnLock", type, [type] { AnimalIsMet(type); }, ToText(type));
    else if (Zoo().inLevelState)
        Zoo().LevelIsDone();
}

void ZooMainUI::AnimalIsMet(int type) {
    // Comes first, so that the family already counts as active for whoever hears the event.
    // TellAnimal won't offer it again.
    Zoo().AddActiveAnimalType(type);
    EventManager::dispatchEvent(EventType::CHECKZOOUNLOCKEVENT);
    ZooOffers::LevelReached();
    // A family can also be met at the start of a visit without a new level, and then there is
    // nothing to finish.
    if (Zoo().inLevelState)
        Zoo().LevelIsDone();
}

// Gifts. The first comes soon.

static int GiftPrice() { return Zoo()._isReceivedGift ? 15 : 1; }

void ZooMainUI::OnClickedGiftBtn() {
    constexpr int kChest = 3240, kHowTo = 1642, kGift = 1641;
    if (Zoo()._giftCount < GiftPrice())
        return ZooInformationPanel::Open(kGift, Replace(Texts::Of(kHowTo), "|3150|", CommonUtils::Sprite("3150")));
    // The first time it is one gift, however many points there are: 4 give one gift and leave 3.
    // Later each costs 15, so 37 give two and leave 7.
    int gifts = Zoo()._isReceivedGift ? Zoo()._giftCount / GiftPrice() : 1;
    // Must be done before _isReceivedGift is set, because GiftPrice reads it. The other way round,
    // the first gift would cost 15 instead of 1.
    Zoo()._giftCount -= gifts * GiftPrice();
    Zoo()._isReceivedGift = true;
    Vec3 middle = View::Main()->Owner().Position();
    // One chest for each gift, all sent in one cargo to the middle of the view.
    ZooCargo::Send(std::vector(size_t(gifts), kChest), {middle.x, middle.y, -2}, true);
    Sounds::Play("buy_market");
    Hooks::planesCome(Owner().Find("giftBtn")->Position());  // to where it hides nothing
    UpdateCounters();
}

// Counters and buttons

// Merging counts for the pass here, too.
static const bool s_pass = SideButtons::Add({"btnlist", 50, "monthlypassbtn", [] { return MonthlyPass::Instance().ShowsButton(); }});

void ZooMainUI::Fold(bool away) {
    for (Object* part : Owner().Children()) {
        if (part->Name() == "coin" || part->Name() == "diamond")
            continue;
        // Folding and unfolding in quick succession would otherwise leave two tweens working on
        // the same part.
        Tweens::Kill(part);
        ScaleTo(part, away ? 0.f : 1.f, 0.25f);
    }
}

void ZooMainUI::UpdateCounters() {
    CoinText->SetText(Grouped(ShownMoney::Coins()));
    DiamondText->SetText(Grouped(ShownMoney::Gems()));
    LevelText->SetText(ToText(Zoo().ShownLevel()));
    // After the last level nothing is left to fill.
    const int need = Zoo().CountLevelExperience(), shown = Zoo().IsLastLevel() ? need : Zoo()._experience;
    ExperienceText->SetText(ToText(shown) + "/" + ToText(need));
    // Experience may exceed what the level needs: 120 of 100 is still a full bar, though the text
    // shows both numbers.
    LevelLength->SetValue(std::min(1.f, float(shown) / float(need)));
    LevelOpenSystem();
}

void ZooMainUI::LevelOpenSystem() {
    int level = Zoo().ShownLevel();
    struct Gate { const char* button; bool open; };
    // Five buttons open with the level shown, the one for decorations with the first house. Each
    // name must be a child of this object, since what Find returns is used without a check.
    for (auto [button, open] : {Gate{"bagBtn", level >= MyEnum::LUCKBAGLEVEL}, {"shopBtn", level >= MyEnum::LUCKSHOPBOXLEVEL},
                                {"handBookBtn", level >= MyEnum::LUCKHANDBOOKLEVEL}, {"tradBtn", level >= MyEnum::LUCKTRADLEVEL},
                                {"giftBtn", level >= MyEnum::LUCKGIFTLEVEL}, {"decorateBtn", bool(Zoo().GetZooRoomInfo(RoleData::firstHouse))}})
        Owner().Find(button)->SetActive(open);
    At<Label>("bagBtn/count").SetText(ToText(int(Zoo()._bagList.size())) + "/" + ToText(Zoo().CountBagCapacity()));
    int price = GiftPrice();
    At<Label>("giftBtn/count").SetText(ToText(Zoo()._giftCount) + "/" + ToText(price));
    // The dot follows the same price as the click: 1 before the first gift, 15 afterwards.
    Owner().Find("giftBtn/redPoint")->SetActive(Zoo()._giftCount >= price);
    Owner().Find("shopBtn/redPoint")->SetActive(Zoo().HasFreeChest());
}
