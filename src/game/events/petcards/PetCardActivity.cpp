// The pet's album, and what leads to it.

#include <algorithm>

#include "engine/anim/Figure.h"
#include "engine/anim/Tween.h"
#include "engine/core/Clock.h"
#include "engine/core/Lists.h"
#include "engine/core/Strings.h"
#include "engine/widgets/Slider.h"
#include "game/calendar/FromButton.h"
#include "game/core/Texts.h"
#include "game/events/petcards/PetCardItem.h"
#include "game/life/pets/PetConfig.h"
#include "game/life/pets/PetSystemCtl.h"
#include "game/life/tasks/Ways.h"
#include "game/ui/BaseDialog.h"
#include "game/ui/Countdown.h"
#include "game/ui/RewardCell.h"
#include "game/ui/Rewards.h"
#include "game/ui/UITipsManager.h"

static const bool s_opener = DialogManager::Add("OpenPetCardActvity", {
    .layout = "PetCardActvity", .again = DialogManager::Again::Nothing, .sound = "popup_open"});

static PetAlbum& Album() { return PetAlbum::Instance(); }
// Needs a run, so InitUI and Refresh check HasRun before they come here.
static PetGetActivityData& Run() { return *Album().run; }

namespace {
// The album's dialog. What the player does goes to PetAlbum, which changes and saves the run and
// then sends UPDATEPETACTIVITYPANEL; Refresh draws everything again from the run. The dialog
// itself keeps just the open page, the pages seen and what was wanted with wild cards.
class PetCardActivity : public BaseDialog {
public:
    void OnCreate() override;
    void InitUI() override;
    void OnDestroy() override;

    void ClickPage(int page) { Open(page); }
    void ClickLeftOrRightBtn(int way);
    void ClickWanNengKa();
    void ClickScoreBtn();
    void ClickFdjEvent();
    void ClickOpenDesc() { DialogManager::Call("OpenPetSystemDlg", "PetDescDlg"); }
    void ClickCloseEvent();

private:
    void ShowOrHideTips();
    int FirstPage() const;
    void Open(int page);
    void Refresh(const EventData&);
    void ShowPet();
    void ShowAlbum();
    void ShowTab(const PetCardLevelData& page);
    void ShowPage();
    bool TakePage(int page, Vec3 from);
    bool TakeAlbum();

    // Pages count from 1; 0 means that none is open yet.
    int m_page = 0;
    std::vector<int> m_seen;  // pages whose new cards aren't new any more
    // Stays set until the dialog goes. ShowPage also checks that a wild card is left and the album
    // is open, so spending the last one ends the exchange by itself.
    bool m_exchanges = false;
    bool m_wantsWild = false;  // and has none
};

// The event's button shows the pet that waits.
class PetActivityBtn : public Component {
public:
    void OnShow() override {
        // Without a known album the picture stays as it is.
        if (Rec<PetActivityConfig> album = Album().GetActivityConfig())
            Owner().Parent()->At<Image>("icon").SetPicture("UIIcon/pet_" + ToText(album->petid));
    }
};

// One card, large
class PetCardItemDetail : public BaseDialog {
public:
    void ShowPanel(const PetCard& card) { At<PetCardItem>("view/large/card").Show(card); }
    // It has just come.
    void ShowTitle() { At<Object>("view/caitiao").SetActive(true); }
};
}
COMPONENT(PetCardActivity, BaseDialog, ClickPage, ClickLeftOrRightBtn, ClickWanNengKa, ClickScoreBtn, ClickFdjEvent, ClickOpenDesc,
          ClickCloseEvent);
COMPONENT(PetActivityBtn, Component);
COMPONENT(PetCardItemDetail, BaseDialog, ShowTitle);

static const bool s_detail = DialogManager::Add("OpenPetCardDetail", {
    .layout = "PetCardDetailPanel", .again = DialogManager::Again::Nothing, .sound = "object_tap",
    .pass = [](Object& dialog, const Value& card) { dialog.Get<PetCardItemDetail>()->ShowPanel(card.To<PetCard>()); }});

void PetCardActivity::OnCreate() {
    BaseDialog::OnCreate();
    EventManager::Hear(true, this, {{EventType::UPDATEPETACTIVITYPANEL, &PetCardActivity::Refresh}});
    At<Button>("view/state/allGift").clicked.Listen(this, [this] { ShowOrHideTips(); });
    for (Object* card : At<Object>("view/album/page").Children())
        card->Get<Button>()->clicked.Listen(this, [card] {
            // The buttons stay while ShowPage puts other cards on them, so the card is asked for
            // at the press and not when the listener is made.
            const PetCard& shown = card->Get<PetCardItem>()->Card();
            if (Run().CardHasGet(shown))
                DialogManager::Call("OpenPetCardDetail", shown);
        });
}

