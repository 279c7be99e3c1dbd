/*
 * Fills the panel that describes an item's gifts. With the player's record it shows how many gifts
 * are left and a countdown to the next; without one, as when opened by item id, it tells for how
 * many days the item gives. The possible rewards follow below.
 */
#include "game/land/LandHourRewardPanel.h"

#include <algorithm>

#include "engine/core/Clock.h"
#include "engine/core/Strings.h"
#include "engine/draw/Image.h"
#include "engine/widgets/FillRow.h"
#include "game/core/GameModelManager.h"
#include "game/core/Texts.h"
#include "game/ui/Countdown.h"
#include "game/ui/RewardCell.h"

COMPONENT(LandHourRewardPanel, BaseDialog);

static const bool s_opener = DialogManager::Add("OpenLandHourRewardPanel", {
    .layout = "LandHourRewardPanel", .pass = [](Object& panel, const Value& itemId) {
        panel.Get<LandHourRewardPanel>()->SetLimitInfo(GameModelManager::Instance().GetHourLimiInfo(itemId.To<int>()), nullptr);
    }});

void LandHourRewardPanel::SetLimitInfo(const Rec<HourLimiInfo>& row, const Rec<LimitItemInfo>& info) {
    constexpr int kSevenDays = 8101, kSoManyDays = 115602, kWeek = 7;
    auto& tables = GameModelManager::Instance();
    std::string itemId = ToText(row->itemId);
    if (Rec<ItemInfo> item = tables.GetItemInfoById(itemId))
        At<Label>("view/caitiao/title").SetText(Texts::Of(ToInt(item->itemName)));
    At<Image>("view/item").SetPicture(tables.IconOf(itemId));
    // Of 7 days with 3 gifts taken 4 are left; more taken than the row allows gives 0.
    int left = std::max(0, row->lastsdays - (info ? info->changTimes : 0));
    At<Label>("view/proTf").SetText(
        info ? Texts::Of(Texts::giftsLeft) + ToText(left) + "/" + ToText(row->lastsdays)
        : row->lastsdays == kWeek ? Texts::Of(kSevenDays)
                                  : Replace(Texts::Of(kSoManyDays), "|param1|", ToText(row->lastsdays)));
    auto time = Owner().Find("view/time");
    time->SetActive(info && left > 0);
    if (info)
        time->Get<Countdown>()->Until(Clock::Now() + std::max<int64_t>(0, info->GetLeftTime()), {});
    auto rewards = row->GetRewardList();
    // Empty entries would otherwise become cells without a reward.
    std::erase(rewards, "");
    FillRow(At<Object>("view/content"), rewards,
            [](Object& cell, const std::string& reward) { cell.Get<RewardCell>()->Show({ToInt(reward), 1}); });
}
