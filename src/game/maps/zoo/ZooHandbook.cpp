// The zoo's handbook: all animals, chests, decorations and odds and ends that the player has met, with coins for each first meeting

#include <algorithm>

#include "engine/core/Strings.h"
#include "engine/draw/Image.h"
#include "engine/sound/Sounds.h"
#include "engine/widgets/RecyclingList.h"
#include "engine/widgets/Slider.h"
#include "engine/widgets/Toggle.h"
#include "game/core/EventManager.h"
#include "game/core/GameModelManager.h"
#include "game/core/Texts.h"
#include "game/core/rows/ZooHandbook.h"
#include "game/life/book/TuJIanItem.h"
#include "game/life/book/TuJianDialog.h"
#include "game/maps/zoo/RoleData.h"

static RoleData& Zoo() { return RoleData::Instance(); }

using Families = GameModelManager::Groups<TuJianInfo>;

// A header begins with the family's name; after the colon its members speak.
static std::pair<std::string, std::string> NameAndLine(int text) {
    std::string header = Texts::Of(text);
    for (const char* colon : {"：", " : ", ": "})
        if (size_t at = header.find(colon); at != std::string::npos)
            return {header.substr(0, at), header.substr(at + std::string(colon).size())};
    return {header, ""};
}

// Turns a row of the zoo's table into the entry type of the shared picture book, so that its cells
// can show zoo animals too.
static Rec<TuJianInfo> EntryOf(const ZooHandbook& row) {
    constexpr int kElsewhere = -1;  // the main map's first families are its friends
    auto [name, line] = NameAndLine(row.descId);
    return std::make_shared<TuJianInfo>(TuJianInfo{.bigType = row.bigType, .type = row.type, .paixu = row.paixu, .coinReward = row.coinReward,
                                                   .itemId = row.itemId, .bigName = name, .desc = line, .activityId = kElsewhere});
}

// Tabs count from 1 and the groups of the table from 0. The entries are built anew on each call;
// at() throws for a tab without a group.
static Families FamiliesOf(int tab) {
    Families families;
    for (const auto& group : GameModelManager::Instance().ZooHandbook().at(size_t(tab) - 1)) {
        auto& family = families.emplace_back();
        for (const auto& row : group)
            family.push_back(EntryOf(*row));
    }
    return families;
}

// Hooks the zoo's records into the shared book at start-up: one function tells the state of an id,
// the other takes its gift.
static const bool s_entries = [] {
    TuJIanItem::otherBooks.Add([](const std::string& id) { return Zoo().GetHandbookInfo(id); });
    TuJIanItem::takeFromOtherBook.Add([](const std::string& id) {
        // 1 means met with coins waiting, 2 means taken. The first call changes 1 to 2, saves and
        // gives true; a second finds 2 and gives false, so the coins aren't granted twice.
        bool waits = Zoo().GetHandbookInfo(id) == 1;
        if (waits) {
            Zoo().SetHandbookInfo(id, 2, {});
            RoleData::SaveRoleData();
        }
        return waits;
    });
    return true;
}();

// Asks the same LookOf as the entries do, with nothing but the id filled in, so the red points of
// the tabs agree with them.
static bool Waits(const ZooHandbook& row) { return TuJIanItem::LookOf({.itemId = row.itemId}) == TuJIanItem::GiftWaits; }

namespace {
class ZooHandbookPanel : public PictureBook {
public:
    void InitUI() override;
    void OnValueChanged(int tab);
    void Show(const Rec<TuJianInfo>& entry) override;
    void UpdateRedPoint() override;

private:
    Object* Tab(int tab) const { return Owner().Find("view/tabs")->ChildAt(tab - 1); }
    int Tabs() const { return Owner().Find("view/tabs")->ChildCount(); }
    void ShowFamily(const TuJianInfo& entry);

    // The families of the open tab. The callbacks of the list read them by row, so they must be
    // replaced before the list gets its new count.
    Families m_families;
    // No tab has the number 0, so the first choice is never mistaken for a repeated one.
    int m_tab = 0;
    Ref<RecyclingList> m_list = Child("view/families");
};

// On the zoo's display; its red point tells that coins wait.
class ZooHandbookBtn : public Component {
public:
    void OnShow() override {
        // It listens only while shown, so the view is renewed right after, to catch up with what
        // happened meanwhile.
        Hear(true);
        UpdateView();
    }
    void OnHide() override { Hear(false); }
    // Asked after every merge: few meetings are new.
    void UpdateView() {
        // Ids that were met but have no entry in the zoo's handbook are passed over, as no page
        // could give their coins.
        Owner().Find("redPoint")->SetActive(std::ranges::any_of(Zoo()._handbookInfo, [](const auto& met) {
            return met.second == 1 && GameModelManager::Instance().GetZooHandBookByItemId(met.first);
        }));
    }

private:
    // Adding and removing share one list, so both always name the same events.
    void Hear(bool on) {
        EventManager::Hear(on, this, {{EventType::ZOOTEXTCHANGE, &ZooHandbookBtn::OnNews},
                                      {EventType::ACTIVITYITEMEVENT, &ZooHandbookBtn::OnNews}});
    }
    void OnNews(const EventData&) { UpdateView(); }
};
}
COMPONENT(ZooHandbookPanel, PictureBook, OnValueChanged);
COMPONENT(ZooHandbookBtn, Component, UpdateView);