// Who has looked for a wild card is shown where the tasks are that bring some.
void PetCardActivity::OnDestroy() {
    // Handed over just now, at the end, so that the marks of new cards stay while the player turns
    // back and forth.
    Album().LookedAt(m_seen);
    if (m_wantsWild && Album().IsOpen())
        LeadBack([] { Way::Button("goals/dailyTask").lead(); });
}

void PetCardActivity::InitUI() {
    if (!Album().HasRun())
        return CloseAction();
    At<Label>("view/state/title").SetText(Texts::Of(Album().GetActivityConfig()->titlelan));
    At<Countdown>("view/state/time").Until(Clock::Now() + Album().LeftTime(), [this] { Refresh({}); });
    ShowPet();
    ShowAlbum();
    Open(FirstPage());
    // From here on the points are the player's to spend: SawEnd keeps PayRest from turning them
    // into goods, and the shop opens by itself if they buy at least the cheapest one.
    if (Album().IsOver()) {
        Album().SawEnd();
        if (Run().score >= PetAlbum::kLeastPrice)
            DialogManager::Call("OpenPetSystemDlg", "PetCardScoreShop");
    }
    // Has to come last: drawing sends the update event, and Refresh ignores that until Open has
    // set m_page.
    Album().OpenPacks();
}

// Where something waits to be taken or to be looked at, or else where something is missing
int PetCardActivity::FirstPage() const {
    // Gives the first page that fits in the order of the table, or 0, which reads as false below
    // because no page has that number.
    auto where = [](auto fits) {
        Rec<PetCardLevelData> page = First(Run().leveldatas, fits);
        return page ? page->levelid : 0;
    };
    if (int full = where([](const auto& page) { return page->isreard == PetCardLevelData::unClaimed; }))
        return full;
    if (int fresh = where([](const auto& page) { return page->HasNew(); }))
        return fresh;
    // In a full album with nothing to take or look at, no page is missing anything, and the first
    // one opens.
    return std::max(1, where([](const auto& page) { return !page->IsAllComplete(); }));
}

void PetCardActivity::Refresh(const EventData&) {
    if (!Album().HasRun() || m_page == 0)
        return;
    ShowAlbum();
    ShowPage();
}

// Who waits outside

// With every full page the shadow has more of its colours.
void PetCardActivity::ShowPet() {
    int petid = Album().GetActivityConfig()->petid;
    At<Figure>("view/state/taizi/pet").SetData(PetConfig::Of(petid)->Figure(1));
    At<Figure>("view/state/taizi/pet").Play(0, "z-jie", true);
}

void PetCardActivity::ShowAlbum() {
    constexpr int kMovesIn = 8206, kTravelsOn = 120205;
    bool isHere = PetSystemCtl::Instance().Record().Owns(Album().GetActivityConfig()->petid);
    auto full = std::ranges::count_if(Run().leveldatas, [](const auto& page) { return page->IsAllComplete(); });
    auto pages = Run().leveldatas.size();
    // The dark tint gets weaker with full pages: with 5 of 10 it is 0.6, with all of them still
    // 0.2. It goes to 0 when the pet has moved in.
    At<Figure>("view/state/taizi/pet").SetFlat(Color::Hex("#2E2856"), isHere ? 0 : 1 - 0.8f * float(full) / float(pages));
    At<Object>("view/state/promise").SetActive(!isHere);
    At<Label>("view/state/promise").SetText(Texts::Of(Album().IsOver() ? kTravelsOn : kMovesIn));

    int held = Run().GetCurNum(), cards = 0;
    for (const auto& page : Run().leveldatas)
        cards += page->total;
    At<Slider>("view/state/all").SetValue(float(held) / float(cards));
    At<Label>("view/state/all/text").SetText(ToText(held) + "/" + ToText(cards));
    auto& gift = At<RewardCell>("view/state/allGift");
    gift.take = [this] { TakeAlbum(); };
    // Taken has to be asked first, since an album whose gift was taken is usually complete too and
    // would look ready again.
    auto state = Run().getallrewards ? RewardCell::Taken : Run().AllComplete() ? RewardCell::Ready : RewardCell::Waiting;
    gift.ShowGift(Album().AlbumGift(), state);

    int wild = PetSystemCtl::Instance().Record().wannnengka;
    At<Object>("view/state/wildbtn/count").SetActive(wild > 0);
    At<Label>("view/state/wildbtn/count/num").SetText(ToText(wild));
    // ClickWanNengKa has an answer for both grey cases, no wild card and an album that isn't open.
    At<Image>("view/state/wildbtn").SetLook(wild > 0 && Album().IsOpen() ? Look::Normal : Look::Grey);
    At<Label>("view/state/score/num").SetText(ToText(Run().score));
    for (const auto& page : Run().leveldatas)
        ShowTab(*page);
}

