/*
 * Shows the mail that GameData holds, and hands over its gifts when the player takes them. InitUI
 * fills the texts and the row of rewards, and ClickGetReward reads the gifts back from those
 * cells. Taking them clears the mail in GameData, which also lets its side button go.
 */
#include "game/player/letters/EmailDialog.h"

#include <algorithm>

#include "engine/core/Strings.h"
#include "engine/widgets/FillRow.h"
#include "game/core/GameData.h"
#include "game/core/ItemIds.h"
#include "game/net/NetManager.h"
#include "game/net/ServiceRecords.h"
#include "game/player/letters/Gifts.h"
#include "game/ui/RewardCell.h"
#include "game/ui/SideButtons.h"

COMPONENT(EmailDialog, BaseDialog, ClickGetReward);

// Money comes first, then the items. Kinds of money with nothing in them are left out.
static std::vector<ItemReawrdInfo> GiftsOf(const EmailRewardInfo& mail) {
    auto gifts = Gifts::Money(
        {{ItemIds::kGems, mail.diamond}, {ItemIds::kCoins, mail.gold},
         {ItemIds::kEnergy, mail.magic_point}, {ItemIds::kStamina, mail.physical_power}});
    auto items = Gifts::Items({mail.prop1, mail.prop2, mail.prop3, mail.prop4});
    gifts.insert(gifts.end(), items.begin(), items.end());
    return gifts;
}

void EmailDialog::InitUI() {
    Rec<EmailRewardInfo> mail = GameData::Instance().emailRewardInfo;
    if (!mail)
        return CloseAction();
    At<Label>("view/caitiao/title").SetPlainText(mail->GetTitleByLanguage());
    At<Label>("view/content").SetPlainText(mail->GetContentLanguage());
    At<Label>("view/btn/row/text").SetPlainText(mail->btn_text);
    std::vector<ItemReawrdInfo> gifts = GiftsOf(*mail);
    FillRow(*itemParent, gifts, [](Object& cell, const auto& gift) { cell.Get<RewardCell>()->Show(gift); });
    constexpr float kInRow = 4.5f;
    // More than 4 gifts shrink the row to fit: 9 are shown at half size. Without a gift the
    // division gives infinity, and the scale stays 1.
    itemParent->SetLocalScale(std::min(1.f, kInRow / float(gifts.size())));
}

void EmailDialog::ClickGetReward() {
    Rec<EmailRewardInfo> mail = GameData::Instance().emailRewardInfo;
    if (Closing() || !mail)
        return;
    // Cleared before anything else, so that a second click finds no mail. The local mail still
    // holds it for the receipt below.
    GameData::Instance().emailRewardInfo = nullptr;
    NetManager::SendReciveEmail(mail->receive_code);
    for (Object* cell : itemParent->Children())
        if (const ItemReawrdInfo& gift = cell->Get<RewardCell>()->Reward(); cell->Active())
            FlyItemToUIShip(cell->Find("icon"), ToText(gift.itemId), gift.itemNum);
    SideButtons::Update();
    CloseAction();
}
