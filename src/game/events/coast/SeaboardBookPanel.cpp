/*
 * Fills the picture book of the current run's coast: it picks that coast's entries, groups them
 * into families for a recycling list, and shows one entry in full on the page. The list's
 * callbacks read the stored families whenever a row is needed, while the static check for waiting
 * gifts works without a panel and is also handed to the coast event. Progress is the number of
 * entries met out of all entries of the coast.
 */
#include "game/events/coast/SeaboardBookPanel.h"

#include <algorithm>
#include <map>

#include "engine/core/Strings.h"
#include "engine/widgets/Slider.h"
#include "game/core/Texts.h"
#include "game/core/rows/BookRows.h"
#include "game/core/rows/ItemRows.h"
#include "game/events/coast/SeaboardEvent.h"

COMPONENT(SeaboardBookPanel, PictureBook);

static bool Waits(const Rec<TuJianInfo>& entry) { return TuJIanItem::LookOf(*entry) == TuJIanItem::GiftWaits; }
static bool IsMet(const Rec<TuJianInfo>& entry) { return TuJIanItem::LookOf(*entry) != TuJIanItem::NotMet; }

// Each coast has five families in the book, one after the other.
Lookups::List<TuJianInfo> SeaboardBookPanel::Entries() {
    // The map gives the first family of each coast, so 1001 takes types 98 to 102. A coast that
    // isn't in it loses all entries and gets an empty list.
    constexpr int kBigType = 7, kFamilies = 5;
    static const std::map<int, int> kFirst{{2001, 91}, {1001, 98}, {1002, 103}, {1003, 114}, {1004, 127}};
    auto first = kFirst.find(SeaboardEvent::Instance().Run().seaboardid);
    auto entries = BookRows::GetTuJianBuyBigType(kBigType);
    std::erase_if(entries, [&](const auto& entry) {
        return first == kFirst.end() || entry->type < first->second || entry->type >= first->second + kFamilies;
    });
    return entries;
}

bool SeaboardBookPanel::GiftWaits() { return std::ranges::any_of(Entries(), Waits); }

static const bool s_calls = SeaboardEvent::bookCalls.Add(SeaboardBookPanel::GiftWaits);

// The coast's dialog and its button call for what waits here.
void SeaboardBookPanel::UpdateRedPoint() { GiftTrack::changed(); }

// It opens where a gift waits.
void SeaboardBookPanel::InitUI() {
    auto entries = Entries();
    // Past this point the entries are divided by their count and front() is taken, so an empty
    // list must not get through.
    if (entries.empty())
        return CloseAction();
    // The callbacks index into these groups, so they are filled before SetCount tells the list how
    // many rows there are.
    m_families = BookRows::GetTuJianTypeList(entries);
    m_list->kind = [](int) { return "cell"; };
    m_list->length = [this](int row) { return TuJianTypeItem::HeightOf(m_families.at(size_t(row))); };
    m_list->fill = [this](int row, Object& cell) { cell.Get<TuJianTypeItem>()->UpdateTypeItem(m_families.at(size_t(row)), row); };
    m_list->SetCount(int(m_families.size()));
    auto gift = std::ranges::find_if(m_families, [](const auto& family) { return std::ranges::any_of(family, Waits); });
    m_list->ScrollTo(gift == m_families.end() ? 0 : int(gift - m_families.begin()));

    const int coast = SeaboardEvent::Instance().Run().seaboardid;
    const auto met = std::ranges::count_if(entries, IsMet), all = std::ssize(entries);
    At<Label>("view/heading/caitiao/title").SetText(Texts::Of(SeaboardEvent::GetSeaboardConfig(coast)->lantitle));
    At<Image>("view/page/prize/zsp").SetPicture("coast/" + ToText(coast) + "_8");
    At<Slider>("view/page/prize/bar").SetValue(float(met) / float(all));
    At<Label>("view/page/prize/bar/text").SetText(ToText(int(met)) + "/" + ToText(int(all)));
    // The entry with a waiting gift is preferred, in line with the row scrolled to above; without
    // one it is the first entry.
    auto shown = std::ranges::find_if(entries, Waits);
    Show(shown == entries.end() ? entries.front() : *shown);
}

void SeaboardBookPanel::Show(const Rec<TuJianInfo>& entry) {
    constexpr int kNobodyKnows = 0;
    const bool met = IsMet(entry);
    Image& picture = At<Image>("view/page/scene/icon");
    picture.SetPicture(ItemRows::IconOf(entry->itemId));
    picture.SetFlat(Color(0xE2, 0xC9, 0x9C), met ? 0 : 1);
    At<Object>("view/page/scene/unknown").SetActive(!met);
    At<Label>("view/page/name").SetText(Texts::Of(met ? ToInt(entry->name) : kNobodyKnows));
}
