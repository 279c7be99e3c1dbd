#include "game/shop/goods/GoodsShop.h"

#include "engine/anim/Tween.h"
#include "engine/core/Clock.h"
#include "engine/core/Strings.h"
#include "engine/draw/Image.h"
#include "engine/sound/Sounds.h"
#include "engine/widgets/ScrollView.h"
#include "engine/widgets/Toggle.h"
#include "game/core/CommonUtils.h"
#include "game/core/ItemIds.h"
#include "game/shop/goods/BuyCaiLiaoItem.h"
#include "game/shop/goods/StallCat.h"
#include "game/ui/Countdown.h"
#include "game/ui/FreshConfigDlg.h"
#include "game/ui/StallKeeper.h"

COMPONENT(GoodsShop, BaseDialog, ChangePage, OnClickFreshTime);

void GoodsShop::InitUI() {
    m_shelves = PartOf<Shelves>(m_baseView->Find("shelves"));
    Text* refresh = TextAt("view/fresh/freshBtn/row/text");
    refresh->SetText(refresh->GetText() + " <sprite name=\"2075\"> " + ToText(kRefreshGems));
    if (!Owner().Find(TabOf(currentPage))->Active())
        currentPage = 0;
    At<Toggle>(TabOf(currentPage)).SetQuietly(true);
    FreshPanel();
    AwaitGoods();
}

void GoodsShop::ChangePage(int page) {
    if (page == currentPage)
        return;
    Sounds::Play("window_qieye");
    currentPage = page;
    At<Toggle>(TabOf(page)).SetQuietly(true);
    FreshPanel();
}

void GoodsShop::FreshPanel() {
    Object* bundle = currentPage == 0 ? Owner().Find("view/bundle") : nullptr;
    Object* model = bundle ? bundle : Owner().Find("view/ware");
    Object* content = At<ScrollView>("view/list").Content();
    content->DestroyChildren();
    if (m_shelves) {
        m_shelves->Carry(*content->Parent());
        content->SetSize(content->Parent()->Size());
    }
    int wares = 0;
    for (const auto& row : RowsOf(currentPage)) {
        Object* ware = Place(*model, wares++);
        ware->Get<BuyCaiLiaoItem>()->UpdateShoInfo(row);
    }
    bool changes = currentPage != 0;
    Owner().Find("view/fresh")->SetActive(changes);
    Owner().Find("view/diorama")->SetActive(!changes);
    At<ScrollView>("view/list").SetOffset(0);
    PageShown(wares);
    Object* cloth = Owner().Find(TabOf(currentPage) + "/on");
    Tweens::Kill(cloth, true);
    ScaleTo(cloth, {1, 0.8f, 1}, 0.3f).From().SetEase(Ease::OutBack);
    LetCatSleep(false);
    for (auto* ware : content->AllDown<BuyCaiLiaoItem>())
        if (ware->IsFree())
            return LeadTo(&ware->Owner());
}

// A place on the counter, for the ware of this number
Object* GoodsShop::Place(Object& model, int ware) {
    Object* place = model.Copy(PlaceOf(ware));
    place->SetActive(true);
    if (m_shelves)
        m_shelves->Fit(*place);
    return place;
}

void GoodsShop::OnResize() {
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
        WakeCat();
        PeriodIsOver();
        FreshPanel();
        AwaitGoods();
    });
}

void GoodsShop::OnClickFreshTime() {
    constexpr int kInGems = 2, kRefreshNow = 448, kAllGoods = 592;
    auto refresh = [self = Ref<GoodsShop>(this)] {
        Wallet::Pay({ItemIds::kGems, kRefreshGems}, self, [self] {
            self->WakeCat();
            self->NewGoods();
            self->FreshPanel();
            self->AwaitGoods();
        });
    };
    auto question = DialogManager::Open<FreshConfigDlg>("FreshConfigDlg");
    question->InitConfigUI(kRefreshGems, kInGems, kRefreshNow, kAllGoods, refresh);
    question->LastsWhile([self = Ref<GoodsShop>(this), ends = PeriodEnds()] {
        return self && self->PeriodEnds() == ends && Clock::Now() < ends;
    });
}

void GoodsShop::WareIsBought(const ShopInfo& row) {
    AddBought(row);
    At<StallKeeper>("view/keeper").Thank();
    if (!m_cat)
        LetCatSleep(true);
}

void GoodsShop::ShowKeepsakes(const std::string& name, int wares, int places, int things) {
    for (int place = wares; place % places != 0; ++place) {
        Object* keepsake = Place(*m_baseView->Find("keepsake"), place);
        keepsake->Find("thing")->Get<Image>()->SetPicture(name + ToText((place + currentPage) % things + 1));
    }
}

// There is one cat: further gaps stay empty.
void GoodsShop::LetCatSleep(bool arrives) {
    constexpr float kOverCounter = 36;
    Object* model = m_baseView->Find("cat");
    if (!model)
        return;
    for (auto* ware : At<ScrollView>("view/list").Content()->AllDown<BuyCaiLiaoItem>())
        if (ware->IsSoldOut()) {
            m_cat = model->Copy(&ware->Owner());
            m_cat->SetActive(true);
            m_cat->SetLocalPosition({0, ware->Owner().Find("shade")->LocalPosition().y + kOverCounter});
            if (arrives)
                m_cat->Get<StallCat>()->Arrive();
            return;
        }
}

void GoodsShop::WakeCat() {
    if (!m_cat)
        return;
    m_cat->SetParent(m_baseView);
    m_cat->Get<StallCat>()->Leave();
    m_cat = nullptr;
}
