/*
 * Fetches mails and progress offers from the server, keeps them in GameData and queues them to be
 * shown. The answers come later, so each callback first checks that the Letterbox still exists.
 * The openers and side buttons registered here look at the same GameData, so they follow whatever
 * is taken or declined. News and the invitation to follow come after a delay, through the same
 * Offer.
 */
#include "game/player/letters/Letterbox.h"

#include "engine/anim/Tween.h"
#include "engine/core/Object.h"
#include "game/core/CommondInfo.h"
#include "game/core/GameData.h"
#include "game/net/NetManager.h"
#include "game/net/ServiceRecords.h"
#include "game/player/letters/Gifts.h"
#include "game/ui/DialogManager.h"
#include "game/ui/PopupQueue.h"
#include "game/ui/SideButtons.h"

COMPONENT(Letterbox, Component);

static bool HasMail() { return bool(GameData::Instance().emailRewardInfo); }
static bool HasOffer() { return bool(GameData::Instance().reloadInfo); }
static bool HasUnreadNews() {
    return !GameData::Instance().playInfo->alreadyOpenCummunity && !CommondInfo::GetCummunityInfos().empty();
}

// The array is there so that its entries register themselves when the program starts. Each choose
// looks again when the dialog is called, since a mail may have been taken while it stood in the
// queue; an empty name stands for no dialog.
static const bool s_parts[] = {
    DialogManager::Add("OpenEmailDlg", {
        .again = DialogManager::Again::Nothing,
        .sound = "popup_open",
        .choose = [](const Value&) { return HasMail() ? "EmailDlg" : ""; }}),
    DialogManager::Add("OpenReloadDlg", {
        .again = DialogManager::Again::Nothing,
        .sound = "popup_open",
        .choose = [](const Value&) { return HasOffer() ? "ReloadDlg" : ""; }}),
    PopupQueue::AddOpener(Letterbox::kMail, [](const DlgInfo&) { return DialogManager::Call("OpenEmailDlg"); }),
    PopupQueue::AddOpener(Letterbox::kReload, [](const DlgInfo&) { return DialogManager::Call("OpenReloadDlg"); }),
    SideButtons::Add({"serverbtn", 1, "emailBtn", HasMail}),
    SideButtons::Add({"serverbtn", 2, "reloadBtn", HasOffer}),
    SideButtons::Add({"serverbtn", 9, "newsBtn", HasUnreadNews}),
};

void Letterbox::OnShow() {
    EventManager::addEventListener(EventType::UPDATEACTIVITYEVENT, {this, &Letterbox::OnServerAnswers});
}

// Must name the same event and method as OnShow, or the listener would outlive the shown map.
void Letterbox::OnHide() {
    EventManager::removeEventListener(EventType::UPDATEACTIVITYEVENT, {this, &Letterbox::OnServerAnswers});
}

constexpr float kAfterAll = 3;  // seconds: news come later than what the map shows by itself

void Letterbox::OnFirstFrame() {
    Ask();
    After(&Owner(), kAfterAll, [this] { Invite(); });
}

// Both once a day, when nothing of more weight wants to show itself.
void Letterbox::Invite() {
    OpenCommunity();
    InviteToFollow();
}

void Letterbox::OnServerAnswers(const EventData&) {
    const GameData& game = GameData::Instance();
    // While either one is waiting nothing new is asked for, so an answer can't replace what the
    // player hasn't dealt with.
    if (!game.emailRewardInfo && !game.reloadInfo)
        Ask();
    After(&Owner(), kAfterAll, [this] { Invite(); });
}

void Letterbox::Ask() {
    if (!NetManager::IsSignedIn())
        return;
    AskForMail();
    // The last argument chooses what is asked for: true for an older progress, false for a mail
    // with gifts.
    NetManager::SendGetRewardEmail([self = Ref<Letterbox>(this)](Rec<EmailRewardInfo> offer) {
        if (!self || !offer)
            return;
        // Stored before Offer, which updates the side buttons: they look for it in GameData.
        GameData::Instance().reloadInfo = std::move(offer);
        self->Offer({kReload}, PopupQueue::kLetter);
    }, true);
}

// A mail with nothing but the island's stamina waits for the island, as others do for the explorers, and one with something that
// only a newer game knows waits for the update. None holds up those behind it.
void Letterbox::AskForMail(const std::string& behind) {
    NetManager::SendGetRewardEmail([self = Ref<Letterbox>(this)](Rec<EmailRewardInfo> mail) {
        if (!self || !mail)
            return;
        // A copy, so that the mail that is kept still has all its gifts. What can't be used yet is
        // taken out of the copy just to see whether something remains.
        EmailRewardInfo now = *mail;  // what alone is worth opening it
        if (!Gifts::islandRuns())
            now.RemoveIsolaReward();
        now.RemoveItems(Gifts::IsForLater);
        // Asks for the next mail behind this one. If A holds nothing but the island's stamina and
        // B holds coins, A is passed over and B is shown. It ends when the server has no further
        // mail.
        if (!now.HasRewrd() || !Gifts::AreKnown({mail->prop1, mail->prop2, mail->prop3, mail->prop4}))
            return self->AskForMail(mail->receive_code);
        GameData::Instance().emailRewardInfo = std::move(mail);
        self->Offer({kMail}, PopupQueue::kLetter);
    }, false, behind);
}

void Letterbox::InviteToFollow() {
    constexpr int kFirstLevel = 10, kDiscord = 1, kFacebook = 2;
    const GameData& game = GameData::Instance();
    if (game.playInfo->playerLevel < kFirstLevel || game.playInfo->isopenFollow)
        return;
    // Discord goes first, and Facebook gets its turn when Discord needs no invitation, so one call
    // offers one page at most.
    bool chat = game.followData->NeedOpenFollow(FollowType::Discord);
    if (chat || game.followData->NeedOpenFollow(FollowType::FB))
        Offer({kFollow, chat ? kDiscord : kFacebook}, PopupQueue::kStays);
}

void Letterbox::OpenCommunity() {
    // HasUnreadNews has made sure that there is a first entry. Its end is also when the page
    // leaves the queue.
    if (HasUnreadNews())
        Offer({kNews}, CommondInfo::GetCummunityInfos().front()->end);
}

void Letterbox::Offer(const DlgInfo& page, int64_t gone) {
    SideButtons::Update();
    PopupQueue::AskFor(page, gone);
}
