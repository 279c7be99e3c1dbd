/*
 * Shows the picture books of the islands and the red points that tell of gifts in them.
 * IsolaAtlasPanel groups its entries into families, scrolls to the first gift and shows one entry
 * and the progress towards the prize; ActivityAtlasDlg adds three tabs, which feed other rows into
 * UpdatePanel. LandActivityAtlas lists the islands visited, and a tap on one opens its book.
 * IslandFinds decides what has been met and what waits, and the buttons and island pages listen to
 * UPDATEATLASREWARDEVENT while shown to follow it.
 */
#include "game/maps/island/IslandBook.h"

#include <algorithm>

#include "engine/core/Strings.h"
#include "engine/draw/Image.h"
#include "engine/sound/Sounds.h"
#include "engine/widgets/Slider.h"
#include "engine/widgets/Toggle.h"
#include "game/core/EventManager.h"
#include "game/core/Texts.h"
#include "game/core/rows/BookRows.h"
#include "game/core/rows/ItemRows.h"
#include "game/life/book/TuJIanItem.h"
#include "game/life/book/TuJianDialog.h"
#include "game/maps/island/IslandFinds.h"
#include "game/maps/island/IslandPrize.h"
#include "game/maps/island/IslandView.h"
#include "game/maps/island/IsolaDataCtl.h"
#include "game/ui/Countdown.h"

COMPONENT(IsolaAtlasPanel, PictureBook);

static IsolaDataCtl& Data() { return IsolaDataCtl::Instance(); }

static const bool s_entries = [] {
    TuJIanItem::otherBooks.Add([](const std::string& id) { return IslandFinds::GetHasReward(ToInt(id)); });
    TuJIanItem::takeFromOtherBook.Add([](const std::string& id) {
        // The answer is kept before the gift is taken, because LandHaseReward may say something
        // else afterwards, and the caller is told whether there was one.
        bool waits = IslandFinds::LandHaseReward(ToInt(id));
        if (waits)
            IslandFinds::AddItemGetReward(ToInt(id));
        return waits;
    });
    TuJianDialog::waitsInOtherBook.Add([] { return IslandFinds::LandItemAllGet(); });
    return true;
}();

// 1 is a gift that waits. Show takes any value above 0 as met, so an entry can be met without
// having a gift.
static bool Waits(const Rec<TuJianInfo>& entry) { return IslandFinds::GetHasReward(ToInt(entry->itemId)) == 1; }

void IsolaAtlasPanel::Open(int island) {
    DialogManager::Open<IsolaAtlasPanel>("IsolaAtlasPanel")->activityId = island;
}

void IsolaAtlasPanel::InitUI() {
    auto island = Data().Island();
    if (!activityId && island)
        activityId = island->activityId;
    m_list->kind = [](int) { return "cell"; };
    m_list->length = [this](int row) { return TuJianTypeItem::HeightOf(m_families.at(size_t(row))); };
    m_list->fill = [this](int row, Object& cell) { cell.Get<TuJianTypeItem>()->UpdateTypeItem(m_families.at(size_t(row)), row); };
    At<Label>("view/heading/caitiao/title").SetText(Texts::Of(NameOf(activityId)));
    // The countdown runs only in the book of the island that is on now; opened at 1000 with a
    // gameTime of 500, it runs until 1500.
    bool isOn = island && island->activityId == activityId && island->gameTime > 0;
    At<Object>("view/page/prize/time").SetActive(isOn);
    if (isOn)
        At<Countdown>("view/page/prize/time").Until(island->openTime + island->gameTime);
    UpdatePanel(IslandFinds::GetTuJianList(activityId));
}

// It opens where a gift waits.
void IsolaAtlasPanel::UpdatePanel(const Rows& rows) {
    // Comes before SetCount, since the list's callbacks read m_families by row, and at() throws
    // for a row beyond its end.
    m_families = BookRows::GetTuJianTypeList(rows);
    m_list->SetCount(int(m_families.size()));
    auto gift = std::ranges::find_if(m_families, [](const auto& family) { return std::ranges::any_of(family, Waits); });
    // The position in m_families is the row: a gift in the third family gives 2; none gives 0, the
    // top.
    m_list->ScrollTo(gift == m_families.end() ? 0 : int(gift - m_families.begin()));
    // front() needs at least one row; with none, the entry shown before stays.
    if (!rows.empty()) {
        auto shown = std::ranges::find_if(rows, Waits);
        Show(shown == rows.end() ? rows.front() : *shown);
    }
    ShowProgress();
}