static const bool s_opener = DialogManager::Add("ZooHandbookPanel", {
    .layout = "ZooHandbookPanel", .again = DialogManager::Again::Nothing, .sound = "popup_tabs"});

void ZooHandbookPanel::InitUI() {
    // The callbacks have to be in place before a tab is switched on at the end, because
    // OnValueChanged fills the list through them.
    m_list->kind = [](int) { return "cell"; };
    m_list->length = [this](int row) { return TuJianTypeItem::HeightOf(m_families.at(size_t(row))); };
    m_list->fill = [this](int row, Object& cell) { cell.Get<TuJianTypeItem>()->UpdateTypeItem(m_families.at(size_t(row)), row); };
    // Has to come before the search below, which reads the red points it sets.
    UpdateRedPoint();
    int first = 1;
    // Stops at the first tab with a red point. With four tabs and none red it ends at 5, and tab 1
    // is opened instead.
    while (first <= Tabs() && !Tab(first)->Find("red")->Active())
        ++first;
    Tab(first > Tabs() ? 1 : first)->Get<Toggle>()->SetOn(true);
}

void ZooHandbookPanel::UpdateRedPoint() {
    const auto& book = GameModelManager::Instance().ZooHandbook();
    for (int tab = 1; tab <= Tabs(); ++tab)
        Tab(tab)->Find("red")->SetActive(std::ranges::any_of(book.at(size_t(tab) - 1), [](const auto& group) {
            return std::ranges::any_of(group, [](const auto& row) { return Waits(*row); });
        }));
    // Lets the button on the display renew its own red point, for example after the last gift has
    // been taken.
    EventManager::dispatchEvent(EventType::ZOOTEXTCHANGE);
}

static bool GiftWaits(const Rec<TuJianInfo>& entry) { return TuJIanItem::LookOf(*entry) == TuJIanItem::GiftWaits; }

// It opens where a gift waits.
void ZooHandbookPanel::OnValueChanged(int tab) {
    if (tab == m_tab)
        return;
    m_tab = tab;
    Sounds::Play("window_qieye");
    m_families = FamiliesOf(tab);
    m_list->SetCount(int(m_families.size()));
    auto family = std::ranges::find_if(m_families, [](const auto& entries) { return std::ranges::any_of(entries, GiftWaits); });
    // With no gift waiting the first family is shown. The tab must have at least one family with
    // an entry, since both are dereferenced below.
    if (family == m_families.end())
        family = m_families.begin();
    m_list->ScrollTo(int(family - m_families.begin()));
    auto gift = std::ranges::find_if(*family, GiftWaits);
    Show(gift == family->end() ? family->front() : *gift);
}

// An animal not yet met appears as a flat shape in one colour, with the unknown mark over it and
// text 0 for its name.
void ZooHandbookPanel::Show(const Rec<TuJianInfo>& entry) {
    constexpr int kNobodyKnows = 0;
    bool met = TuJIanItem::LookOf(*entry) != TuJIanItem::NotMet;
    auto& tables = GameModelManager::Instance();
    auto item = tables.GetItemInfoById(entry->itemId);
    Image& picture = At<Image>("view/page/scene/icon");
    picture.SetPicture(tables.IconOf(entry->itemId));
    picture.SetFlat(Color(0xE2, 0xC9, 0x9C), met ? 0 : 1);
    At<Object>("view/page/scene/unknown").SetActive(!met);
    At<Label>("view/page/name").SetText(Texts::Of(met && item ? ToInt(item->itemName) : kNobodyKnows));
    ShowFamily(*entry);
}

void ZooHandbookPanel::ShowFamily(const TuJianInfo& entry) {
    // The type of an entry counts from 1 and must match the place of its family within the tab;
    // type 3 is the third row of the list.
    const auto& family = m_families.at(size_t(entry.type) - 1);
    int found = TuJianTypeItem::Found(family), all = int(family.size());
    At<Label>("view/page/family/name").SetText(entry.bigName);
    At<Label>("view/page/desc").SetText(entry.desc);
    // Three found of four give 0.75 on the bar and "3/4" beside it; the casts prevent whole-number
    // division.
    At<Slider>("view/page/family/bar").SetValue(float(found) / float(all));
    At<Label>("view/page/family/bar/text").SetText(ToText(found) + "/" + ToText(all));
}
