/*
 * Fills a market stall with the pages of the shop and fits it to the screen. The opener sets the
 * page and perhaps a wanted ware; AwakeUI then decides which tabs there are, and InitUI builds the
 * counters before the goods are placed. PlaceOf spreads the goods over parts of a page, and
 * PageShown evens these out afterwards. The number of counters, m_shelves, decides how many goods
 * a part holds, so a change of it has to be followed by a fresh panel. The pod shows the period of
 * ShopModel.
 */
#include "game/shop/goods/DialogShop.h"

#include <algorithm>

#include "engine/core/Clock.h"
#include "engine/core/Scene.h"
#include "engine/core/Strings.h"
#include "engine/data/Store.h"
#include "engine/draw/Image.h"
#include "engine/widgets/Arrange.h"
#include "engine/widgets/ScrollView.h"
#include "game/core/CommonUtils.h"
#include "game/core/GameData.h"
#include "game/core/Hooks.h"
#include "game/core/ItemIds.h"
#include "game/core/Texts.h"
#include "game/core/rows/LandRows.h"
#include "game/core/rows/ShopInfo.h"
#include "game/life/producers/DiaoXiangItem.h"
#include "game/life/producers/Harvest.h"
#include "game/shop/goods/BeanPod.h"
#include "game/shop/goods/BuyCaiLiaoItem.h"
#include "game/shop/goods/MySteryShopDlg.h"
#include "game/ui/Pages.h"
#include "game/ui/Purse.h"

COMPONENT(DialogShop, GoodsShop, ClickMySteryshopBtn, ClickCoins, ClickGems);

static const bool s_opener = DialogManager::Add("OpenShopDialg", {
    .layout = "DialogShop", .again = DialogManager::Again::Nothing, .sound = "popup_tabs",
    .pass = [](Object& dialog, const Value& order) {
        // A text names a ware and leads to the materials; anything else is the number of a page.
        // Both fields are set each time, so nothing stays from an earlier order.
        auto shop = dialog.Get<DialogShop>();
        const auto* ware = order.If<std::string>();
        shop->wanted = ware ? *ware : "";
        shop->currentPage = ware ? int(DialogShop::Materials) : order.To<int>();
    }});

static ShopModel::Rows MaterialsForSale() {
    ShopModel::Rows rows = ShopModel::GetShowListByType(ShopInfo::Materials);
    // A ware whose limit equals the player's level is already for sale.
    std::erase_if(rows, [](const auto& row) { return row->levelLimit > GameData::Instance().playInfo->playerLevel; });
    // Stable, so wares with the same level keep the order they came in.
    std::ranges::stable_sort(rows, {}, [](const auto& row) { return row->levelLimit; });
    return rows;
}

static const bool s_sells = Harvest::shopSells.Add([](const std::string& itemId) {
    // Answers whether an item can be had here now: the shop is open to the player, the item is
    // among the materials for this level, and its limit isn't used up.
    return GameData::Instance().playInfo->FunIsOpen(PlayInfo::Shop) && std::ranges::any_of(MaterialsForSale(), [&](const auto& row) {
        return row->forSell.at(0) == itemId && ShopModel::Instance().GetCaiLiaoBuyTime(*row) < row->limitNum;
    });
});

ShopModel::Rows DialogShop::RowsOf(int page) const {
    switch (page) {
        case Coins: return ShopModel::GetShowListByType(ShopInfo::Coins);
        case Statues: return ShopModel::GetJianCaiList(StatueModel::Instance().ForSale());
        case Others: return ShopModel::GetOtherList();
        case Magic: return ShopModel::GetShowListByType(ShopInfo::Magic);
        default: return MaterialsForSale();
    }
}

// Elsewhere only coins are of use at once: the other goods would wait at home.
static bool IsAtHome() { return Scene::Name() == "MainScene"; }

// A page without anything for this player has no tab.
void DialogShop::AwakeUI() {
    // Coins has no line here, so its tab stays as the layout has it.
    bool open = IsAtHome() && GameData::Instance().playInfo->FunIsOpen(PlayInfo::Shop);
    for (int page : {Materials, Statues, Others})
        Owner().Find(TabOf(page))->SetActive(open && !RowsOf(page).empty());
    Owner().Find(TabOf(Magic))->SetActive(IsAtHome() && LandRows::AllMapIsOpen());
    // After the tabs are switched, because HangCloth asks which of them are active.
    HangCloth();
}

