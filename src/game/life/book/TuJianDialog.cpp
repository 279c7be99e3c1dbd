/*
 * Fills the picture book's window from the book's tables and the player's records. InitUI tells
 * the list how to measure and fill a row, and two frames later the first tab with a waiting gift
 * is switched on. A change of tab groups its entries into typeList, and the rows, the place to
 * scroll to and the page of a single entry are all drawn from that. The PictureBook methods only
 * fit the book into the room that the screen leaves.
 */
#include "game/life/book/TuJianDialog.h"

#include "engine/anim/Figure.h"
#include "engine/core/Strings.h"
#include "engine/sound/Sounds.h"
#include "engine/widgets/Slider.h"
#include "game/core/GameData.h"
#include "game/core/Texts.h"
#include "game/core/rows/BookRows.h"
#include "game/core/rows/ItemRows.h"
#include "game/core/rows/SpeakerInfo.h"
#include "game/core/rows/StoryRows.h"
#include "game/core/rows/TaskRows.h"
#include "game/life/people/OrderRewardModel.h"

COMPONENT(PictureBook, BaseDialog);
COMPONENT(TuJianDialog, PictureBook, OnValueChanged);

static const bool s_opener =
    DialogManager::Add("OpenTuJian", {.layout = "dialogTuiJIan", .again = DialogManager::Again::Nothing, .sound = "popup_tabs"});

constexpr int kFiltered = 7;

// The red points and the rows both get their entries here, so a point can't tell of a gift that
// its tab doesn't list.
Lookups::List<TuJianInfo> TuJianDialog::EntriesOf(int bigType) {
    return bigType == kFiltered ? BookRows::GetTypeSeavenBigType() : BookRows::GetTuJianBuyBigType(bigType);
}

static bool Waits(const Rec<TuJianInfo>& entry) { return TuJIanItem::LookOf(*entry) == TuJIanItem::GiftWaits; }

bool TuJianDialog::GiftWaits(int bigType) { return std::ranges::any_of(EntriesOf(bigType), Waits); }

// Asked after every merge: few records are new.
bool TuJianDialog::AnyGiftWaits() {
    // Only records in state 1 are looked up in the tables. An item without an entry there gives
    // null and is passed over.
    return waitsInOtherBook() || std::ranges::any_of(GameData::Instance().tujianRewardList, [](const auto& record) {
        Rec<TuJianInfo> entry = record->state == 1 ? BookRows::GetTuJIanInfoByItemId(record->itemId) : nullptr;
        return entry && Waits(entry);
    });
}

// Where there is no room for the tabs at its side they hang out of the book below, and it can be larger.
void PictureBook::HangTabsBelow() {
    constexpr Vec3 kMiddle{58, -30};
    constexpr float kBelow = -346, kTabWidth = 132;
    // This also keeps ScaleView from coming here twice: the width is no longer above
    // kWithoutTabs.x, so the parts aren't shifted a second time.
    m_baseView->SetSize(kWithoutTabs);
    for (Object* part : m_baseView->Children())
        part->SetLocalPosition(part->LocalPosition() - kMiddle);
    auto tabs = m_baseView->Find("tabs");
    if (!tabs)
        return;
    auto islands = m_baseView->Find("islandsBtn");
    // Centres the row, with the islands' button as one more place at its end. Seven tabs alone run
    // from -396 to 396; with the button they start at -462 and it stands at 462.
    float x = -kTabWidth * float(tabs->ChildCount() - (islands ? 0 : 1)) / 2;
    for (Object* tab : tabs->Children()) {
        tab->SetLocalPosition({x, 0});
        x += kTabWidth;
    }
    tabs->SetLocalPosition({0, kBelow});
    if (islands)
        islands->SetLocalPosition({x, kBelow});
}

void PictureBook::ScaleView() {
    BaseDialog::ScaleView();
    const Vec2 room = Owner().Size();
    const float width = m_baseView->Size().x;
    if (width > kWithoutTabs.x && room.x < width)
        HangTabsBelow();
    // Measured again, because HangTabsBelow may have changed the size. The smallest factor wins,
    // so the scale from BaseDialog is lowered where the book wouldn't fit, but never raised.
    const Vec2 book = m_baseView->Size();
    m_baseView->SetLocalScale(std::min({m_baseView->LocalScale().x, room.x / book.x, room.y / book.y}));
}