void IsolaAtlasPanel::Show(const Rec<TuJianInfo>& entry) {
    constexpr int kNobodyKnows = 0;
    bool met = IslandFinds::GetHasReward(ToInt(entry->itemId)) > 0;
    auto item = ItemRows::GetItemInfoById(entry->itemId);
    Image& picture = At<Image>("view/page/scene/icon");
    picture.SetPicture(ItemRows::IconOf(entry->itemId));
    picture.SetFlat(Color(0xE2, 0xC9, 0x9C), met ? 0 : 1);
    At<Object>("view/page/scene/unknown").SetActive(!met);
    // An entry that is met but has no item row gets the text for the unknown ones, too.
    At<Label>("view/page/name").SetText(Texts::Of(met && item ? ToInt(item->itemName) : kNobodyKnows));
}

void IsolaAtlasPanel::ShowProgress() {
    const IslandPrize prize(activityId);
    Image& picture = At<Image>("view/page/prize/zsp");
    picture.SetPicture(prize.picture);
    picture.Fit();
    At<Slider>("view/page/prize/bar").SetValue(float(prize.Percent()) / 100);
    At<Label>("view/page/prize/bar/text").SetText(ToText(prize.Percent()) + "%");
    At<Object>("view/page/prize/check").SetActive(prize.isOwned);
}

// On the island, what all islands have in common stands on pages of its own.
namespace {
class ActivityAtlasDlg : public IsolaAtlasPanel {
public:
    void InitUI() override;
    void OnValueChanged(int tab);
    void UpdateRedPoint() override;

private:
    static constexpr int kTabs = 3;
    Rows GetTuJianInfoBuyTypeAndId(int type) const;
    Object* Tab(int type) const { return Owner().Find("view/tabs")->ChildAt(type - 1); }
    // 0 is no tab, so the first OnValueChanged gets past its test and fills the list.
    int m_tab = 0;
};
}
COMPONENT(ActivityAtlasDlg, IsolaAtlasPanel, OnValueChanged);

IsolaAtlasPanel::Rows ActivityAtlasDlg::GetTuJianInfoBuyTypeAndId(int type) const {
    return IsolaExcelData::activityAtlasList.All([=, this](const TuJianInfo& row) {
        // type is the tab's number. The third tab takes its rows whatever their activityId, the
        // first two only those of this book's island.
        return row.bigType == type && (type == kTabs || row.activityId == activityId);
    });
}

void ActivityAtlasDlg::InitUI() {
    // Goes first, as it settles activityId, by which the tabs are filled; UpdateRedPoint then has
    // to set the red points before the loop reads them.
    IsolaAtlasPanel::InitUI();
    UpdateRedPoint();
    int first = 1;
    // Runs downwards so that the lowest tab with a gift wins: red points on 2 and 3 give 2. With
    // none it stays at 1.
    for (int tab = kTabs; tab >= 1; --tab) {
        Tab(tab)->SetActive(!GetTuJianInfoBuyTypeAndId(tab).empty());
        if (Tab(tab)->Find("red")->Active())
            first = tab;
    }
    Tab(first)->Get<Toggle>()->SetOn(true);
}

void ActivityAtlasDlg::UpdateRedPoint() {
    ShowProgress();
    for (int tab = 1; tab <= kTabs; ++tab)
        Tab(tab)->Find("red")->SetActive(std::ranges::any_of(GetTuJianInfoBuyTypeAndId(tab), Waits));
}

void ActivityAtlasDlg::OnValueChanged(int tab) {
    if (tab == m_tab)
        return;
    m_tab = tab;
    Sounds::Play("window_qieye");
    UpdatePanel(GetTuJianInfoBuyTypeAndId(tab));
}

// On the display of the island; its red point tells that a gift waits.
namespace {
class IslandBookBtn : public Component {
public:
    void OnShow() override {
        EventManager::addEventListener(EventType::UPDATEATLASREWARDEVENT, {this, &IslandBookBtn::OnUpdateAtlasRewardEvent});
        // Catches up with what happened while the button was hidden and heard no events.
        UpdateView();
    }
    void OnHide() override {
        EventManager::removeEventListener(EventType::UPDATEATLASREWARDEVENT, {this, &IslandBookBtn::OnUpdateAtlasRewardEvent});
    }
    void ClickBook() { DialogManager::Open("ActivityAtlasDlg"); }

private:
    void OnUpdateAtlasRewardEvent(const EventData&) { UpdateView(); }
    void UpdateView() {
        auto island = Data().Island();
        Owner().Find("redPoint")->SetActive(IsolaExcelData::activityAtlasList.First([&](const TuJianInfo& row) {
            // Rows with activityId 0 belong to all islands, so they count even without a current
            // one.
            return (!row.activityId || (island && row.activityId == island->activityId)) && IslandFinds::GetHasReward(ToInt(row.itemId)) == 1;
        }) != nullptr);
    }
};
}
COMPONENT(IslandBookBtn, Component, ClickBook);

