// What players are told about the homes of the zoo's families, before and after somebody lives there

#include "engine/core/Clock.h"
#include "engine/core/Lists.h"
#include "engine/core/Strings.h"
#include "engine/draw/Image.h"
#include "engine/widgets/FillRow.h"
#include "engine/widgets/Slider.h"
#include "game/core/GameModelManager.h"
#include "game/core/Texts.h"
#include "game/core/rows/ZooRoomConfig.h"
#include "game/core/rows/ZooZooInfo.h"
#include "game/maps/zoo/BasePanel.h"
#include "game/maps/zoo/RoleData.h"
#include "game/maps/zoo/ZooRoomItem.h"
#include "game/ui/AnimalCell.h"
#include "game/ui/CdDialog.h"
#include "game/ui/Countdown.h"
#include "game/ui/WaitPrice.h"

// An id without a row gives an empty name, so callers can put the result into a text without
// testing it. The row's AnimalId is the number of a text.
static std::string NameOf(const std::string& animalId) {
    auto animal = GameModelManager::Instance().ZooZooInfo().Get(ToInt(animalId));
    return animal ? Texts::Of(animal->AnimalId) : "";
}

namespace {
// Who has to grow up before a home opens, and what it is good for
class ZooHabitatPanel : public BasePanel {
public:
    void InitUI() override;

    // InitUI reads this, so the opener's pass function has to set it first; the same holds for
    // house and room in the panels below.
    int type = 0;

private:
};

// How long the next present still takes. It can be paid for: that is asked once more, since whoever has just taken a present may
// tap on.
class ZooQixiDiPanel : public BasePanel {
public:
    void InitUI() override;
    void ClickBuyBtn();
    void ClickDescBtn() { BasePanel::Open("ZoomHabitatLevelPanel", house->Room()); }

    Ref<ZooRoomItem> house;

private:
    Task ShowPrice();
    // Set while the question is open. ShowPrice keeps its time current, and ClickBuyBtn refuses a
    // second question because of it.
    Ref<CdDialog> m_question;
};

// Another of its animals has to grow up to make a house better.
class ZooHabitatLevelPanel : public BasePanel {
public:
    void InitUI() override;

    Rec<ZooRoomInfo> room;
};
}
COMPONENT(ZooHabitatPanel, BasePanel);
COMPONENT(ZooQixiDiPanel, BasePanel, ClickBuyBtn, ClickDescBtn);
COMPONENT(ZooHabitatLevelPanel, BasePanel);

// The registrations are chained with &&, so each is made only if the one before gave true. The
// type that pass asks of the value must be the one that the caller of Open hands over.
static const bool s_openers =
    DialogManager::Add("ZooHabitatPanel", {
        .layout = "ZooHabitatPanel", .again = DialogManager::Again::Nothing, .sound = "popup_tabs",
        .pass = [](Object& dialog, const Value& type) { dialog.Get<ZooHabitatPanel>()->type = type.To<int>(); }}) &&
    DialogManager::Add("ZooQiDiPanel", {
        .layout = "ZooQiDiPanel", .again = DialogManager::Again::Nothing, .sound = "popup_tabs",
        .pass = [](Object& dialog, const Value& house) { dialog.Get<ZooQixiDiPanel>()->house = house.To<Ref<ZooRoomItem>>(); }}) &&
    DialogManager::Add("ZoomHabitatLevelPanel", {
        .layout = "ZoomHabitatLevelPanel", .again = DialogManager::Again::Nothing, .sound = "popup_tabs",
        .pass = [](Object& dialog, const Value& room) { dialog.Get<ZooHabitatLevelPanel>()->room = room.To<Rec<ZooRoomInfo>>(); }});

static std::string HomeOf(const std::string& family) {
    constexpr int kHomeOf = 1601;
    return Replace(Texts::Of(kHomeOf), "|typeName|", family);
}

void ZooHabitatPanel::InitUI() {
    constexpr int kOpens = 1602, kBringHome = 1607;
    auto& tables = GameModelManager::Instance();
    // Takes the first animal of this type that has a room configuration. That is the grown one of
    // the family, and its id leads to the home as well as to the chain of younger ones.
    auto grown = First(tables.GetZooInfoList(), [&](const auto& row) {
        return row->type == type && tables.GetZooRoomConfig(ToText(row->itemId));
    });
    if (!grown)
        return CloseAction();
    auto home = tables.GetZooRoomConfig(ToText(grown->itemId));
    std::string family = NameOf(home->activeId);
    At<Label>("view/caitiao/title").SetText(HomeOf(family));
    At<Label>("view/text").SetText(Replace(Texts::Of(kOpens), "|typeName|", family));
    At<Label>("view/animal/text").SetText(Replace(Texts::Of(kBringHome), "|typeName|", family));
    At<Image>("view/animal/icon").SetPicture(tables.IconOf(home->activeId));
    At<Image>("view/house/icon").SetPicture(tables.IconOf(home->itemId));
    At<Image>("view/present/icon").SetPicture(tables.IconOf(home->rewardId));
    FillRow(At<Object>("view/family"), tables.GetComposeChain(ToText(grown->itemId)), [](Object& cell, const auto& id) {
        // The handbook holds 1 for met with coins waiting and 2 for coins taken, so anything above
        // 0 counts as known.
        AnimalCell::Show(cell, ToInt(id), RoleData::Instance().GetHandbookInfo(id) > 0);
        cell.Find("num")->SetActive(false);
    });
}

