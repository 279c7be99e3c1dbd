/*
 * Shows a statue while it rests: its stars, its gifts, what the next star brings, and the ways to
 * cut the rest short. InitUI draws all of this once, then a countdown refreshes time and price
 * each second and closes the dialog when the rest is over. The record in m_stateInfo is the one
 * that StatueModel keeps, so taking the treats changes it directly and has to be saved through the
 * model. Waking the statue is left to the opener, through the two callbacks.
 */
#include "game/life/producers/StatueUpGradeDialog.h"

#include <algorithm>

#include "engine/anim/Tween.h"
#include "engine/core/Strings.h"
#include "engine/draw/Image.h"
#include "engine/draw/Pictures.h"
#include "engine/sound/Sounds.h"
#include "engine/widgets/Slider.h"
#include "game/core/GameData.h"
#include "game/core/ItemIds.h"
#include "game/core/Texts.h"
#include "game/core/TimeUtil.h"
#include "game/core/rows/ItemRows.h"
#include "game/core/rows/ProducerRows.h"
#include "game/core/rows/StatueAssisedInfo.h"
#include "game/life/producers/CreatureUpgradesDialog.h"
#include "game/life/producers/GiftFan.h"
#include "game/life/producers/HowtoUngradeDlg.h"
#include "game/ui/UITipsManager.h"
#include "game/ui/WaitPrice.h"

COMPONENT(StatueUpGradeDialog, BaseDialog, OpenCostPanel, CloseCostPanel, ClickBtnEvent, ClickRedBtn, ClickRewardItem,
          ClickHowtoUp, ClickRewardDesc, ClickGift);

constexpr int kLastHour = 3600;

static std::string Icon(const std::string& itemId) { return ItemRows::IconOf(itemId); }

void StatueUpGradeDialog::InitUI() {
    // The opener must set the record before this runs; without it there is nothing to draw, and
    // the dialog closes at once.
    if (!m_stateInfo)
        return CloseAction();
    Rec<ItemInfo> item = ItemRows::GetItemInfoById(m_stateInfo->itemId);
    At<Label>("view/caitiao/title").SetText(Texts::Of(ToInt(item->itemName)));
    ShowStars();
    ShowGifts();
    ShowNext();
    ShowSleepers();
    if (m_stateInfo->curStar < StatueStateInfo::kMostStars)
        ShowFood();
    // Started last, because it closes the dialog if no rest is left.
    Start(CountDown());
}

// Something of its family goes into it, again and again.
void StatueUpGradeDialog::ShowFood() {
    // The fourth of the family is shown, at index 3, so a family of three or fewer hides the
    // picture instead.
    constexpr size_t kFourth = 3;
    auto family = ItemRows::GetItemInfoListByType(
        ItemRows::GetItemInfoById(m_stateInfo->itemId)->itemType);
    auto food = Owner().Find("view/guid");
    food->SetActive(family.size() > kFourth);
    if (family.size() <= kFourth)
        return;
    food->Get<Image>()->SetPicture(Icon(family[kFourth]->itemId));
    // One round takes 2.3 seconds: 0.8 to move, 0.2 to shrink, 0.4 for the statue's jolt and 0.9
    // of waiting.
    Sequence fed = Sequence::On(food);
    fed.Append(MoveLocal(food, {-295, 20}, 0.8f).SetEase(Ease::InOutSine)).Append(ScaleTo(food, 0, 0.2f));
    fed.Append(PunchScale(Owner().Find("view/house"), 0.06f, 0.4f)).Wait(0.9f).SetLoops(-1);
}

void StatueUpGradeDialog::ShowStars() {
    constexpr int kExperience = 1053;
    const StatueStateInfo& statue = *m_stateInfo;
    const bool full = statue.curStar >= StatueStateInfo::kMostStars;
    // Has to follow the measure that Feed uses: the row's experience below five stars, the fixed
    // overflow of 1000 from then on.
    const int needed = full ? StatueStateInfo::kOverflow : statue.Row()->needExp;
    const float part = float(statue.curExp) / float(needed);
    Object& stars = At<Object>("view/plate/stars");
    // With two stars and 30 of 100, the first two are full, the third is filled to 0.3 and the
    // rest are empty. With five, no star is left to fill, and only the bar shows the part.
    for (int i = 0; i < stars.ChildCount(); ++i)
        stars.ChildAt(i)->At<Image>("full").SetFillAmount(i < statue.curStar ? 1 : i == statue.curStar ? part : 0);
    // Below five stars, curStar is also the index of the star being earned. A star that sways
    // already gets no second tween when this runs again.
    if (!full && !Tweens::Running(stars.ChildAt(statue.curStar)))
        ScaleTo(stars.ChildAt(statue.curStar), 1.15f, 0.3f).Sway();
    At<Label>("view/plate/bar/text").SetText(Texts::Of(kExperience) + " " + ToText(statue.curExp) + "/" + ToText(needed));
    At<Slider>("view/plate/bar").SetValue(part);
    Object& treat = At<Object>("view/treat");
    treat.SetActive(full);
    At<Object>("view/next").SetActive(!full);
    const bool waits = statue.rewardNum > 0;
    // The glow belongs to the next star's panel or to a treat that can be taken, so it goes out
    // when there is neither.
    At<Object>("view/glow").SetActive(!full || waits);
    for (const char* part : {"rays", "redPoint", "claim"})
        treat.Find(part)->SetActive(waits);
    treat.At<Image>("icon").SetLook(waits ? Look::Normal : Look::Grey);
    // The number shown stops at 99; rewardNum keeps its full value, and a claim takes all of it.
    treat.At<Label>("num").SetText("×" + ToText(std::min(99, statue.rewardNum)));
}