Object* TuJianDialog::Tab(int bigType) const { return Owner().Find("view/tabs")->ChildAt(bigType - 1); }

void TuJianDialog::InitUI() {
    m_list->kind = [](int) { return "cell"; };
    m_list->length = [this](int row) { return TuJianTypeItem::HeightOf(typeList.at(size_t(row))); };
    m_list->fill = [this](int row, Object& cell) { cell.Get<TuJianTypeItem>()->UpdateTypeItem(typeList.at(size_t(row)), row); };
    Start(OpenWhereAGiftWaits());
}

// The pages are filled while the book is on its way: it comes without a halt.
Task TuJianDialog::OpenWhereAGiftWaits() {
    co_await NextFrame();
    UpdateRedPoint();
    co_await NextFrame();
    // Reads the points that UpdateRedPoint has set, so that call has to come first. If none is
    // lit, the count ends at 8 and the first tab is opened instead.
    int first = 1;
    while (first <= kTabs && !Tab(first)->Find("red")->Active())
        ++first;
    Tab(first > kTabs ? 1 : first)->Get<Toggle>()->SetOn(true);
}

void TuJianDialog::UpdateRedPoint() {
    for (int tab = 1; tab <= kTabs; ++tab)
        Tab(tab)->Find("red")->SetActive(GiftWaits(tab));
}

void TuJianDialog::OnValueChanged(int tab) {
    // m_tab starts at 0, which no tab has as its number, so the first tab gets through. A repeated
    // call for the open one ends here, before the sound.
    if (tab == m_tab)
        return;
    m_tab = tab;
    Sounds::Play("window_qieye");
    // Has to be replaced before SetCount, since the list's callbacks look up their rows in it.
    typeList = BookRows::GetTuJianTypeList(EntriesOf(tab));
    m_list->SetCount(int(typeList.size()));
    ScrollToGift();
}

// Looks for the first family with a waiting gift and shows the first such entry in it. Without one
// it falls back to the top row and its first entry. The tab needs at least one family.
void TuJianDialog::ScrollToGift() {
    size_t row = 0;
    while (row < typeList.size() && !std::ranges::any_of(typeList[row], Waits))
        ++row;
    row = row < typeList.size() ? row : 0;
    m_list->ScrollTo(int(row));
    const auto& family = typeList.at(row);
    auto shown = std::ranges::find_if(family, Waits);
    Show(shown == family.end() ? family.front() : *shown);
}

static std::string Becomes(const std::string& itemId) {
    Rec<ItemInfo> item = ItemRows::GetItemInfoById(itemId);
    return item ? item->composeId : "";
}

// An item's composeId only points forward, so the way back is a search through the whole book for
// the first entry that becomes this item. The result is empty where a chain begins.
static std::string FromWhich(const std::string& itemId) {
    const auto& entries = BookRows::listTuJian();
    auto before = std::ranges::find_if(entries, [&](const auto& entry) { return Becomes(entry->itemId) == itemId; });
    return before == entries.end() ? "" : (*before)->itemId;
}

// What is told of a friend who is here, and of one who is far away.
static std::string StoryOf(const TuJianTypeItem::Family& family) {
    constexpr int kStillHiding = 30;
    if (TuJianTypeItem::IsYetToCome(family))
        return Texts::Of(kStillHiding);
    // The first friend of the family who has been met gives the text. A family without one, such
    // as a family of things, gets an empty text.
    auto told = std::ranges::find_if(family, [](const auto& entry) {
        Rec<ItemInfo> item = ItemRows::GetItemInfoById(entry->itemId);
        return item && item->IsFriend() && TuJIanItem::LookOf(*entry) != TuJIanItem::NotMet;
    });
    return told == family.end() ? "" : Texts::Of(ToInt((*told)->desc));
}

// Three of another item make it, or else it comes from somewhere.
static std::string WayTo(const TuJianInfo& entry) {
    constexpr int kMerge = 95018, kAnywhere = 95019, kOrder = 95020, kPond = 95021, kSeason = 95022, kShore = 95023;
    constexpr int kFirstSeason = 1001;  // the shores have lower rows in the same tab
    // The first answer that fits is told, so the order counts: an item that can be merged is
    // explained that way even if an order gives it too. The tab and the type decide only when
    // nothing else does.
    if (!FromWhich(entry.itemId).empty())
        return Texts::Of(kMerge);
    if (TaskRows::GetOrderInfoByItemId(entry.itemId))
        return Texts::Of(kOrder);
    if (std::ranges::any_of(OrderRewardModel::SpecialOrders(), [&](const auto& meal) { return meal->itemId == entry.itemId; }))
        return Texts::WithSprites(kPond);
    return Texts::Of(entry.bigType != kFiltered ? kAnywhere : entry.type < kFirstSeason ? kShore : kSeason);
}

