/*
 * Runs the settings dialog on state kept in GameData, CommondInfo and Store. InitUI draws the
 * player, the account, the switches and the dots; afterwards a switch changes the stored state
 * first and then has ShowSwitches read it back, so the picture follows what is stored. Events
 * taken in by Hear redraw in the same way while the dialog is shown. Callers say through tasktype
 * what the player was sent for, and PanelInit lets the hand point at it. Signing in and linking
 * are handed to CloseAction and capture nothing of the dialog.
 */
#include "game/player/settings/SettingDlg.h"

#include "engine/anim/Tween.h"
#include "engine/app/App.h"
#include "engine/assets/Layouts.h"
#include "engine/core/Random.h"
#include "engine/core/Strings.h"
#include "engine/data/Store.h"
#include "engine/draw/View.h"
#include "engine/widgets/InputField.h"
#include "game/core/CommondInfo.h"
#include "game/core/GameData.h"
#include "game/core/Hooks.h"
#include "game/core/ItemIds.h"
#include "game/core/SoundManager.h"
#include "game/core/TaskModel.h"
#include "game/core/Texts.h"
#include "game/net/AdManager.h"
#include "game/net/NetManager.h"
#include "game/net/Platfrom.h"
#include "game/player/settings/CummunityPanel.h"
#include "game/player/start/PlayerAccount.h"
#include "game/ui/QuestionDlg.h"
#include "game/ui/SideButtons.h"
#include "game/ui/UITipsManager.h"

COMPONENT(SettingDlg, BaseDialog, OpenHeadDlg, CopyId, SetMusic, SetEffect, ClickNotification, ClickCollectBtn,
          ClickCollectTili, SetFreeExchange, ClickConnectBtn, ClickGooGleLogin, ClickLoginOut, OnClickedWXLoginOutBtn, OnClickedAgreeBtn, OnClickedWXLoginBtn, ClickDeleteBtn,
          ClickDoor, ClickCummunityBtn, ClickFollow, ClickTuite, ClickAgreeMent, ClickProfily, ClickEurOpeanEvent);

// The value given by the caller becomes tasktype, so it has to be one of the numbers below for the
// hand to appear; another value opens the dialog without it.
static const bool s_opener = DialogManager::Add("OpenSettingDlg", {
    .layout = "SettingDlg",
    .sound = "popup_tabs",
    .pass = [](Object& dialog, const Value& tasktype) { dialog.Get<SettingDlg>()->tasktype = tasktype.To<int>(); }});

constexpr int kConsent = 1, kAccount = 2, kChangeName = 25, kChooseAvatar = 26;  // the last two are tasks

static const bool s_consent = AdManager::showAdConsent.Add([] { DialogManager::Call("OpenSettingDlg", kConsent); });

// Who has played before brings the old progress back from here.
static const bool s_account = DialogManager::Add("OpenAccount", {
    .layout = "SettingDlg",
    .sound = "popup_tabs",
    .pass = [](Object& dialog, const Value&) { dialog.Get<SettingDlg>()->tasktype = kAccount; }});

// A door that uses ClickDoor carries its layout's name as the button's argument and is hidden if
// that layout doesn't exist. Doors with a click of their own keep the state the layout gives them.
void SettingDlg::AwakeUI() {
    InputField& name = At<InputField>("view/name");
    name.entered.Listen(this, [this](const std::string& entered) { End_Value(entered); });
    for (Object* door : Owner().Find("view/doors")->Children())
        if (auto button = door->Get<Button>(); button->click == "ClickDoor")
            door->SetActive(Layouts::Exists(button->argument));
}

void SettingDlg::OnShow() {
    BaseDialog::OnShow();
    Hear(true);
}

void SettingDlg::OnHide() { Hear(false); }

// One list serves both to start and to stop listening, so an event added here is also dropped in
// OnHide. News about notifications redraws the switches, the other two events redraw the dots.
void SettingDlg::Hear(bool on) {
    EventManager::Hear(on, this, {
        {EventType::NOTIFICATIONS, &SettingDlg::OnNotifications},
        {EventType::DOWNLOADEFEEDBACKLIST, &SettingDlg::OnNewsBehindDoors},
        {EventType::REOVEHELPGUID, &SettingDlg::OnNewsBehindDoors},
    });
}