// The awning always covers the stall: a page that is still to come is a length of plain cloth. Where no statue needs anything
// any more, the others move up.
void DialogShop::HangCloth() {
    struct Length { int page; const char* cloth; };
    constexpr float kWhole = 958, kHem = 120;  // the cloth, and what its pictures have around each length
    std::vector<Length> lengths{{Materials, "goods"}, {Statues, "statues"}, {Others, "specials"}, {Coins, "coins"}};
    if (StatueModel::Instance().AllHaveAllStars())
        lengths = {{Materials, "goods"}, {Others, "specials_left"}, {Magic, "magic"}, {Coins, "coins"}};
    else if (Owner().Find(TabOf(Magic))->Active())
        lengths.insert(lengths.end() - 1, {Magic, "magic"});
    // Four lengths are 239.5 wide each, and the first has its middle at 119.75 - 479 = -359.25.
    // With five they are 191.6 wide.
    const float wide = kWhole / float(lengths.size());
    for (size_t i = 0; i < lengths.size(); ++i) {
        const auto& [page, cloth] = lengths[i];
        const Vec3 place{(float(i) + 0.5f) * wide - kWhole / 2, 0};
        const Vec2 size{wide + kHem, wide + kHem};
        auto tab = Owner().Find(TabOf(page));
        tab->SetLocalPosition(place);
        tab->SetSize({wide, tab->Size().y});
        // The number of lengths is part of the name: "stall/goods_4", and "stall/goods_4_down" for
        // the chosen tab. Another count of lengths therefore needs its own set of pictures.
        const std::string picture = "stall/" + std::string(cloth) + "_" + ToText(int(lengths.size()));
        for (auto [state, ending] : {std::pair{"off", ""}, {"on", "_down"}}) {
            tab->Find(state)->SetSize(size);
            tab->At<Image>(state).SetPicture(picture + ending);
        }
        // Not each tab has a dot. It keeps 22 from the right edge, whatever the width.
        if (auto dot = tab->Find("free"))
            dot->SetLocalPosition({wide / 2 - 22, dot->LocalPosition().y});
        // The plain pieces go by position from 1 and not by page, so the cloth has no hole where a
        // tab is hidden.
        if (auto plain = Owner().Find("view/tabs/plain/" + ToText(int(i) + 1))) {
            plain->SetActive(!tab->Active());
            plain->SetLocalPosition(place);
            plain->SetSize(size);
        }
    }
}

// Something that costs nothing is shown first.
void DialogShop::InitUI() {
    auto mark = [this] { Owner().Find(TabOf(Others) + "/free")->SetActive(bool(ShopModel::Instance().GetFreeInfo())); };
    // Asked each second, as the free thing can be taken or come anew while the shop is open.
    Hooks::eachSecond.Add(this, mark);
    ShopModel::Instance().FreshTime();
    mark();
    // Only the first page gives way; whoever came for a certain ware or chose another page stays
    // there.
    if (currentPage == Materials && wanted.empty() && ShopModel::Instance().GetFreeInfo())
        currentPage = Others;
    // Has to come before the goods are laid out: PlaceOf divides by the number of counters.
    Build();
    GoodsShop::InitUI();
    ShowPod();
    constexpr int kHalloween = 2, kOrdersBringCoins = 120;
    At<Label>("view/diorama/says/text").SetText(Texts::WithSprites(kOrdersBringCoins));
    Owner().Find("view/wsjFw")->SetActive(GameData::Instance().isChristmas == kHalloween);
    Owner().Find("view/mysteryshopbtn")->SetActive(IsAtHome() && MySteryShop::Instance().IsOpen());
    Owner().Find("view/mysteryshopbtn/redpoint")->SetActive(MySteryShop::Instance().HaseReadPoint());
}

// Two counters, and a third one where the screen is high enough. Whether that has changed
bool DialogShop::Build() {
    constexpr float kShelf = 248, kWide = 882;
    // The 4 allow for a screen that is a little short: 244 more than the design height would still
    // be two counters, anything above that three.
    const int shelves = m_baseView->Size().y > Canvas::designSize.y + kShelf - 4 ? 3 : 2;
    // The difference from what stands now, as the parts are moved from where they are. From two
    // counters to three it is 248, back again -248, and 0 when nothing changes, so repeated calls
    // don't push them further.
    const float higher = kShelf * float(shelves - m_shelves);
    if (higher == 0)
        return false;
    m_shelves = shelves;
    for (const char* part : {"wall", "shade", "tabs", "beam", "mysteryshopbtn"}) {
        auto raised = m_baseView->Find(part);
        raised->SetLocalPosition(raised->LocalPosition() + Vec3(0, higher));
    }
    for (const char* part : {"shelf3", "post3", "diorama/cat"})
        m_baseView->Find(part)->SetActive(shelves == 3);
    auto list = m_baseView->Find("list");
    // Half as far as the other parts, because the list also grows by the same height.
    list->SetLocalPosition(list->LocalPosition() + Vec3(0, higher / 2));
    // "page" is the pattern that PlaceOf copies. Copies made earlier keep their size, which is why
    // OnResize refreshes the panel.
    for (const char* part : {"list", "list/content", "page"})
        m_baseView->Find(part)->SetSize({kWide, kShelf * float(shelves)});
    return true;
}

void DialogShop::OnResize() {
    // Before the dialog runs there is nothing to refresh; InitUI builds it then.
    if (Running() && Build())
        FreshPanel();
}

// The counter

constexpr int kInARow = 3;

