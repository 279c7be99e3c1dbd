#include "game/life/producers/StatueUpGradeDialog.h"

#include "engine/anim/Tween.h"
#include "engine/core/Strings.h"
#include "engine/draw/Image.h"
#include "engine/sound/Sounds.h"
#include "engine/widgets/Slider.h"
#include "game/core/GameData.h"
#include "game/core/Hooks.h"
#include "game/core/Texts.h"
#include "game/core/TimeUtil.h"
#include "game/core/rows/DropRows.h"
#include "game/core/rows/ItemRows.h"
#include "game/life/producers/CreatureUpgradesDialog.h"
#include "game/life/producers/HowtoUngradeDlg.h"
#include "game/ui/AnimalCell.h"
#include "game/ui/WaitPrice.h"

COMPONENT(StatueUpGradeDialog, BaseDialog, OpenCostPanel, CloseCostPanel, ClickBtnEvent, ClickRedBtn, ClickRewardItem,
          ClickHowtoUp, ClickRewardDesc, ClickSecondAnimal);

constexpr int kLastHour = 3600;
constexpr const char* kTreat = "2014";

static std::string Icon(const std::string& itemId) { return ItemRows::IconOf(itemId); }

void StatueUpGradeDialog::InitUI() {
    if (!m_stateInfo)
        return CloseAction();
    Rec<ItemInfo> item = ItemRows::GetItemInfoById(m_stateInfo->itemId);
    TextAt("view/caitiao/title")->SetText(Texts::Of(ToInt(item->itemName)));
    Owner().Find("view/house")->Get<Image>()->SetPicture("producer/" + m_stateInfo->itemId);
    ShowStars();
    ShowGifts();
    if (m_stateInfo->curStar < StatueStateInfo::kMostStars)
        ShowFood();
    Start(CountDown());
}

// Something of its family goes into it, again and again.
void StatueUpGradeDialog::ShowFood() {
    constexpr size_t kFourth = 3;
    auto family = ItemRows::GetItemInfoListByType(
        ItemRows::GetItemInfoById(m_stateInfo->itemId)->itemType);
    Object* food = Owner().Find("view/guid");
    food->SetActive(family.size() > kFourth);
    if (family.size() <= kFourth)
        return;
    food->Get<Image>()->SetPicture(Icon(family[kFourth]->itemId));
    Sequence fed = Sequence::On(food);
    fed.Append(MoveLocal(food, {-258, 60}, 0.8f).SetEase(Ease::InOutSine)).Append(ScaleTo(food, 0, 0.2f));
    fed.Append(PunchScale(Owner().Find("view/house"), 0.1f, 0.4f)).Wait(0.9f).SetLoops(-1);
}

void StatueUpGradeDialog::ShowStars() {
    constexpr int kExperience = 1053;
    const StatueStateInfo& statue = *m_stateInfo;
    Object* stars = Owner().Find("view/stars");
    for (int i = 0; i < stars->ChildCount(); ++i)
        stars->ChildAt(i)->Find("full")->SetActive(i < statue.curStar);
    bool full = statue.curStar >= StatueStateInfo::kMostStars;
    int needed = full ? StatueStateInfo::kOverflow : statue.Row()->needExp;
    TextAt("view/bar/text")->SetText(Texts::Of(kExperience) + " " + ToText(statue.curExp) + "/" + ToText(needed));
    Owner().Find("view/bar")->Get<Slider>()->SetValue(float(statue.curExp) / float(needed));
    Object* treat = Owner().Find("view/treat");
    treat->SetActive(full);
    treat->Find("redPoint")->SetActive(statue.rewardNum > 0);
    treat->Find("num")->Get<Label>()->SetText("×" + ToText(std::min(99, statue.rewardNum)));
}

void StatueUpGradeDialog::ShowLuck(const char* path, int text, int luck) {
    TextAt(path)->SetText(Replace(Texts::Of(text), "|param1|", ToText(luck)));
}

void StatueUpGradeDialog::ShowGifts() {
    constexpr int kAnimalLuck = 1333, kGiftLuck = 1338;
    Rec<StatueInfo> row = m_stateInfo->Row();
    Object* model = Owner().Find("view/drops/icon");
    for (const std::string& id : DropRows::DropRandomItemList(row->dropId)) {
        Object* icon = model->Copy(model->Parent());
        icon->SetActive(true);
        icon->Get<Image>()->SetPicture(Icon(id));
    }
    AnimalCell::Show(*Owner().Find("view/animal1"), row->animalId, row->dropAniamlNum);
    AnimalCell::Show(*Owner().Find("view/animal2"), row->animalId2, row->dropAnimalNum2);
    ShowLuck("view/luck1", kAnimalLuck, StatueStateInfo::AnimalLuck(m_stateInfo->curStar));
    ShowLuck("view/luck2", kGiftLuck, StatueStateInfo::GiftLuck(m_stateInfo->curStar));
}

Task StatueUpGradeDialog::CountDown() {
    Job rest = StatueStateInfo::JobOf(m_stateInfo);
    for (int left = rest.Left(); left > 0; left = rest.Left()) {
        UpdateTimeTf(left);
        co_await Seconds(1);
    }
    CloseAction();
}

void StatueUpGradeDialog::UpdateTimeTf(int leftTime) {
    constexpr int kWakeNow = 1336;
    std::string cost = ToText(WaitPrice::Of(leftTime));
    TextAt("view/time")->SetText(TimeUtil::FormatTime(leftTime));
    TextAt("view/ways/payBtn/row/text")->SetText(cost);
    Owner().Find("view/ways/payBtn/row/icon")->Get<Image>()->SetPicture(WaitPrice::Icon());
    std::string question = Replace(Texts::Of(kWakeNow), "|param1|", cost);
    TextAt("view/costPanel/desc")->SetText(Replace(question, "|icon|", Texts::Sprite(WaitPrice::InCoins() ? "2015" : "2075")));
    bool helps = leftTime <= kLastHour && GameData::Instance().playInfoCtl.GetRedWorkByTime(1);
    Owner().Find("view/ways/redBtn")->SetActive(helps);
}

void StatueUpGradeDialog::OpenCostPanel() {
    Sounds::Play("popup_open");
    Owner().Find("view/costPanel")->SetActive(true);
}

void StatueUpGradeDialog::CloseCostPanel() { Owner().Find("view/costPanel")->SetActive(false); }

void StatueUpGradeDialog::ClickBtnEvent() {
    if (Closing())
        return;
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
    int treats = std::exchange(m_stateInfo->rewardNum, 0);
    if (treats == 0)
        return;
    StatueModel::Instance().Save();
    FlyItemToUIShip(Owner().Find("view/treat"), kTreat, treats);
    ShowStars();
}

void StatueUpGradeDialog::ClickHowtoUp() { HowtoUngradeDlg::Explain(m_stateInfo->itemId, HowtoUngradeDlg::InItsDialog); }

void StatueUpGradeDialog::ClickRewardDesc() {
    if (auto stars = DialogManager::Open<CreatureUpgradesDialog>("CreatureUpgradesDlg"))
        stars->UpdatePanel(m_stateInfo);
}

// The second one comes with the third star.
void StatueUpGradeDialog::ClickSecondAnimal() {
    constexpr int kFromThreeStars = 1334;
    if (m_stateInfo->Row()->dropAnimalNum2 > 0)
        ClickRewardDesc();
    else
        Hooks::showTip(kFromThreeStars);
}