void SettingDlg::InitUI() {
    Platfrom::HideTopMask();
    ShowPlayer();
    ShowAccount();
    ShowSwitches();
    ShowDots();
    NetManager::SendDownLoadQuestionList();
    At<Label>("view/collects/collectbtn/text").SetText(Texts::WithSprites(1903));
    At<Label>("view/collects/collectTilibtn/text").SetText(Texts::WithSprites(92804));
    Owner().Find("view/bottom/adareen")->SetActive(CommondInfo::isEuropeanUnion);
    // The version may arrive later than this call, so the label is held by a Ref and tested before
    // it is written.
    AdManager::VersionInit([label = Ref<Label>(&At<Label>("view/bottom/version"))](const std::string& version) {
        if (label)
            label->SetText("v" + version);
    });
}

// PointAt passes over hidden parts, so this relies on ShowAccount and InitUI having set what is
// visible.
void SettingDlg::PanelInit() {
    constexpr float kBesideWords = 0.38f;  // those of the button below
    if (tasktype == kConsent)
        PointAt("bottom/adareen");
    else if (tasktype == kAccount)
        PointAt(Platfrom::Instance().IsChinese ? "account/wxLogin" : "account/connectBtn", kBesideWords);
    else if (tasktype == kChangeName)
        PointAt("name");
    else if (tasktype == kChooseAvatar)
        PointAt("headBtn");
}

// From below, at its middle or so much of its width to the right. Not at what isn't offered: whoever has linked an account can only
// leave it.
void SettingDlg::PointAt(const char* part, float along) {
    auto target = m_baseView->Find(part);
    if (!target->Active())
        return;
    m_hand->SetActive(true);
    // With a target 200 wide and 80 high and along at 0.38, the hand stands 76 right of the
    // target's middle and 56 below it: half the height and a gap of 16.
    m_hand->SetLocalPosition(m_baseView->ToLocal(target->Position()) + Vec2(along * target->Size().x, -target->Size().y / 2 - 16));
    // Swings between the place just set and 14 below it, so the position has to be set first. The
    // loop has no end; the handlers that answer the pointing hide the hand.
    MoveLocalY(m_hand, m_hand->LocalPosition().y - 14, 0.4f).SetLoops(-1, Loop::BackAndForth);
}

// Player

static const bool s_named = TaskModel::isDone.Add([](const TaskInfo& task) {
    // Lets the naming task count as done for whoever has told a name already, whenever that was.
    return task.taskType == kChangeName && PlayerAccount::HasToldName();
});

void SettingDlg::NamePlayer() {
    Saved<Rec<PlayInfo>>& profile = GameData::Instance().playInfo;
    const Rec<LoginInfo>& user = CommondInfo::loginInfo;
    // Leaves an existing name alone, so ShowPlayer and LoginSucess can both call this without
    // changing what the player has chosen.
    if (!profile->playerName.empty())
        return;
    // The nickname of the login goes first; a random name serves when nobody is signed in or the
    // nickname is empty.
    profile->playerName = user && !user->nickname.empty() ? user->nickname : GetRandomName();
    profile.Save();
}

void SettingDlg::ShowPlayer() {
    NamePlayer();
    const Rec<PlayInfo>& profile = GameData::Instance().playInfo;
    const Rec<LoginInfo>& user = CommondInfo::loginInfo;
    InputField& name = At<InputField>("view/name");
    name.SetText(profile->playerName);
    name.proposes = !PlayerAccount::HasToldName();
    auto id = Owner().Find("view/idBtn");
    // A userid of 0 counts as none. Hiding the button here is also what keeps CopyId from being
    // tapped without login info.
    id->SetActive(user && user->userid != 0);
    if (id->Active())
        At<Label>("view/idBtn/text").SetText("ID: " + ToText(user->userid));
}

// Adds kNameLetters random characters to the kUnnamed prefix. A drawn character leaves the pool,
// so none comes twice in the random part: the first is one of 62, the second one of 61. The count
// therefore can't exceed 62.
std::string SettingDlg::GetRandomName() {
    std::string letters = "0123456789abcdefghijklmnopqrstuvwxyzABCDEFGHIJKLMNOPQRSTUVWXYZ", name{PlayerAccount::kUnnamed};
    for (int i = 0; i < PlayerAccount::kNameLetters; ++i) {
        // The range has to leave out its upper end, since letters[size] is no character to draw.
        auto at = size_t(Random::Range(0, int(letters.size())));
        name += letters[at];
        letters.erase(at, 1);
    }
    return name;
}

