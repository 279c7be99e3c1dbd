/*
 * Runs a shop with tabs, whose wares are built anew from RowsOf whenever the page, the period or
 * the size changes. Derived shops supply the rows and the new goods, and may put wares elsewhere
 * through PlaceOf and LeadTo. With shelves, SpreadOut first works out the width of a place, which
 * the later steps use. One cat sleeps in a gap or on a sold-out ware, and has to be woken before
 * her place is destroyed.
 */
#include "game/shop/goods/GoodsShop.h"

#include <algorithm>

#include "engine/anim/Tween.h"
#include "engine/core/Clock.h"
#include "engine/core/Strings.h"
#include "engine/draw/Image.h"
#include "engine/sound/Sounds.h"
#include "engine/widgets/Arrange.h"
#include "engine/widgets/ScrollView.h"
#include "engine/widgets/Toggle.h"
#include "game/core/CommonUtils.h"
#include "game/core/Hooks.h"
#include "game/core/ItemIds.h"
#include "game/core/Texts.h"
#include "game/shop/goods/BuyCaiLiaoItem.h"
#include "game/shop/goods/StallCat.h"
#include "game/ui/Countdown.h"
#include "game/ui/FreshConfigDlg.h"
#include "game/ui/StallKeeper.h"

COMPONENT(GoodsShop, BaseDialog, ChangePage, OnClickFreshTime);

void GoodsShop::InitUI() {
    m_shelves = PartOf<Shelves>(m_baseView->Find("shelves"));
    Label& refresh = At<Label>("view/fresh/freshBtn/row/text");
    // Adds the price to the text that is already there, so a second run would add it twice.
    refresh.SetText(refresh.GetText() + " " + Texts::Sprite(ItemIds::gems) + " " + ToText(kRefreshGems));
    // The page asked for may have its tab hidden; the first one takes its place.
    if (!Owner().Find(TabOf(currentPage))->Active())
        currentPage = 0;
    At<Toggle>(TabOf(currentPage)).SetQuietly(true);
    FreshPanel();
    AwaitGoods();
    Hooks::eachSecondAnywhere.Add(this, [this] { ShowRefresh(); });
}

void GoodsShop::ChangePage(int page) {
    if (page == currentPage)
        return;
    Sounds::Play("window_qieye");
    currentPage = page;
    // What somebody came for matters on the page where the shop opened, not after they turn to
    // another.
    wanted.clear();
    At<Toggle>(TabOf(page)).SetQuietly(true);
    FreshPanel();
}

constexpr int kFew = 4;  // lie in one row

void GoodsShop::FreshPanel() {
    const auto rows = RowsOf(currentPage);
    // Up to four goods get the large model, if there are shelves and the layout has one.
    auto large = m_shelves && int(rows.size()) <= kFew ? m_baseView->Find("few") : nullptr;
    auto model = large ? large : m_baseView->Find("ware");
    Object* content = At<ScrollView>("view/list").Content();
    content->DestroyChildren();
    // The gap may have stood among the children just destroyed.
    m_gap = nullptr;
    if (m_shelves) {
        m_shelves->Carry(*content->Parent());
        content->SetSize(content->Parent()->Size());
        // Must come before the wares are placed: MakeRoom needs the share worked out here.
        SpreadOut(int(rows.size()), large != nullptr);
    }
    int wares = 0;
    for (const auto& row : rows) {
        Object* ware = Place(*model, wares++);
        ware->Get<BuyCaiLiaoItem>()->UpdateShoInfo(row);
    }
    // One or two large goods leave room beside them; small ones leave a gap when they don't fill
    // two rows.
    if (large && wares > 0 && wares < 3)
        LeaveRoomBeside(*content->ChildAt(0), wares);
    else if (m_shelves && !large && wares < 2 * content->Get<Arrange>()->columns)
        LeaveGap(wares);
    // The goods of page 0 don't change with the period, so it shows the diorama in place of the
    // refresh.
    bool changes = currentPage != 0;
    Owner().Find("view/fresh")->SetActive(changes);
    Owner().Find("view/diorama")->SetActive(!changes);
    ShowRefresh();
    At<ScrollView>("view/list").SetOffset(0);
    PageShown(wares);
    auto cloth = Owner().Find(TabOf(currentPage) + "/on");
    // The old movement has to end first, or the new one would take a half-stretched cloth as its
    // goal.
    Tweens::Kill(cloth, true);
    ScaleTo(cloth, {1, 0.8f, 1}, 0.3f).From().SetEase(Ease::OutBack);
    LetCatSleep(false);
    TurnToFirst();
}