void ZooQixiDiPanel::InitUI() {
    // Everything below dereferences the room, so a house that has gone or has no room yet must end
    // here.
    if (!house || !house->Room())
        return CloseAction();
    ZooRoomInfo& room = *house->Room();
    auto& tables = GameModelManager::Instance();
    At<Label>("view/caitiao/title").SetText(HomeOf(NameOf(room.activeId)));
    At<Image>("view/icon").SetPicture(tables.IconOf(room.itemId));
    At<Image>("view/animal").SetPicture(tables.IconOf(room.activeId));
    At<Image>("view/present").SetPicture(tables.IconOf(room.rewardId));
    At<Label>("view/present/num").SetText("x" + ToText(house->Gold()));
    At<Label>("view/level").SetText(Texts::Of(Texts::level) + ToText(room.level) + "/" + ToText(ZooRoomInfo::kLastLevel));
    // Without the cast whole numbers would be divided, and the bar would stay at 0 until the last
    // level.
    At<Slider>("view/bar").SetValue(float(room.level) / ZooRoomInfo::kLastLevel);
    // The level is read as hours saved: level 3 shows "-3h".
    At<Label>("view/bar/text").SetText("-" + ToText(room.level) + "h");
    At<Countdown>("view/time").Until(Clock::Now() + room.GetLeftTime(), [this] { CloseAction(); });
    Start(ShowPrice());
}

// The last moments are a present.
Task ZooQixiDiPanel::ShowPrice() {
    // Runs once a second, so the price on the button falls with the time left, and an open
    // question is given the same time. It ends when the house is gone.
    while (house) {
        const int left = house->Room()->GetLeftTime(), price = WaitPrice::Of(left);
        if (m_question)
            m_question->UpdateLeftTime(left);
        // A price of 0 shows the word for free and hides the currency icon.
        At<Label>("view/buyBtn/row/text").SetText(price > 0 ? ToText(price) : Texts::Of(Texts::free));
        At<Image>("view/buyBtn/row/icon").SetPicture(WaitPrice::Icon());
        At<Object>("view/buyBtn/row/icon").SetActive(price > 0);
        co_await Seconds(1);
    }
}

void ZooQixiDiPanel::ClickBuyBtn() {
    // A tap does nothing while the panel closes, after the house has gone, or while the question
    // is already open.
    if (Closing() || !house || m_question)
        return;
    // The one ending for all ways through this method: free, paid directly or paid after the
    // question.
    auto isReady = [this] {
        house->EndRest();
        CloseAction();
    };
    // Read anew, because the price on the button may be up to a second old.
    const int left = house->Room()->GetLeftTime();
    if (WaitPrice::Of(left) == 0)
        return isReady();
    // Whoever can't afford it skips the question and goes straight to WaitPrice::Pay, which is
    // given the same ending.
    if (!WaitPrice::CanPay(left))
        return WaitPrice::Pay(*this, left, isReady);
    m_question = DialogManager::Open<CdDialog>("CdDialog");
    // The question can outlive the panel, so the test holds a reference that it can check instead
    // of a bare this. It lasts as long as panel and house are there and the panel itself lasts.
    m_question->LastsWhile([self = Ref<ZooQixiDiPanel>(this)] { return self && self->house && self->Lasts(); });
    m_question->HideStopBtn();
    m_question->ShowWork(GameModelManager::Instance().IconOf(house->Room()->activeId));
    m_question->ShowStars(house->Gold());
    m_question->At<Image>("view/stars/row/icon").SetPicture(GameModelManager::Instance().IconOf(house->Room()->rewardId));
    // Filled in at once, since ShowPrice would do so only at its next round, up to a second later.
    m_question->UpdateLeftTime(left);
    m_question->callBackJiaSu = isReady;
}

void ZooHabitatLevelPanel::InitUI() {
    constexpr int kGrows = 1614;
    if (!room)
        return CloseAction();
    auto& tables = GameModelManager::Instance();
    // Relies on neighbouring ids within a family: for a grown animal 1204 the three cells to be
    // merged show 1203.
    std::string younger = ToText(ToInt(room->activeId) - 1);
    for (const char* cell : {"one", "two", "three"})
        At<Image>("view/merge/" + std::string(cell) + "/icon").SetPicture(tables.IconOf(younger));
    At<Image>("view/merge/grown/icon").SetPicture(tables.IconOf(room->activeId));
    At<Image>("view/merge/house").SetPicture(tables.IconOf(room->itemId));
    At<Label>("view/text").SetText(Replace(Texts::Of(kGrows), "|param1|", NameOf(room->activeId)));
}