void StatueUpGradeDialog::ShowLuck(const char* path, int text, int luck) {
    At<Label>(path).SetText(Replace(Texts::Of(text), "|param1|", ToText(luck)));
}

// The animal that comes with a later star is there, locked.
static std::vector<GiftFan::Gift> AllGifts(const StatueStateInfo& statue) {
    auto gifts = GiftFan::Of(statue.statueType, statue.curStar);
    // A locked animal is added when the present row drops no second one but a later star's does.
    // The break keeps it to one, though several later rows may have it.
    for (const auto& row : ProducerRows::GetStatueInfoList(statue.statueType))
        if (row->star > statue.curStar && row->dropAnimalNum2 > 0 && statue.Row()->dropAnimalNum2 == 0) {
            gifts.push_back({.itemId = ToText(row->animalId2), .isLocked = true});
            break;
        }
    const auto always = GiftFan::Always(statue.statueType);
    // The first of the constant gifts goes to the front and the others to the end: a, b, c around
    // x, y gives a, x, y, b, c.
    for (size_t i = 0; i < always.size(); ++i)
        gifts.insert(i == 0 ? gifts.begin() : gifts.end(), {.itemId = always[i]});
    return gifts;
}

void StatueUpGradeDialog::ShowGifts() {
    constexpr int kAnimalLuck = 1333, kGiftLuck = 1338;
    const auto gifts = AllGifts(*m_stateInfo);
    // The arc is laid out for the whole list, locked gift included, so the count must come from
    // the same list that is shown.
    GiftFan::Show(At<Object>("view/gifts"), gifts, 88, GiftFan::Arc(int(gifts.size()), {284, 174}));
    ShowLuck("view/plate/luck1", kAnimalLuck, StatueStateInfo::AnimalLuck(m_stateInfo->curStar));
    ShowLuck("view/plate/luck2", kGiftLuck, StatueStateInfo::GiftLuck(m_stateInfo->curStar));
}

// What one more star would bring; some bring nothing but luck.
void StatueUpGradeDialog::ShowNext() {
    constexpr int kLuck = 1337;
    constexpr float kApart = 118;
    // At five stars this stays at 5, so the row lookups never ask for a sixth; ShowStars hides the
    // panel then.
    const int next = std::min(m_stateInfo->curStar + 1, StatueStateInfo::kMostStars);
    Object& stars = At<Object>("view/next/stars");
    for (int i = 0; i < stars.ChildCount(); ++i)
        stars.ChildAt(i)->SetActive(i < next);
    const auto news = GiftFan::News(m_stateInfo->statueType, next);
    GiftFan::Show(At<Object>("view/next/news"), news, 88, [count = int(news.size())](int index) {
        // Centres the row around 0: two gifts stand at -59 and 59, three at -118, 0 and 118. The
        // count is captured by value, so the function doesn't depend on the list.
        return Vec3{(float(index) - float(count - 1) / 2) * kApart, 0};
    });
    Object& luck = At<Object>("view/next/luck");
    const std::string text = Replace(Texts::Of(kLuck), "|param1|", ToText(StatueStateInfo::AnimalLuck(next)));
    luck.Get<Label>()->SetText(Replace(text, "|param2|", ToText(StatueStateInfo::GiftLuck(next))));
    // Without news, the line about luck moves up or down to the height where the gifts would have
    // stood.
    if (news.empty())
        luck.SetLocalPosition({luck.LocalPosition().x, 0});
}

// Nobody stays awake: an animal that one gets here lies in the basin, or before the statue, and the friend nods off and starts up.
void StatueUpGradeDialog::ShowSleepers() {
    const std::string& statue = m_stateInfo->itemId;
    // Whether a statue has a basin is told by its "_rests" picture alone. Without one, the plain
    // picture is used and the animal is moved in front of it.
    const bool hasBasin = Pictures::Find("statue/" + statue + "_rests");
    At<Image>("view/house").SetPicture("statue/" + statue + (hasBasin ? "_rests" : ""));
    auto& sleeper = At<Image>("view/sleeper");
    sleeper.SetPicture(Icon(ToText(m_stateInfo->Row()->animalId)));
    if (constexpr Vec3 kBefore{-440, -130}; !hasBasin)
        sleeper.Owner().SetLocalPosition(kBefore);
    auto friendly = ProducerRows::GetStatueAssisedInfo(ToInt(statue));
    // Not every statue needs a friend: without a row the host is left as it is.
    if (!friendly)
        return;
    At<Object>("view/host").Send("BeGlad", ToText(friendly->roleId));
    auto& host = At<Figure>("view/host");
    // Earlier listeners have to go first, or they could start a clip of their own when one ends.
    host.ForgetListeners();
    // No clip loops, so each end starts the next one. The counter lives in the lambda: the friend
    // sleeps four times, starts up, and from then on sleeps three times between starts.
    host.OnClipEnd(this, [&host, nods = 0](const std::string&) mutable { host.Play(0, ++nods % 4 == 0 ? "hit" : "sleep", false); });
    host.Play(0, "sleep", false);
}

