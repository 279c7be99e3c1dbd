/*
 * Settles which progress goes on when the cloud holds one as well. GetServerGameData looks at
 * sign-in, while OfferCloud receives what turns up during play. Both send a newer cloud straight
 * to Take and a differing one to the dialog, but during play the offer waits in s_ahead until the
 * player's fingers have rested. The answer passes through ClickOverrideBtn, which may ask again,
 * to Choose. That either keeps this device's progress or calls Take, which puts the cloud's into
 * CommondInfo for LoadingScene.
 */
#include "game/player/start/FoundDialog.h"

#include <algorithm>
#include <cstdio>

#include "engine/core/Clock.h"
#include "engine/core/Scene.h"
#include "engine/core/Strings.h"
#include "engine/data/Store.h"
#include "engine/draw/Label.h"
#include "engine/input/Rest.h"
#include "game/core/CommonUtils.h"
#include "game/core/CommondInfo.h"
#include "game/core/GameData.h"
#include "game/core/LocalTime.h"
#include "game/core/Tables.h"
#include "game/core/Texts.h"
#include "game/net/AdManager.h"
#include "game/net/CloudNotes.h"
#include "game/net/NetManager.h"
#include "game/net/Platfrom.h"
#include "game/net/PlayMarks.h"
#include "game/net/Received.h"
#include "game/player/start/PlayerAccount.h"
#include "game/ui/DialogManager.h"
#include "game/ui/PopupQueue.h"
#include "game/ui/QuestionDlg.h"
#include "game/ui/UITipsManager.h"

COMPONENT(FoundDialog, BaseDialog, ClickOverrideBtn);

// Looking

void LoadingCanvas::GetServerGameData(const Rec<LoginInfo>& loginInfo, std::function<void()> callback,
                                      std::function<void()> unreachable) {
    using enum NetManager::Cloud;
    NetManager::KeepLogin(loginInfo);
    CommondInfo::isLoginFoundOpen = false;
    // Read before the look, since the answer itself may make the cloud known.
    const bool isFirst = !NetManager::CloudIsKnown();
    NetManager::LookIntoCloud([=](NetManager::Cloud found, const Rec<GameServerData>& document) {
        Platfrom::HideTopMask();
        // A caller without an unreachable handler goes on with this device's progress: Silent then
        // falls through to the callback at the end, as Unreadable does.
        if (found == Silent && unreachable)
            return unreachable();
        if (found != Silent && found != Unreadable && isFirst) {
            Saved<Rec<PlayInfo>>& player = GameData::Instance().playInfo;
            if (!loginInfo->nickname.empty() && !PlayerAccount::HasToldName())  // what its player has told stays with the story
                player->playerName = loginInfo->nickname;
            player.Save();
            AdManager::LoginBackCallNative();
        }
        if (found == Newer)
            return FoundDialog::Take(document, callback);
        if (found == Other)
            return void(FoundDialog::Open(document, callback));
        if (found == Own)
            NetManager::SettleCloud();
        if (callback)
            callback();
    });
}

// Returns what it opened, so that it can also serve as the opener given to PopupQueue in
// OfferCloud.
Object* LoadingCanvas::TellUnreadable() {
    constexpr float kSeconds = 10;
    if (NetManager::CloudWantsUpdate()) {
        Platfrom::Instance().versionPanelIsShow = true;  // no map has to offer it, too
        return DialogManager::Open("VersionDialog", "popup_open");
    }
    return UITipsManager::ShowTextTips(Texts::Of(kUnreadable), kSeconds);
}

// Choosing

Object* FoundDialog::Open(const Rec<GameServerData>& data, std::function<void()> callback) {
    auto dialog = DialogManager::Open<FoundDialog>("FoundDialog", "popup_open");
    dialog->LoginCallBack = std::move(callback);
    dialog->UpdateView(data);
    return &dialog->Owner();
}

