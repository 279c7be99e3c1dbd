/*
 * Serves as the screen's common display: it answers events by opening shops and dialogs, covers
 * the screen while something is awaited, hands out money and notes things found. OnShow starts
 * listening and then starts Pulse, which checks for a new day and lets the map count its own
 * things each second; OnHide stops the listening. The cover is one object under the Canvas, made
 * when first needed and then reused by showTopMask, hideTopMask and the event that calls them.
 */
#include "game/player/display/BaseMainUI.h"

#include <algorithm>

#include "engine/anim/Tween.h"
#include "engine/assets/Layouts.h"
#include "engine/core/Clock.h"
#include "engine/core/Log.h"
#include "engine/core/Scene.h"
#include "engine/core/Strings.h"
#include "engine/data/Store.h"
#include "engine/draw/Image.h"
#include "engine/draw/View.h"
#include "engine/sound/Sounds.h"
#include "engine/widgets/Button.h"
#include "game/core/CommonUtils.h"
#include "game/core/GameData.h"
#include "game/core/GameModelManager.h"
#include "game/core/Hooks.h"
#include "game/net/AdManager.h"
#include "game/net/Platfrom.h"
#include "game/net/Purchases.h"
#include "game/player/avatars/HeadModel.h"
#include "game/player/avatars/HeadSculptureUI.h"
#include "game/player/display/LoadTip.h"
#include "game/player/start/PlayerAccount.h"
#include "game/ui/ButtonFlights.h"
#include "game/ui/PopupQueue.h"
#include "game/ui/Rewards.h"
#include "game/ui/TestCtl.h"

COMPONENT(BaseMainUI, Component, OpenDiamondShop, OpenGoldShop, ClickHeadBtn);

void BaseMainUI::OnShow() {
    Hear(true);
    After(&Owner(), 0.5f, [this] { LoadTip::Show(Owner()); });
    // Calls the handler directly, so the check is made on showing and doesn't depend on an event
    // that may have come before this display listened.
    OnShowVersionPanel({EventType::SHOWVERSIONPANEL, {}});
    After(&Owner(), 0, TestCtl::Open);
    Start(Pulse());
}

// One list serves for both starting and stopping, so a handler added here is also taken away again
// when the display hides.
void BaseMainUI::Hear(bool on) {
    EventManager::Hear(on, this, {
        {EventType::UPDATEPLAYLEVELEXP, &BaseMainUI::OnUpdateCounters},
        {EventType::SHOWVERSIONPANEL, &BaseMainUI::OnShowVersionPanel},
        {EventType::OPENDIAMONDSHOP, &BaseMainUI::OnOpenDiamondShopEvent},
        {EventType::OPENGOLDBUYDLG, &BaseMainUI::OnOpenGoldBuyEvent},
        {EventType::CLICKOPENHEADEVENT, &BaseMainUI::OnOpenHeadEvent},
        {EventType::SHOWTOPMASKEVENT, &BaseMainUI::OnShowTopMaskEvent},
        {EventType::ADDSCENEGOLDEVENT, &BaseMainUI::OnAddSceneMoney},
        {EventType::ACTIVITYITEMEVENT, &BaseMainUI::OnActivityItemEvent},
    });
}

// Dialogs

void BaseMainUI::OpenDiamondShop() { DialogManager::Call("OpenDiamondShop"); }
void BaseMainUI::OpenStrengthShop() { DialogManager::Call("OpenStrengthShop"); }
void BaseMainUI::OpenGoldShop() { DialogManager::Call("OpenGoldBuyDlg"); }

void BaseMainUI::OnOpenDiamondShopEvent(const EventData& event) {
    Sounds::Play("gold_shortage");
    DialogManager::Call("OpenDiamondShop", event.data);  // how many are missing
}

// Coins that something lacks are sold for it.
void BaseMainUI::OnOpenGoldBuyEvent(const EventData& event) {
    Sounds::Play("gold_shortage");
    DialogManager::Call("OpenGoldBuyDlg", event.data);
}

void BaseMainUI::ClickHeadBtn(int tasktype) {
    // SetTaskType shows the arrow for task type 26 only; with any other number the dialog opens
    // without one.
    DialogManager::Open<HeadSculptureUI>("touxiang")->SetTaskType(tasktype);
    AdManager::GameBuryingPoint("951");
}

// Compares part by part as numbers, from the left, and the first difference decides. "1.4.10"
// against "1.4.9" gives 1, where comparing them as text would put 9 above 10.
int BaseMainUI::compareVersion(const std::string& version1, const std::string& version2) {
    std::vector<std::string> a = Split(version1, '.'), b = Split(version2, '.');
    // Both get the length of the longer one, so that the loop can read the same place in each.
    a.resize(std::max(a.size(), b.size()));
    b.resize(a.size());
    for (size_t i = 0; i < a.size(); ++i)
        if (int first = ToInt(a[i]), second = ToInt(b[i]); first != second)
            return first > second ? 1 : -1;
    return 0;
}

// Once a run, when the server has a newer build than the one that is installed.
void BaseMainUI::OnShowVersionPanel(const EventData&) {
    if (Platfrom::Instance().needupdate != 1 || Platfrom::Instance().versionPanelIsShow)
        return;
    // The installed version comes through a callback, and the panel may have been opened by
    // another request meanwhile, so the flag is looked at again inside. It takes its value from
    // Open itself.
    AdManager::VersionInit([](const std::string& installed) {
        Platfrom& platform = Platfrom::Instance();
        if (!platform.versionPanelIsShow && compareVersion(platform.serverVersion, installed) == 1)
            platform.versionPanelIsShow = DialogManager::Open("VersionDialog", "popup_open");
    });
}

