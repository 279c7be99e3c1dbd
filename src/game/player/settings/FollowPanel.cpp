/*
 * Invites the player to follow a page, gives the gift for it, and keeps both steps in followData.
 * A page goes from waiting through followed to claimed, and ShowRewards derives the button's text
 * and the cells' state from that. ClickFollow takes the first step, Claim the second. Claim is
 * reached from the button, the reward cells and the close button, so it checks the state itself.
 * Both steps are saved at once and announced by an event.
 */
#include "game/player/settings/FollowPanel.h"

#include "engine/anim/Tween.h"
#include "engine/core/Clock.h"
#include "engine/widgets/FillRow.h"
#include "game/core/EventManager.h"
#include "game/core/GameData.h"
#include "game/core/ItemIds.h"
#include "game/core/Texts.h"
#include "game/net/AdManager.h"
#include "game/ui/PopupQueue.h"
#include "game/ui/RewardCell.h"

COMPONENT(FollowPanel, BaseDialog, ClickFollow, CickBtnCloseEvent);

static const bool s_opener = DialogManager::Add("FollowPanel", {
    .layout = "FollowPanel",
    .again = DialogManager::Again::Nothing,
    .sound = "popup_tabs",
    .pass = [](Object& dialog, const Value& type) {
        dialog.Get<FollowPanel>()->paneltype = FollowType(type.To<int>());
    }});

// By itself it comes once a day at most, to who hasn't found the way meanwhile: 1 is the chat room, 2 the page.
static const bool s_popup = PopupQueue::AddOpener(81, [](const DlgInfo& info) -> Object* {
    GameData& game = GameData::Instance();
    FollowType type = info.data == 1 ? FollowType::Discord : FollowType::FB;
    if (!game.followData->NeedOpenFollow(type))
        return nullptr;
    // Noted and saved before the dialog opens, so the invitation counts as shown even if the
    // player just closes it.
    game.playInfo->isopenFollow = true;
    game.playInfo.Save();
    (type == FollowType::FB ? game.followData->openfbtime : game.followData->opendiscordtime) = Clock::Now();
    game.followData.Save();
    return DialogManager::Call("FollowPanel", int(type));
});

static const std::vector<ItemReawrdInfo> kThanks{{ItemIds::kGems, 50}, {ItemIds::kStamina, 50}, {ItemIds::kCoins, 200}};

void FollowPanel::InitUI() {
    constexpr int kFacebook = 3121, kDiscord = 3119;
    bool facebook = paneltype == FollowType::FB;
    At<Label>("view/desc").SetText(Texts::Of(facebook ? kFacebook : kDiscord));
    auto icon = Owner().Find("view/icon");
    icon->Find("fb")->SetActive(facebook);
    icon->Find("dc")->SetActive(!facebook);
    MoveLocalY(icon, icon->LocalPosition().y + 12, 1).Sway();
    ShowRewards();
}

void FollowPanel::ShowRewards() {
    constexpr int kFollow = 3118;
    const FollowData& follows = *GameData::Instance().followData;
    // True only between following and claiming; meanwhile the button claims instead of opening the
    // page.
    m_thanksWait = follows.IsFollowed(paneltype) && !follows.IsClaimed(paneltype);
    At<Label>("view/btn/row/text").SetText(Texts::Of(m_thanksWait ? Texts::claim : kFollow));
    // Claimed goes first, because a page that is claimed has been followed, too.
    auto state = follows.IsClaimed(paneltype)    ? RewardCell::Taken
                 : follows.IsFollowed(paneltype) ? RewardCell::Ready
                                                 : RewardCell::Waiting;
    FillRow(At<Object>("view/rewards"), kThanks, [&](Object& cell, const ItemReawrdInfo& reward) {
        cell.Get<RewardCell>()->Show(reward, state);
        cell.Get<RewardCell>()->take = [this] { Claim(); };
    });
}

// Whoever marks the way to a reply marks the way to thanks, too.
static void ShowDotBehind() { EventManager::dispatchEvent(EventType::DOWNLOADEFEEDBACKLIST); }

// The game doesn't learn whether the player really does.
void FollowPanel::ClickFollow() {
    if (m_thanksWait)
        return Claim();
    if (paneltype == FollowType::FB)
        AdManager::OpenFaceBook();
    else
        AdManager::OpenDcGroup();
    auto& follows = GameData::Instance().followData;
    // Following counts once; later taps only open the page again.
    if (follows->IsFollowed(paneltype))
        return;
    follows->AddFollowed(paneltype);
    follows.Save();
    ShowDotBehind();
    // Until the two seconds are over m_thanksWait is still false, so another tap opens the page
    // again instead of claiming.
    After(&Owner(), 2, [this] { ShowRewards(); });
}

// Nobody leaves their thanks behind.
void FollowPanel::CickBtnCloseEvent() {
    // Comes before CloseAction, since Claim does nothing once the dialog is Closing().
    Claim();
    CloseAction();
}

// The dialog that shows the gift grants it.
void FollowPanel::Claim() {
    auto& follows = GameData::Instance().followData;
    const bool waits = follows->IsFollowed(paneltype) && !follows->IsClaimed(paneltype);
    // The call stands last in the condition, so the gift dialog opens only when a gift is due. If
    // it doesn't open, nothing is marked as claimed and the player can try again.
    if (Closing() || !waits || !DialogManager::Call("OpenNewRewardDialog", kThanks))
        return;
    follows->AddCliamed(paneltype);
    follows.Save();
    ShowRewards();
    ShowDotBehind();
}