// What another device has saved is found while the player is on the map: they are asked when nothing else is shown.
static Rec<GameServerData> s_ahead;
// Who was here when the offer came. Ask drops the offer if somebody else is here by then, as it
// concerns the former player's progress.
static std::pair<int, int> s_whose;

static Object* Ask() {
    // Empties s_ahead whatever happens next, so one offer leads to one question at most.
    Rec<GameServerData> cloud = std::exchange(s_ahead, nullptr);
    if (!cloud || s_whose != NetManager::WhoIsHere())
        return nullptr;
    CommondInfo::isLoginFoundOpen = false;
    return FoundDialog::Open(cloud, {});
}

// Who leaves this map before is asked on the next one. So is who has seen enough: they would play on with the wrong one. Nobody is
// to choose with a tap that was meant for the map.
static void AskInTime() {
    constexpr double kRest = 1;
    // The rest is tested again when the queue gets to it. After a tap in between this gives
    // nullptr without touching s_ahead, and the next second's call tries again.
    auto ask = [] { return FingersRestFor() < kRest ? nullptr : Ask(); };
    if (s_ahead && FingersRestFor() >= kRest)
        PopupQueue::OpenDiaogByName("FoundDialog", 0, ask);
}

static void OfferCloud(NetManager::Cloud found, const Rec<GameServerData>& cloud) {
    if (found == NetManager::Cloud::Unreadable) {
        CommondInfo::isLoginFoundOpen = false;
        if (NetManager::CloudWantsUpdate())
            return PopupQueue::OpenDiaogByName("VersionDialog", 0, LoadingCanvas::TellUnreadable);
        return void(LoadingCanvas::TellUnreadable());
    }
    // While the player is choosing, a further find is dropped, so the progress they are looking at
    // doesn't change under them.
    if (DialogManager::IsOpen("FoundDialog"))
        return;
    if (found == NetManager::Cloud::Newer)
        return FoundDialog::Take(cloud, {});
    // Both are set before AskInTime, which does nothing without s_ahead. A later find replaces one
    // still waiting.
    s_ahead = cloud;
    s_whose = NetManager::WhoIsHere();
    AskInTime();
}

bool FoundDialog::AskNow() { return Ask(); }

// The value has no use of its own; initialising it runs the lambda, which adds both listeners at
// program start.
static const bool s_offers = [] {
    NetManager::playedElsewhere.Add(OfferCloud);
    Hooks::eachSecondAnywhere.Add(AskInTime);
    return true;
}();

// "Yesterday, 20:15"; nothing when it isn't known.
static std::string LastPlayed(int64_t rested) {
    constexpr int kToday = 150001, kYesterday = 150002, kDaysAgo = 150003;
    constexpr int64_t kLongest = 3650 * Clock::kDay;
    if (rested < 0)
        return "";
    // Caps the pause, so 4000 days count as 3650 and the date stays in a sensible range.
    const int64_t moment = Clock::Now() - std::min(rested, kLongest);
    const int days = LocalTime::DaysSince(moment);
    const std::tm date = CommonUtils::ConvertLongToDateTime(moment);
    char hour[16];
    std::snprintf(hour, sizeof hour, "%02d:%02d", date.tm_hour, date.tm_min);
    const std::string text = Texts::Of(days == 0 ? kToday : days == 1 ? kYesterday : kDaysAgo);
    return Replace(Replace(text, "|param1|", hour), "|param2|", ToText(days));
}

// Nobody misses what hasn't come past the first lesson.
static bool AreTwoPeoples(const GameServerData& cloud) { return PlayerAccount::HasStory() && !PlayMarks::AreOfOwnStory(cloud); }