Task StatueUpGradeDialog::CountDown() {
    Job rest = StatueStateInfo::JobOf(m_stateInfo);
    // The time left is read anew in each round instead of counted down, so a rest shortened
    // elsewhere shows within a second.
    for (int left = rest.Left(); left > 0; left = rest.Left()) {
        UpdateTimeTf(left);
        co_await Seconds(1);
    }
    CloseAction();
}

void StatueUpGradeDialog::UpdateTimeTf(int leftTime) {
    constexpr int kWakeNow = 1336;
    // The price depends on the time left, so button and question are both rewritten each second
    // and agree with each other.
    std::string cost = ToText(WaitPrice::Of(leftTime));
    At<Label>("view/rest/time").SetText(TimeUtil::FormatTime(leftTime));
    At<Label>("view/rest/ways/payBtn/row/text").SetText(cost);
    At<Image>("view/rest/ways/payBtn/row/icon").SetPicture(WaitPrice::Icon());
    std::string question = Replace(Texts::Of(kWakeNow), "|param1|", cost);
    At<Label>("view/costPanel/desc").SetText(Replace(question, "|icon|", Texts::Sprite(WaitPrice::InCoins() ? ItemIds::coins : ItemIds::gems)));
    // The red button appears from 3600 seconds downwards, and if playInfoCtl also agrees. The pay
    // button then shrinks from 360 to 200 and drops its extra word to make room.
    bool helps = leftTime <= kLastHour && GameData::Instance().playInfoCtl.GetRedWorkByTime(1);
    Owner().Find("view/rest/ways/redBtn")->SetActive(helps);
    constexpr float kAlone = 360, kBeside = 200;
    Object& pay = At<Object>("view/rest/ways/payBtn");
    pay.SetSize({helps ? kBeside : kAlone, pay.Size().y});
    pay.Find("row/now")->SetActive(!helps);
}

void StatueUpGradeDialog::OpenCostPanel() {
    Sounds::Play("popup_open");
    Owner().Find("view/costPanel")->SetActive(true);
}

void StatueUpGradeDialog::CloseCostPanel() { Owner().Find("view/costPanel")->SetActive(false); }

void StatueUpGradeDialog::ClickBtnEvent() {
    if (Closing())
        return;
    // The time left is read at the click, so the price isn't that of the last refresh. The
    // callback runs before the dialog closes, and the check above ignores taps while it is
    // closing.
    WaitPrice::Pay(*this, StatueStateInfo::JobOf(m_stateInfo).Left(), [this] {
        callBackClickEvent();
        CloseAction();
    });
}

void StatueUpGradeDialog::ClickRedBtn() {
    if (!Closing())
        CloseAction(callBackClickRedEvent);
}

void StatueUpGradeDialog::ClickRewardItem() {
    // The count is emptied before anything flies, so a second tap finds 0 and returns. ShowStars
    // then greys the treat.
    int treats = std::exchange(m_stateInfo->rewardNum, 0);
    if (treats == 0)
        return;
    StatueModel::Instance().Save();
    FlyItemToUIShip(Owner().Find("view/treat"), ItemIds::starTreat, treats);
    ShowStars();
}

void StatueUpGradeDialog::ClickHowtoUp() { HowtoUngradeDlg::Explain(m_stateInfo->itemId, HowtoUngradeDlg::InItsDialog); }

void StatueUpGradeDialog::ClickRewardDesc() {
    DialogManager::Open<CreatureUpgradesDialog>("CreatureUpgradesDlg")->UpdatePanel(m_stateInfo);
}

// Animals lead to what each star brings. The second one comes with the third star.
void StatueUpGradeDialog::ClickGift(const std::string& itemId) {
    constexpr int kFromThreeStars = 1334;
    const Rec<StatueInfo> row = m_stateInfo->Row();
    // The second animal counts as present only if this row drops it. Otherwise it falls through to
    // the locked check and gets a tip instead of the upgrades.
    if (itemId == ToText(row->animalId) || (itemId == ToText(row->animalId2) && row->dropAnimalNum2 > 0))
        return ClickRewardDesc();
    // Built by the same function as the fan on screen, so a gift shown as locked is also found
    // locked here. Whatever is left opens its description.
    const auto gifts = AllGifts(*m_stateInfo);
    if (std::ranges::any_of(gifts, [&](const auto& gift) { return gift.isLocked && gift.itemId == itemId; }))
        return UITipsManager::ShowUiTips(Texts::Of(kFromThreeStars), Tone::Locked);
    ClickDescPage(ItemRows::GetItemInfoById(itemId), &Owner());
}