// Takes the name without its outer blanks, so "  Ann " becomes "Ann". If nothing remains, the old
// name stays, and the field is set back to it below.
void SettingDlg::End_Value(const std::string& name) {
    constexpr int kNameTask = 18020;
    m_hand->SetActive(false);
    Saved<Rec<PlayInfo>>& profile = GameData::Instance().playInfo;
    if (std::string trimmed(Trim(name)); !trimmed.empty())
        profile->playerName = trimmed;
    profile.Save();
    At<InputField>("view/name").SetText(profile->playerName);
    TaskModel::Instance().Finish(kNameTask);
}

void SettingDlg::CopyId() {
    constexpr int kCopied = 90055;
    // Reads loginInfo without a test and so relies on the button being visible only for a user
    // with an id.
    App::CopyToClipboard(ToText(CommondInfo::loginInfo->userid));
    Hooks::showTip(kCopied);
}

void SettingDlg::OpenHeadDlg() {
    m_hand->SetActive(false);
    // The task goes along with the event, so whoever opens the avatar choice can tell why the
    // player came.
    EventManager::dispatchEvent(EventType::CLICKOPENHEADEVENT, tasktype);
}

// Switches

constexpr int kCollectLevel = 6, kStaminaLevel = 7;

constexpr const char* kMarketSwitch = "isOpenFreeExchange";
// A store without the key counts as open, so the market is closed only after a 0 has been written.
static bool MarketIsOpen() { return !Store::Has(kMarketSwitch) || Store::Int(kMarketSwitch) == 1; }

// Draws the switches anew from the stored values. It may run any number of times, after a click as
// well as after an event, so what it does must not add up: it sets states and places outright.
void SettingDlg::ShowSwitches() {
    const GameData& game = GameData::Instance();
    const PlayInfo& player = *game.playInfo;
    // The child xian is shown while a switch is off, hence the negation; callers pass whether it
    // is on.
    auto show = [this](const char* name, bool on) { m_baseView->Find(std::string(name) + "/xian")->SetActive(!on); };
    show("musicBtn", game.musicVolume != 0);
    show("effectBtn", game.effectVolume != 0);
    show("tongzhiBtn", game.isOpenNotice == 1);
    auto reminders = m_baseView->Find("tongzhiBtn");
    reminders->SetActive(Platfrom::Instance().reminds);
    // Where reminders aren't offered, the language button takes their place so that no gap
    // remains.
    if (!reminders->Active())
        m_baseView->Find("langBtn")->SetLocalPosition(reminders->LocalPosition());
    // Below level 6 this looks off whatever is saved, which matches ClickCollectBtn refusing the
    // tap there. The one after it is hidden instead until level 7.
    show("collects/collectbtn", player.isOpenCollectTips == 1 && player.playerLevel >= kCollectLevel);
    show("collects/collectTilibtn", player.isOpenCollectTili == 1);
    m_baseView->Find("collects/collectTilibtn")->SetActive(player.playerLevel >= kStaminaLevel);
    // What follows is for test builds alone. Anything meant for every player has to stand above
    // this return.
    if (!CommondInfo::isintest)
        return;
    constexpr float kThreeInTheRoomOfTwo = 0.66f;
    constexpr int kMarket = 730;
    // Three buttons at 0.66 take 1.98 widths, so they fit where two stood. The scale applies to
    // the whole group.
    m_baseView->Find("collects")->SetLocalScale(kThreeInTheRoomOfTwo);
    m_baseView->Find("collects/freeExchange")->SetActive(true);
    At<Label>("view/collects/freeExchange/text").SetText(Texts::Of(kMarket));
    show("collects/freeExchange", MarketIsOpen());
}

void SettingDlg::SetMusic() {
    SoundManager::TurnMusic();
    ShowSwitches();
}

void SettingDlg::SetEffect() {
    SoundManager::TurnEffects();
    ShowSwitches();
}

void SettingDlg::ClickNotification() {
    QuestionDlg::Ask(1935, Texts::Of(1936), Texts::cancel, Texts::go, AdManager::OpenNotificationSettings);
}

// Sets one of the player's int settings, named by a pointer to member, so both collecting switches
// share the same steps: change, save, redraw. The redraw comes last because it reads the value
// just set.
void SettingDlg::Choose(int PlayInfo::* setting, int value) {
    Saved<Rec<PlayInfo>>& player = GameData::Instance().playInfo;
    (*player).*setting = value;
    player.Save();
    ShowSwitches();
}

