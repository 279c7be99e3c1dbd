/*
 * Shows one frog's or snail's record, which has to be in m_lastFrogInfo before InitUI runs;
 * without one the window closes at once. InitUI writes the texts, the count of meals left and the
 * countdown, then builds a button for each meal that MealsOf returns. A tap on one goes to
 * ClickItemBtn, and all of them share a single tip.
 */
#include "game/life/people/MagicFrogDlg.h"

#include <algorithm>

#include "engine/core/Clock.h"
#include "engine/core/Strings.h"
#include "engine/draw/Image.h"
#include "engine/sound/Sounds.h"
#include "engine/widgets/FillRow.h"
#include "game/core/ItemIds.h"
#include "game/core/Texts.h"
#include "game/core/rows/ItemRows.h"
#include "game/ui/Countdown.h"
#include "game/ui/Rewards.h"

COMPONENT(MagicFrogDlg, BaseDialog);

void MagicFrogDlg::InitUI() {
    constexpr int kFrog = 11029, kSnail = 11041, kWhatTheFrogDoes = 1188, kWhatTheSnailDoes = 1189;
    if (!m_lastFrogInfo)
        return CloseAction();
    bool frog = m_lastFrogInfo->itemId == ItemIds::frog;
    auto write = [this](const char* path, int text) { At<Label>(path).SetText(Texts::Of(text)); };
    write("view/caitiao/title", frog ? kFrog : kSnail);
    write("view/desc", frog ? kWhatTheFrogDoes : kWhatTheSnailDoes);
    At<Image>("view/item").SetPicture(ItemRows::IconOf(m_lastFrogInfo->itemId));
    // After 2 meals this is 5, shown as 5/7. At 0 the countdown is hidden.
    int left = std::max(0, LastFrogInfo::most - m_lastFrogInfo->changTimes);
    At<Label>("view/proTf").SetText(Texts::Of(Texts::giftsLeft) + ToText(left) + "/" + ToText(LastFrogInfo::most));
    auto time = Owner().Find("view/time");
    time->SetActive(left > 0);
    // A meal that is due has less than no time left, so the target is never earlier than now.
    time->Get<Countdown>()->Until(Clock::Now() + std::max<int64_t>(0, m_lastFrogInfo->GetLeftTime()), {});
    InitItems();
}

void MagicFrogDlg::InitItems() {
    FillRow(At<Object>("view/items"), LastFrogModel::MealsOf(m_lastFrogInfo->itemId), [this](Object& item, const auto& meal) {
        item.At<Image>("icon").SetPicture(ItemRows::IconOf(meal->itemId));
        item.Get<Button>()->clicked.Listen(this, [this, meal, item = &item] { ClickItemBtn(*meal, item); });
    });
}

void MagicFrogDlg::ClickItemBtn(const SpecialOrderInfo& meal, Object* item) {
    // While the tip is open, a tap on any meal only hides it; another tap shows the next one.
    if (rewardTips->Active())
        return rewardTips->SetActive(false);
    Sounds::Play("object_tap");
    rewardTips->SetActive(true);
    rewardTips->SetLocalPosition({item->LocalPosition().x, rewardTips->LocalPosition().y});
    FillRow(*rewardTips->Find("row"), Rewards::Read(meal.drop), [](Object& cell, const ItemReawrdInfo& gift) {
        cell.At<Image>("img").SetPicture(ItemRows::IconOf(ToText(gift.itemId)));
        cell.At<Label>("num").SetText("x" + ToText(gift.itemNum));
    });
}