// To what somebody has come for, or to something free
void GoodsShop::TurnToFirst() {
    for (auto* ware : At<ScrollView>("view/list").Content()->AllDown<BuyCaiLiaoItem>()) {
        // A wanted ware that is sold out is passed over. While something is wanted, free wares
        // don't draw the view, even if the wanted one isn't found.
        const bool isWanted = ware->Sells(wanted) && !ware->IsSoldOut();
        if (isWanted)
            ware->Owner().Find("jiantou")->SetActive(true);
        if (isWanted || (wanted.empty() && ware->IsFree()))
            return LeadTo(&ware->Owner());
    }
}

// Each has its share of the counter, or of two shelves.
void GoodsShop::SpreadOut(int wares, bool few) {
    // Taken from the base view, whose picture isn't changed here, so the part before the first "_"
    // stays the same however often the ending is swapped.
    const std::string place = m_baseView->At<Image>("shelves/boards/back").PictureName();
    At<Image>("view/shelves/boards/back").SetPicture(place.substr(0, place.find('_')) + (few ? "_counter" : "_back"));
    auto list = At<ScrollView>("view/list").Content()->Get<Arrange>();
    const float whole = list->Owner().Size().x, narrowest = m_baseView->Find("ware")->Size().x;
    // With a width of 1000, a gap of 20 and wares at least 180 wide, most is 1020 / 200 = 5. Seven
    // wares then take 4 columns, and each gets 1020 / 4 - 20 = 235. The lower bound never exceeds
    // most, as clamp requires.
    const int most = int((whole + list->gap) / (narrowest + list->gap)), fewest = std::min(most, 3);
    list->columns = few ? std::max(1, wares) : std::clamp((wares + 1) / 2, fewest, most);
    m_share = (whole + list->gap) / float(list->columns) - list->gap;
}

void GoodsShop::MakeRoom(Object& place) const {
    constexpr float kNeeds = 220, kText = 0.94f;
    // A share of 242 allows a scale of 1.1, but not more than the model's own, which must be at
    // least 1. Widths inside the place are divided by this scale, since they grow with it.
    place.SetLocalScale(std::clamp(m_share / kNeeds, 1.f, place.LocalScale().x));
    place.SetSize({m_share, place.Size().y});
    auto name = place.Find("name");
    name->SetSize({kText * m_share / place.LocalScale().x, name->Size().y});
    auto left = place.Find("left");  // as far to the right as there is room
    left->SetLocalPosition({std::min(left->LocalPosition().x, m_share / (2 * place.LocalScale().x)), left->LocalPosition().y});
}

// A place on the counter, for the ware of this number
Object* GoodsShop::Place(Object& model, int ware) {
    Object* place = model.Copy(PlaceOf(ware));
    place->SetActive(true);
    if (m_shelves) {
        MakeRoom(*place);
        m_shelves->Fit(*place);
    }
    return place;
}

void GoodsShop::OnResize() {
    // Without shelves nothing here is worked out from the width.
    if (Running() && m_shelves)
        FreshPanel();
}

Object* GoodsShop::PlaceOf(int /*ware*/) { return At<ScrollView>("view/list").Content(); }

void GoodsShop::LeadTo(Object* ware) { CommonUtils::ScrollToItem(&At<ScrollView>("view/list"), ware); }

int64_t GoodsShop::PeriodEnds() const {
    const ShopStateInfo& state = *ShopModel::Instance().shopStateInfo;
    return state.curTime + state.freshTime;
}

// A period that ends while one looks on brings new goods.
void GoodsShop::AwaitGoods() {
    At<Countdown>("view/fresh/time").Until(PeriodEnds(), [this] {
        // She may lie on a ware that FreshPanel destroys, so she leaves first. The state is
        // renewed before the panel and the next countdown read it.
        WakeCat();
        PeriodIsOver();
        FreshPanel();
        AwaitGoods();
    });
}