// Being asked less often takes a yes, being asked again doesn't.
void SettingDlg::ClickCollectBtn() {
    constexpr int kLater = 410;
    const PlayInfo& player = *GameData::Instance().playInfo;
    if (player.playerLevel < kCollectLevel)
        return UITipsManager::ShowUiTips(Texts::Of(kLater), Tone::Locked);
    // Turning it on needs no question and ends here, so the text below is built only for turning
    // it off.
    if (player.isOpenCollectTips != 1)
        return Choose(&PlayInfo::isOpenCollectTips, 1);
    std::string icons;
    for (const char* id : {ItemIds::coins, ItemIds::gems, ItemIds::smallestOrb})
        icons += Texts::Sprite(id);
    std::string question = Replace(Texts::Of(19549), "|param1|", icons);
    // The answer comes later, when this dialog may be gone. The Ref is tested first, and without
    // the dialog the setting stays as it was.
    QuestionDlg::Ask(19548, question, Texts::cancel, 875, [self = Ref<SettingDlg>(this)] {
        if (self)
            self->Choose(&PlayInfo::isOpenCollectTips, 0);
    });
}

void SettingDlg::ClickCollectTili() {
    // The other way round from ClickCollectBtn: here 0 is set at once and 1 takes a yes.
    if (GameData::Instance().playInfo->isOpenCollectTili == 1)
        return Choose(&PlayInfo::isOpenCollectTili, 0);
    std::string question = Texts::WithSprites(19561, ItemIds::islandSpark);
    QuestionDlg::Ask(19560, question, Texts::cancel, 874, [self = Ref<SettingDlg>(this)] {
        if (self)
            self->Choose(&PlayInfo::isOpenCollectTili, 1);
    });
}

// The swap market's button beside the map comes and goes with it.
void SettingDlg::SetFreeExchange() {
    // Captures the dialog by Ref and is copied into the question below. The store and the side
    // buttons are updated even if the dialog has gone; just the redraw needs it. The store is
    // written first, since ShowSwitches reads it through MarketIsOpen.
    auto open = [self = Ref<SettingDlg>(this)](bool on) {
        Store::SetInt(kMarketSwitch, on);
        SideButtons::Update();
        if (self)
            self->ShowSwitches();
    };
    if (!MarketIsOpen())
        return open(true);
    constexpr int kClose = 150701, kWhatHappens = 150702, kConfirm = 580;
    QuestionDlg::Ask(kClose, Texts::Of(kWhatHappens), Texts::cancel, kConfirm, [open] { open(false); });
}

// Account

constexpr const char* kAgreed = "setting_isAgree";
// The id under which the bouncing hint runs, so that a later tap can find and stop it.
constexpr int kHint = 2001;

// Shows one of three sets of buttons: the two for leaving when an account is bound, wxLogin with
// its terms when none is and IsChinese holds, or connectBtn and androidBtn otherwise.
void SettingDlg::ShowAccount() {
    bool bound = CommondInfo::GetLoginState() == 2;
    // Saves just when the mark is still 0, so reopening the dialog with a bound account writes
    // nothing more.
    if (Saved<Rec<PlayInfo>>& player = GameData::Instance().playInfo; bound && player->isGetLoginReward == 0) {
        player->isGetLoginReward = 1;
        player.Save();
    }
    for (const char* button : {"loginout", "wxLoginOut"})
        Owner().Find(std::string("view/account/") + button)->SetActive(bound);
    const bool isMarket = Platfrom::Instance().IsChinese;
    for (const char* button : {"connectBtn", "androidBtn"})
        Owner().Find(std::string("view/account/") + button)->SetActive(!bound && !isMarket);
    Owner().Find("view/account/wxLogin")->SetActive(!bound && isMarket);
    chineseTip->SetActive(!bound && isMarket);
    // The yes to the terms is kept in the store and so outlasts the dialog. ClickAgree's
    // counterpart OnClickedAgreeBtn writes it.
    IsAgree = Store::Int(kAgreed) == 1;
    chineseTip->Find("icon")->SetActive(IsAgree);
    chineseTip->Find("mask")->SetActive(false);
}

void SettingDlg::ClickConnectBtn() {
    // The action captures nothing, so it doesn't matter to it whether the dialog still exists.
    // vekUserInfo is looked at when the action runs, not at the tap.
    CloseAction([] {
        if (CommondInfo::vekUserInfo)
            DialogManager::Open("LoginPanel");
        else
            PlayerAccount::SignIn();
    });
}