// The cover

static const bool s_covers = (PopupQueue::covers.Add([](const Object& part) { return part.Name() == "topMask"; }), true);

static Object* Cover() {
    auto canvas = Scene::Find("Canvas");
    auto cover = canvas->Find("topMask");
    // The button's listener is added only when the cover is made. Adding it at each call would run
    // it several times for one tap.
    if (!cover) {
        cover = Layouts::Create("topMask", canvas);
        auto leave = cover->Find("leave");
        leave->Get<Button>()->clicked.Listen(cover->Get<Image>(), [] {
            BaseMainUI::hideTopMask();
            PlayerAccount::GiveUp();
            Purchases::LeaveCover();
        });
    }
    return cover;
}

void BaseMainUI::showTopMask(bool isShowAni, float numOpacity) {
    constexpr float kPatience = 20;
    Object* cover = Cover();
    // Other things may have been added to the Canvas since the last time; the cover has to lie
    // over them.
    cover->SetLast();
    cover->SetActive(true);
    // Opacity goes from 0 to 1 and is turned into an alpha up to 255: 0.2 gives 51.
    cover->Get<Image>()->SetTint({0, 0, 0, int(255 * numOpacity)});
    cover->Find("ani")->SetActive(isShowAni);
    // What is waited for may never answer.
    auto leave = cover->Find("leave");
    leave->SetActive(false);
    // Ends the wait of an earlier call, and so must come before the new one begins. Shown at
    // second 0 and again at second 15, the cover offers its button at second 35, not at 20.
    Tweens::Kill(cover);
    After(cover, kPatience, [leave] { leave->SetActive(true); });
}

void BaseMainUI::hideTopMask() {
    // Looks for the cover without making one, since hiding has nothing to do where none was ever
    // shown.
    if (auto cover = Scene::Find("Canvas")->Find("topMask")) {
        cover->SetActive(false);
        // Without this the wait would go on and switch the button on under a hidden cover.
        Tweens::Kill(cover);
    }
}

void BaseMainUI::OnShowTopMaskEvent(const EventData& event) {
    if (!event.data.To<bool>())
        return hideTopMask();
    showTopMask(true, 0.2f);
    // The event may carry a number instead of a plain true: then it is the text to say. Without
    // one the words are switched off, or those of the last time would still be seen.
    const int* text = event.data.If<int>();
    Cover()->Find("words")->SetActive(text);
    if (text)
        Cover()->Find("words")->Send("Say", *text);
}

// Money that comes from nowhere in particular appears in the middle of the screen.
void BaseMainUI::OnAddSceneMoney(const EventData& event) {
    auto [itemId, money] = event.data.To<std::pair<int, int>>();
    std::vector<ItemReawrdInfo> rewards{{itemId, money}};
    // The money is granted before it flies, so having it doesn't depend on the animation.
    Rewards::Grant(rewards);
    Rewards::Fly(rewards, View::Main()->Owner().Position());
}

// Something was found for the first time. Friends are introduced in another way.
// Other maps have books of their own, and tell only of what is in them.
void BaseMainUI::OnActivityItemEvent(const EventData& event) {
    auto [itemId, place] = event.data.To<std::pair<int, Vec3>>();
    auto& tables = GameModelManager::Instance();
    Rec<ItemInfo> item = tables.GetItemInfoById(ToText(itemId));
    // An id without a row in the tables is passed over.
    if (item && !item->IsFriend() && (Scene::Name() != "MainScene" || tables.IsInTujian(item->itemId)))
        ButtonFlights::FlyActivityItem(item->itemId, place);
}

// Days

// Begins the player's day when it isn't the one of the last time any more. A clock that is put right around midnight, or
// back from tomorrow, brings no day twice: what waits to be claimed stays.
static void IsDayFresh() {
    // When the clock has been put back nothing below runs, so neither a week nor a day begins and
    // loginDay stays.
    if (CommonUtils::IsPutBack(Store::Int64("lastDay")))
        return;
    if (!CommonUtils::IsSameWeek())
        Hooks::newWeek();
    if (CommonUtils::isSameDay())
        return;
    // Counts the days on which the game was played, whether or not they follow each other. Avatars
    // of type 4 unlock by this number.
    Store::SetInt("loginDay", Store::Int("loginDay") + 1);
    CommonUtils::ConverDateTimeToLong(Clock::Now());
    auto& player = GameData::Instance().playInfo;
    player->isopenFollow = player->alreadyOpenCummunity = false;
    player->fufeidaoGuid = 0;
    player.Save();
    Hooks::newDay();
    // Comes after loginDay has gone up, so that an avatar needing 7 days is judged by 7 and not by
    // yesterday's 6.
    HeadModel::Instance().UpdateInfoState();
}

// The wait stands in the loop's last part, so the first beat comes without one, and later beats
// come a second after the work of the one before is done.
Task BaseMainUI::Pulse() {
    for (;; co_await Seconds(1)) {
        // The day is settled first, so that what the map counts in the same beat already belongs
        // to the new day.
        Guard("a new day", IsDayFresh);
        Guard("each second", [this] { EachSecond(); });
        Hooks::eachSecondAnywhere();
    }
}