// 0 means that no refresh can be bought now: new goods come soon anyway, or the shop has nothing
// to ask.
int GoodsShop::Question() const { return FreshConfigDlg::ComesSoon(PeriodEnds()) ? 0 : AsksToRefresh(); }

void GoodsShop::ShowRefresh() { At<Button>("view/fresh/freshBtn").SetInteractive(Question() != 0); }

void GoodsShop::OnClickFreshTime() {
    constexpr int kInGems = 2, kRefreshNow = 448;
    if (!Question())  // time has gone on while the game was away
        return ShowRefresh();
    // Holds the shop by reference, as question and payment run on after this method has returned.
    auto refresh = [self = Ref<GoodsShop>(this)] {
        Wallet::Pay({ItemIds::kGems, kRefreshGems}, self, [self] {
            self->WakeCat();
            self->NewGoods();
            self->FreshPanel();
            self->AwaitGoods();
        });
    };
    auto question = DialogManager::Open<FreshConfigDlg>("FreshConfigDlg");
    question->InitConfigUI(kRefreshGems, kInGems, kRefreshNow, Question(), refresh);
    // The question goes away with the shop, when there is nothing left to refresh, or when a new
    // period has begun, so nobody pays to replace goods that have just come.
    question->LastsWhile([self = Ref<GoodsShop>(this), ends = PeriodEnds()] {
        return self && self->Question() && self->PeriodEnds() == ends;
    });
}

Object* GoodsShop::FirstSoldOut() const {
    for (auto* ware : At<ScrollView>("view/list").Content()->AllDown<BuyCaiLiaoItem>())
        if (ware->IsSoldOut())
            return &ware->Owner();
    return nullptr;
}

void GoodsShop::WareIsBought(const ShopInfo& row) {
    AddBought(row);
    ShowRefresh();
    At<StallKeeper>("view/keeper").Thank();
    // A cat already lying on a sold-out ware stays there; only from the gap does she move over.
    if (m_cat && m_cat->Parent() != m_gap)
        return;
    if (FirstSoldOut()) {  // she likes it where something has just stood
        WakeCat();
        LetCatSleep(true);
    }
}

void GoodsShop::LeaveGap(int place) {
    // The place after the last ware, as large as a ware, so that it takes up room like one.
    m_gap = Object::Create("gap", PlaceOf(place));
    m_gap->SetSize(m_baseView->Find("ware")->Size());
}

// One or two goods in one row: there is room between them, or to the right.
void GoodsShop::LeaveRoomBeside(Object& ware, int wares) {
    constexpr float kOff = 26, kSmaller = 0.82f;
    m_gap = Object::Create("gap", &ware);
    // One ware has the whole width: with a share of 900 at scale 1, she lies at 900 / 3 + 26 = 326
    // from its middle. Of two with 450 each, it is 251 from the first, about where they meet. The
    // gap is a child of the ware, hence the division by its scale.
    m_gap->SetLocalPosition({(m_share / (wares == 1 ? 3 : 2) + kOff) / ware.LocalScale().x, 0});
    m_gap->SetLocalScale(kSmaller);
}

// There is one cat: further gaps stay empty.
void GoodsShop::LetCatSleep(bool arrives) {
    constexpr float kOverCounter = 36, kCounter = -44;
    auto model = m_baseView->Find("cat");
    if (!model)
        return;
    Object* soldOut = FirstSoldOut();
    // A sold-out ware comes before the gap. There she lies by the height of its shade; in the gap
    // at -44 + 36 = -8.
    Object* gap = soldOut ? soldOut : m_gap.Get();
    const float counter = soldOut ? soldOut->Find("shade")->LocalPosition().y : kCounter;
    if (!gap)
        return;
    m_cat = model->Copy(gap);
    m_cat->SetActive(true);
    m_cat->SetLocalPosition({0, counter + kOverCounter});
    if (arrives)
        m_cat->Get<StallCat>()->Arrive();
}

void GoodsShop::WakeCat() {
    if (!m_cat)
        return;
    // Moved out of the list first, so that she can walk off while the wares are replaced.
    // Forgetting her at once lets the next one settle meanwhile.
    m_cat->SetParent(m_baseView);
    m_cat->Get<StallCat>()->Leave();
    m_cat = nullptr;
}