void SettingDlg::ClickGooGleLogin() {
    CloseAction([] {
        if (CommondInfo::vekUserInfo)
            PlayerAccount::Bind("GOOGLE");
        else
            PlayerAccount::SignIn();
    });
}

void SettingDlg::ClickLoginOut() { CloseAction(PlayerAccount::LogOut); }

void SettingDlg::OnClickedWXLoginOutBtn() {
    QuestionDlg::Ask(1911, Texts::Of(1912), Texts::cancel, 1914, PlayerAccount::SwitchPlayer);
}

void SettingDlg::OnClickedAgreeBtn() {
    IsAgree = !IsAgree;
    Store::SetInt(kAgreed, IsAgree);
    // A hint still bouncing is stopped before the mask is hidden, or its remaining steps would go
    // on moving it.
    Tweens::KillId(kHint);
    chineseTip->Find("icon")->SetActive(IsAgree);
    chineseTip->Find("mask")->SetActive(false);
}

void SettingDlg::OnClickedWXLoginBtn() {
    if (IsAgree)
        return CloseAction([] {
            Platfrom::ShowTopMask();
            AdManager::UserWxLogin(PlayerAccount::GoOnWith);
        });
    auto hint = chineseTip->Find("mask");
    // A second tap during the hint starts it over. Without this, two sequences would pull at the
    // same object, and the older one would hide it too early.
    Tweens::KillId(kHint);
    hint->SetActive(true);
    hint->SetLocalPosition({127, 46});
    Sequence bounces = Sequence::On(hint);
    // Starting from 46, the hint swings by 12, then 8, then 6, and ends where it began. Six moves
    // of 0.2 seconds and the wait of 2 hide it after 3.2 seconds.
    for (float height : {34, 46, 38, 46, 40, 46})
        bounces.Append(MoveLocalY(hint, height, 0.2f));
    bounces.Wait(2).Call([hint] { hint->SetActive(false); }).SetId(kHint);
}

void SettingDlg::ClickDeleteBtn() {
    QuestionDlg::Warn(1932, Texts::Of(1933), Texts::no, Texts::yes, PlayerAccount::Delete);
}

// Doors

void SettingDlg::ClickDoor(const std::string& layout) {
    // A second tap while the dialog is open doesn't stack another copy of it.
    if (!DialogManager::IsOpen(layout))
        DialogManager::Open(layout);
}

void SettingDlg::ClickCummunityBtn() {
    CummunityPanel::Open();
    // The dot depends on alreadyOpenCummunity, so it is worked out again once the panel has been
    // opened.
    ShowDots();
}

void SettingDlg::ClickFollow(int type) { DialogManager::Call("FollowPanel", type); }

void SettingDlg::ClickTuite() { AdManager::OpenTwGroup(); }

// Tells whether something waits behind the door of that name; an unknown name gives false. It is
// static because SettingsBtn asks it without a dialog. For the two follow pages a dot means
// followed but not yet claimed: before following and after claiming there is none.
bool SettingDlg::Calls(const std::string& door) {
    const GameData& game = GameData::Instance();
    auto thanks = [&](FollowType page) { return game.followData->IsFollowed(page) && !game.followData->IsClaimed(page); };
    return door == "helpbtn" || door == "feedback" ? CommondInfo::hasNoReadInfo()
           : door == "cummunityBtn" ? !game.playInfo->alreadyOpenCummunity && !CommondInfo::GetCummunityInfos().empty()
           : door == "helpDropBtn"  ? Store::Int("helpdropguide") == 1
           : door == "facebook"     ? thanks(FollowType::FB)
                                    : door == "dc" && thanks(FollowType::Discord);
}

void SettingDlg::ShowDots() {
    // Relies on the layout: a child of doors needs a redPoint of its own, and its object name is
    // the key that Calls compares.
    for (Object* door : m_baseView->Find("doors")->Children())
        door->Find("redPoint")->SetActive(Calls(door->Name()));
}

void SettingDlg::OpenPage(const std::string& path) {
    App::OpenLink(Platfrom::Instance().PageAt(path));
    CloseAction();
}

void SettingDlg::ClickEurOpeanEvent() {
    m_hand->SetActive(false);
    DialogManager::Open("PrivacyDlg");
    AdManager::OpenEuropeanAd();
}