Object* DialogShop::PlaceOf(int ware) {
    Object* content = GoodsShop::PlaceOf(ware);
    // Two counters hold 6 goods: numbers 0 to 5 go to part 0, number 6 opens part 1.
    const int part = ware / (kInARow * m_shelves);
    // Adds at most one part, so goods have to be placed in ascending order; a number further on
    // would ask for a part that doesn't exist.
    if (part == content->ChildCount())
        m_baseView->Find("page")->Copy(content)->SetActive(true);
    return content->ChildAt(part);
}

void DialogShop::LeadTo(Object* ware) {
    // Part 0 needs no turning of pages.
    if (int part = ware->Parent()->SiblingIndex())
        At<Pages>("view").SetPageIndex(part);
}

// Nothing stands lost on the last counter: it shares with the one before, and on both the goods have all the room there is.
void DialogShop::ShareOut(int wares) {
    const Object& parts = *GoodsShop::PlaceOf(0);
    const int last = parts.ChildCount() - 1;
    Object* end = parts.ChildAt(last);
    // Eight goods on two counters lie as 6 and 2; moving one at a time gives 5 and 3, then 4 and
    // 4. It stops when the two differ by one at most.
    if (last > 0 && end->ChildCount() <= m_shelves)
        for (Object* before = parts.ChildAt(last - 1); before->ChildCount() > end->ChildCount() + 1;) {
            // The last of one part becomes the first of the next, so the goods keep their order
            // across the pages.
            Object* ware = before->ChildAt(before->ChildCount() - 1);
            ware->SetParent(end);
            ware->SetFirst();
        }
    for (Object* part : parts.Children()) {
        // Goods divided by counters, rounded up: on two counters 4 goods take 2 columns and 5 take
        // 3. A single one still gets 2, so it isn't stretched over the whole width.
        const int columns = std::clamp((part->ChildCount() + m_shelves - 1) / m_shelves, 2, kInARow);
        // Only for the last part, and only if a place stays empty, as with 5 goods in 3 columns on
        // 2 counters.
        if (part == end && part->ChildCount() < columns * m_shelves)
            LeaveGap(wares);
        part->Get<Arrange>()->columns = columns;
        for (Object* ware : part->Children())
            ware->SetSize({part->Size().x / float(columns), ware->Size().y});
    }
}

// Once a day
static void TellOfClouds() {
    constexpr const char* kTold = "statueUnderClouds";
    // The time is stored only if something was told; otherwise the next visit to the statues tries
    // again.
    if (!CommonUtils::HasComeToday(Store::Int64(kTold)) && DiaoXiangItem::TellOfClouds(StatueModel::Instance().ForSale()))
        Store::SetInt(kTold, Clock::Now());
}

void DialogShop::PageShown(int wares) {
    // Without goods there may be no part at all, and ShareOut needs at least one.
    if (currentPage != Coins && wares > 0)
        ShareOut(wares);
    if (currentPage == Statues)
        TellOfClouds();
    ShowMango();
    ShowEnergy();
    // After the sharing, when the goods lie in their final parts.
    At<Pages>("view").Init();
}

// The pod and the parrot

void DialogShop::ShowPod() {
    const ShopStateInfo& state = *ShopModel::Instance().shopStateInfo;
    // Can be called at any time: an unchanged start just lets the beans ripen on, and a new one
    // makes the pod burst.
    At<BeanPod>("view/fresh/beans").Grow(state.curTime, state.freshTime);
}

void DialogShop::NewGoods() {
    GoodsShop::NewGoods();
    ShowPod();
}

void DialogShop::PeriodIsOver() {
    GoodsShop::PeriodIsOver();
    ShowPod();
}

void DialogShop::AddBought(const ShopInfo& row) {
    GoodsShop::AddBought(row);
    // The purchase may have been paid with what this number shows.
    ShowEnergy();
    Owner().Find("view/rope")->SetActive(true);
}

// What the magic page is paid with
void DialogShop::ShowEnergy() {
    Owner().Find("view/energy")->SetActive(currentPage == Magic);
    At<Label>("view/energy/num").SetText(Grouped(GameData::Instance().playInfo->nengLiang));
}

// While he helps, what costs coins is cheaper. Nothing does where they are sold, nor for magic.
void DialogShop::ShowMango() {
    // Rounded to the nearest whole percent, as a float product just under 15 would otherwise be
    // cut to 14.
    const int percent = int(Hooks::petBuff(BuyCaiLiaoItem::kDiscountBuff) * 100 + 0.5f);
    m_baseView->Find("beam/mango")->SetActive(percent > 0 && currentPage != Coins && currentPage != Magic);
    At<Label>("view/beam/mango/bubble/text").SetText(Texts::Sprite(ItemIds::coins) + " -" + ToText(percent) + "%");
}

void DialogShop::ClickMySteryshopBtn() {
    // A second click while the dialog is closing would open the other shop twice.
    if (Closing())
        return;
    CloseAction();
    // Takes the current page along, so that the other dialog knows where the player came from.
    DialogManager::Open<MySteryShopDlg>("MysteryShpDlg")->backpage = currentPage;
}