void TuJianDialog::Show(const Rec<TuJianInfo>& entry) {
    constexpr int kNobodyKnows = 0;
    bool met = TuJIanItem::LookOf(*entry) != TuJIanItem::NotMet;
    Rec<ItemInfo> item = ItemRows::GetItemInfoById(entry->itemId);
    // The entry has to belong to the open tab, as its family is sought by type in typeList. The
    // family's place there is also its row number, which gives the page the same colour as the
    // row.
    auto family = std::ranges::find_if(typeList, [&](const auto& rows) { return rows.front()->type == entry->type; });
    Color colour = TuJianTypeItem::ColourOf(int(family - typeList.begin()));

    Image& picture = At<Image>("view/page/scene/icon");
    picture.SetPicture(TuJIanItem::PictureOf(entry->itemId));
    picture.SetFlat(TuJianTypeItem::Pale(colour, 0.4f), met ? 0 : 1);
    m_page->Find("scene/unknown")->SetActive(!met);
    At<Label>("view/page/name").SetText(Texts::Of(met && item ? ToInt(item->itemName) : kNobodyKnows));
    ShowFriend(*entry, met && item && item->IsFriend());
    ShowMerge(entry->itemId);

    int found = TuJianTypeItem::Found(*family), all = int(family->size());
    At<Label>("view/page/family/name").SetText(TuJianTypeItem::NameOf(*family));
    At<Label>("view/page/desc").SetText(met || TuJianTypeItem::IsYetToCome(*family) ? StoryOf(*family) : WayTo(*entry));
    // Adds up what the family can still bring: gifts that wait and those of things not yet met.
    // With one collected, one waiting and two unmet at 5 coins each, this shows +15, while the bar
    // stands at 2/4.
    int coins = 0;
    for (const auto& one : *family)
        if (auto look = TuJIanItem::LookOf(*one); look == TuJIanItem::NotMet || look == TuJIanItem::GiftWaits)
            coins += one->coinReward;
    m_page->Find("family/gift")->SetActive(coins > 0);
    At<Label>("view/page/family/gift/num").SetText("+" + ToText(coins));
    At<Slider>("view/page/family/bar").SetValue(float(found) / float(all));
    At<Label>("view/page/family/bar/text").SetText(ToText(found) + "/" + ToText(all));
}

void TuJianDialog::ShowFriend(const TuJianInfo& entry, bool met) {
    constexpr int kFriends = 15;
    auto& figure = At<Figure>("view/page/scene/friend");
    bool known = false;
    // Speakers are matched by the number of their name, which for a friend is the entry's bigName.
    // If `met` is false the loop doesn't run, and the plain picture stays in place of the figure.
    for (int id = 1; met && !known && id <= kFriends; ++id) {
        Rec<SpeakerInfo> speaker = StoryRows::GetSpeaker(id);
        known = speaker && speaker->nameId == ToInt(entry.bigName);
        if (known)
            figure.SetData(speaker->figure);
    }
    figure.Owner().SetActive(known);
    m_page->Find("scene/icon")->SetActive(!known);
}

// Three of what it is merged from, or else what three of it become. What hasn't been met stays a shape.
void TuJianDialog::ShowMerge(const std::string& itemId) {
    // In a chain A, B, C both A and B show three A becoming B, and C shows three B becoming C. An
    // item with nothing before or after it leaves `to` empty, which hides this part.
    std::string before = FromWhich(itemId), from = before.empty() ? itemId : before, to = Becomes(from);
    m_page->Find("merge")->SetActive(!to.empty());
    auto show = [&](const char* part, const std::string& id) {
        Image& icon = At<Image>("view/page/merge/" + std::string(part) + "/icon");
        icon.SetPicture(ItemRows::IconOf(id));
        icon.SetFlat(Color(0xE2, 0xC9, 0x9C), GameData::Instance().GetTuJianRewardInfo(id) ? 0 : 1);
    };
    for (const char* part : {"one", "two", "three"})
        show(part, from);
    show("result", to);
}