void FoundDialog::UpdateView(const Rec<GameServerData>& data) {
    constexpr int kOtherEnds = 92823;
    m_serverData = data;
    // Read once here and kept, so the card and the later decision in ClickOverrideBtn rest on the
    // same figure.
    m_rested = CloudNotes::Rested();
    auto fill = [this](const std::string& card, const PlayInfo& profile, int64_t rested) {
        auto write = [&](const char* name, const std::string& text) {
            Ref<Label> label = Child("view/" + card + "/" + name);
            label->SetText(text);
        };
        write("TimeTf", LastPlayed(rested));
        write("LvTf", Texts::Of(Texts::level) + ToText(profile.playerLevel));
        write("ExpTf", ToText(profile.curExp));
        write("ZuanShiTf", ToText(profile.zuanShi));
        write("GoldTf", ToText(profile.gold));
        write("LandTf", ToText(int(profile.openMapTypeList.size())));
    };
    if (AreTwoPeoples(*data))
        At<Label>("view/nametf").SetText(Texts::Of(kOtherEnds));
    // The card pre is this device, aft the cloud; they match the types 1 and 2 of the buttons.
    fill("pre", *GameData::Instance().playInfo, m_rested);
    fill("aft", *data->playInfo, data->rested);
}

// Some languages have no space between sentences.
static std::string Then(const std::string& sentence, const std::string& next) { return sentence + (sentence.ends_with("。") ? "" : " ") + next; }

void FoundDialog::ClickOverrideBtn(int type) {
    const PlayInfo &here = *GameData::Instance().playInfo, &cloud = *m_serverData->playInfo;
    constexpr int kDamagedText = 90058, kPurchasesEnd = 92826;
    // A negative m_rested means that no play is known here, so taking the cloud's progress gives
    // nothing up.
    const bool damaged = type == 1 && Store::Damaged() && CloudNotes::IsForgotten(), untouched = type == 2 && m_rested < 0;
    const bool areTwoPeoples = AreTwoPeoples(*m_serverData);
    // What goes on from the other one has all of it.
    const bool isFurther = CloudNotes::GoesOnFrom(m_serverData->digest) ? type == 1
                           : type == 1                                  ? NetManager::IsFurther(here, cloud)
                                                                        : NetManager::IsFurther(cloud, here);
    const bool losesPurchases = type == 1 && !Received::ComesAlong();
    // Skips the question when nothing is lost. Type 2 with m_rested at -1 goes straight on. Type 1
    // does so if this device is further, the story is one person's, the store isn't damaged and
    // purchases come along; if one of these fails, the player is asked.
    if (!damaged && !losesPurchases && (untouched || (isFurther && !areTwoPeoples)))
        return Choose(type);
    std::string question = Texts::Of(type == 1 ? 1928 : 1925);
    if (damaged)
        question = Then(Texts::Of(kDamagedText), question);
    if (losesPurchases)
        question = Then(question, Texts::Of(kPurchasesEnd));
    auto choose = [self = Ref<FoundDialog>(this), type] {
        if (self)
            self->Choose(type);
    };
    // Two people's stories get the stronger warning, whichever of them is given up.
    areTwoPeoples ? QuestionDlg::Warn(Texts::areYouSure, question, Texts::back, 1926, choose)
                  : QuestionDlg::Ask(Texts::areYouSure, question, Texts::back, 1926, choose);
}

void FoundDialog::Choose(int type) {
    if (type == 1) {
        // Tells NetManager that this device goes on from the cloud's state, before anything is
        // uploaded.
        NetManager::GoOnFrom(*m_serverData, false);
        if (Scene::Name() != "LoadingScene")
            NetManager::UpGameDataToServer({}, true);  // or the next start would ask again
        return CloseAction(LoginCallBack);
    }
    // Copies the data into the action, which then doesn't need the dialog's members.
    CloseAction([data = m_serverData] { Take(data, {}); });
}

// The fields are set before either way on, because the loading that follows has to find them. goOn
// is used only when LoadingScene is already running; elsewhere it is dropped and the scene is
// loaded afresh.
void FoundDialog::Take(const Rec<GameServerData>& data, const std::function<void()>& goOn) {
    CommondInfo::isLoginFoundOpen = false;
    CommondInfo::serverData = data;
    CommondInfo::isLoginCover = true;
    if (goOn && Scene::Name() == "LoadingScene")
        return goOn();
    Scene::Load("LoadingScene");
}