// All islands on which the player has been
namespace {
class LandActivityAtlas : public BaseDialog {
public:
    void InitUI() override;
};
class IslandPage : public Component {
public:
    void OnShow() override { Hear(true); }
    void OnHide() override { Hear(false); }
    void UpdateItem(int island);
    void ClickItemEvent() { IsolaAtlasPanel::Open(m_island); }

private:
    void Hear(bool on) { EventManager::Hear(on, this, {{EventType::UPDATEATLASREWARDEVENT, &IslandPage::OnNews}}); }
    void OnNews(const EventData&) {
        // News may come before UpdateItem has given the page an island.
        if (m_island)
            UpdateItem(m_island);
    }

    int m_island = 0;
};
// In the main map's book
class IslandsBtn : public Component {
public:
    void OnShow() override {
        Owner().SetActive(!Data().isolaStateInfo->openActivityIds.empty());
        ShowRedPoint();
        Hear(true);
    }
    void OnHide() override { Hear(false); }
    void ClickIslands() { DialogManager::Open("LandActivityAtlas"); }

private:
    void Hear(bool on) { EventManager::Hear(on, this, {{EventType::UPDATEATLASREWARDEVENT, &IslandsBtn::OnNews}}); }
    void OnNews(const EventData&) { ShowRedPoint(); }
    void ShowRedPoint() { Owner().Find("view/red")->SetActive(IslandFinds::LandItemAllGet()); }
};
}
COMPONENT(IslandsBtn, Component, ClickIslands);
COMPONENT(LandActivityAtlas, BaseDialog);
COMPONENT(IslandPage, Component, ClickItemEvent);

void LandActivityAtlas::InitUI() {
    auto& list = At<RecyclingList>("view/islands");
    list.fill = [](int index, Object& cell) {
        cell.Get<IslandPage>()->UpdateItem(Data().isolaStateInfo->openActivityIds.at(size_t(index)));
    };
    list.SetCount(int(Data().isolaStateInfo->openActivityIds.size()));
}

void IslandPage::UpdateItem(int island) {
    m_island = island;
    auto book = IslandFinds::GetTuJianList(island);
    // At least 1, so an empty book gives 0 percent instead of a division by zero, and doesn't pass
    // as complete, since 0 found is not 1.
    int found = IslandFinds::GetTuJianComplete(book), all = std::max(1, int(book.size()));
    if (auto look = IslandView::LookOf(island)) {
        // Both texts need at least three colours with spaces between them. The horizon takes
        // sea[1], with which the sea's gradient begins, so the two share one colour where they
        // meet.
        auto sky = Split(look->sky, ' '), sea = Split(look->sea, ' ');
        At<Image>("sky").SetGradient(Color::Hex(sky[0]), Color::Hex(sky[2]));
        At<Image>("horizon").SetTint(Color::Hex(sea[1]));
        At<Image>("sea").SetGradient(Color::Hex(sea[1]), Color::Hex(sea[2]));
        At<Image>("activityImg").SetPicture("isle/small_" + look->theme);
    }
    At<Image>("emblem").SetPicture(IslandView::EmblemOf(island));
    constexpr float kPale = 0.45f;
    for (const char* part : {"activityImg", "emblem"})
        At<Image>(part).SetLook(found ? Look::Normal : Look::Grey);
    for (const char* part : {"sky", "sea", "horizon"})
        Owner().Find(part)->SetAlpha(found ? 1 : kPale);
    At<Label>("name").SetText(Texts::Of(IsolaAtlasPanel::NameOf(island)));
    At<Slider>("barbg").SetValue(float(found) / float(all));
    // Rounded down: 199 of 200 gives 99, and 100 appears only when all are found.
    At<Label>("barbg/text").SetText(ToText(found * 100 / all) + "%");
    Owner().Find("complete")->SetActive(found == all);
    Owner().Find("red")->SetActive(std::ranges::any_of(book, Waits));
}