// For whom the great gift is, while it waits
void PetCardActivity::ShowOrHideTips() {
    constexpr float kSeconds = 2;
    Object* tip = &At<Object>("view/state/tipsnode");
    // Stops the timer of an earlier press, which would otherwise hide the tip before its two
    // seconds are over.
    Tweens::Kill(tip);
    tip->SetActive(At<RewardCell>("view/state/allGift").GetState() == RewardCell::Waiting);
    After(tip, kSeconds, [tip] { tip->SetActive(false); });
}

void PetCardActivity::ShowTab(const PetCardLevelData& page) {
    Object& tab = At<Object>("view/pages/" + ToText(page.levelid));
    // A tab shows its count while cards are missing, then the gift picture and the light while the
    // reward waits, and the check mark once that is taken.
    bool full = page.IsAllComplete(), waits = page.isreard == PetCardLevelData::unClaimed;
    tab.Find("now")->SetActive(page.levelid == m_page);
    tab.Find("light")->SetActive(waits);
    // The row is there for each page, because PetAlbum::Mend makes the pages from the same table.
    std::string icon = "petdecks/" + ToText(Album().GetCardDeck(page.levelid)->iconid);
    tab.At<Image>("icon").SetPicture(waits ? "tasks/gift" : icon);
    tab.Find("count")->SetActive(!full);
    tab.At<Label>("count/num").SetText(ToText(page.GetHasCardNum()) + "/" + ToText(page.total));
    tab.Find("check")->SetActive(full && !waits);
    tab.Find("new")->SetActive(page.HasNew());
}

// A page

void PetCardActivity::Open(int page) {
    constexpr float kTurning = 0.25f;
    // This also stops the arrows at both ends, as they ask for the page before the first or after
    // the last.
    if (page == m_page || !Run().GetPetCardLevelData(page))
        return;
    Object* cards = &At<Object>("view/album/page");
    float way = page > m_page ? 70.f : -70.f;
    // Set before anything is drawn, because the tabs and the cards both go by m_page.
    m_page = page;
    AddOnce(m_seen, page);
    ShowAlbum();
    ShowPage();
    // On quick turns the last movement may still be running and would pull at the same cards as
    // the new one.
    Tweens::Kill(cards);
    // A later page comes in from the right and an earlier one from the left, both starting 70 off
    // and nearly clear.
    cards->SetLocalPosition({way, cards->LocalPosition().y});
    cards->SetAlpha(0.2f);
    MoveLocalX(cards, 0, kTurning);
    FadeTo(cards, 1, kTurning);
}

// Under a full page stands what the pet has written there.
void PetCardActivity::ShowPage() {
    constexpr int kOnePicture = 8208;
    const PetCardLevelData& page = *Run().GetPetCardLevelData(m_page);
    const PetCardDecksConfig& row = *Album().GetCardDeck(m_page);
    bool exchanges = m_exchanges && Album().IsOpen() && PetSystemCtl::Instance().Record().wannnengka > 0;
    int place = 0;
    for (Object* object : At<Object>("view/album/page").Children()) {
        auto item = object->Get<PetCardItem>();
        // The objects of the layout take the page's cards in CardAt's order, so there has to be a
        // card for each of them.
        PetCard card = page.CardAt(place++);
        item->Show(card, page.GetCardIsComplete(card.index, card.star));
        item->ShowNewFlg(page.IsNewStarIndex(card.star, card.index));
        item->ShowExchange(exchanges);
        if (!page.IsAllComplete())
            item->ShowJiaoDia();
    }
    At<Label>("view/album/caitiao/title").SetText(Texts::Of(row.namelanid));
    // The note's text comes right after the title's: for a title 5000 it is 5001. While cards are
    // missing, a general hint stands there instead.
    At<Label>("view/album/note").SetText(Texts::Of(page.IsAllComplete() ? row.namelanid + 1 : kOnePicture));
    At<Object>("view/album/left").SetActive(m_page > 1);
    At<Object>("view/album/right").SetActive(m_page < int(Run().leveldatas.size()));
    At<Slider>("view/album/bar").SetValue(float(page.GetHasCardNum()) / float(page.total));
    At<Label>("view/album/bar/text").SetText(ToText(page.GetHasCardNum()) + "/" + ToText(page.total));
    // Read with isreard as the index, so the order has to follow the values in PetCardLevelData,
    // and a change there needs one here.
    static constexpr RewardCell::State kStates[] = {RewardCell::Ready, RewardCell::Waiting, RewardCell::Taken};
    auto& gift = At<RewardCell>("view/album/gift");
    gift.take = [this] { TakePage(m_page, At<Object>("view/album/gift").Position()); };
    gift.ShowGift(Rewards::Read(row.rewardlist), kStates[page.isreard]);
}

void PetCardActivity::ClickLeftOrRightBtn(int way) { Open(m_page + way); }

// What the player can do

bool PetCardActivity::TakePage(int page, Vec3 from) {
    // PetAlbum has claimed and saved the page by the time the gifts arrive. Where nothing waits
    // the list is empty, and the result tells ClickCloseEvent that nothing flew.
    auto gifts = Album().TakePage(page);
    for (const ItemReawrdInfo& gift : gifts)
        Give(gift, from);
    return !gifts.empty();
}

bool PetCardActivity::TakeAlbum() {
    int petid = Album().GetActivityConfig()->petid;
    // Asked before TakeAlbum, which adds the pet; after it the pet would no longer seem new.
    bool isNew = !PetSystemCtl::Instance().Record().Owns(petid);
    auto gifts = Album().TakeAlbum();
    for (const ItemReawrdInfo& gift : gifts)
        Give(gift, At<Object>("view/state/allGift").Position());
    // Leaves before the pet's dialog, so a press on a gift that isn't ready doesn't announce a
    // pet.
    if (gifts.empty())
        return false;
    if (Object* news = isNew ? DialogManager::Call("OpenPetSystemDlg", "PetGetDlg") : nullptr)
        news->Send("ShowPanelPetid", petid);
    return true;
}

static void Tell(int text, Tone tone = Tone::No) { UITipsManager::ShowTextTips(Texts::Of(text), 2.5f, tone); }

void PetCardActivity::ClickWanNengKa() {
    constexpr int kNone = 8220, kAllFull = 8244;
    Rec<PetCardLevelData> page = Run().GetNoCompelte();
    if (!Album().IsOpen())
        return Tell(Texts::finished);
    // Each press sets this anew, so someone who has got a wild card in the meantime isn't led to
    // the tasks on closing.
    m_wantsWild = PetSystemCtl::Instance().Record().wannnengka < 1;
    if (m_wantsWild)
        return Tell(kNone);
    if (!page)
        return Tell(kAllFull, Tone::Plain);
    // Has to be set before Open, which draws the page with the exchange buttons.
    m_exchanges = true;
    // A page that still lacks cards stays open; from a full one it goes to a page where the wild
    // card can be used.
    if (Run().GetPetCardLevelData(m_page)->IsAllComplete())
        Open(page->levelid);
    // Needed when the page didn't change, since Open hasn't drawn it then.
    ShowPage();
}

void PetCardActivity::ClickScoreBtn() {
    // While the album runs the shop opens with any score; afterwards it takes at least 50 points,
    // the price of the cheapest ware.
    if (Album().IsOpen() || Run().score >= PetAlbum::kLeastPrice)
        DialogManager::Call("OpenPetSystemDlg", "PetCardScoreShop");
    else
        Tell(Texts::finished);
}

void PetCardActivity::ClickFdjEvent() {
    if (!Album().IsOpen())
        return;
    if (Object* pets = DialogManager::Call("OpenPetSystemDlg", "PetDlg"))
        pets->Send("InitPetId", Album().GetActivityConfig()->petid);
    CloseAction();
}

// When the album is over, the first press takes what is left, and one sees it fly; the next one leaves.
void PetCardActivity::ClickCloseEvent() {
    bool took = false;
    if (Album().IsOver()) {
        took = TakeAlbum();
        // The |= calls TakePage for each page even after something was taken, where a
        // short-circuiting || would skip the rest.
        for (const auto& page : Run().leveldatas)
            took |= TakePage(page->levelid, At<Object>("view/pages/" + ToText(page->levelid)).Position());
    }
    // On the next press everything is claimed already, so nothing is taken and the dialog closes.
    // While the album still runs, the first press closes it.
    if (!took)
        CloseAction();
}
