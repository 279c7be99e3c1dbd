/*
 * Shows a chest with what may be in it, what is guessed of it or what it offers to choose from,
 * and then opens it or passes on a choice. UpdateBoxInfo, Offer or Expect has to come before
 * InitUI, which decides by the type and lists they leave what is seen. Opening runs the caller's
 * callback once, and the items it returns rise out of the chest before the dialog closes by
 * itself. A choice first goes through a second dialog, and only a yes there reaches the caller.
 */
#include "game/ui/OpenBoxDlgNew.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "engine/anim/Tween.h"
#include "engine/core/Clock.h"
#include "engine/core/Object.h"
#include "engine/core/Strings.h"
#include "engine/draw/Image.h"
#include "engine/draw/Label.h"
#include "engine/sound/Sounds.h"
#include "engine/widgets/FillRow.h"
#include "game/core/CommondInfo.h"
#include "game/core/GameModelManager.h"
#include "game/core/Hooks.h"
#include "game/core/Texts.h"
#include "game/ui/BoxContents.h"
#include "game/ui/ChestFace.h"

COMPONENT(OpenBoxDlgNew, BaseDialog, ClickOpenEvent, ClickChest, ClickChangeBtn, ClickSelectEvent, ClickHelp);
COMPONENT(SelectBoxConfig, BaseDialog, ClickOkBtn);
// With a chest's id it only shows what may be in it.
static const bool s_opener = DialogManager::Add("OpenBoxDlg", {
    .layout = "OpenBoxDlgNew", .sound = "popup_open", .pass = [](Object& dialog, const Value& itemId) {
        auto chest = dialog.Get<OpenBoxDlgNew>();
        // This takes away the button for opening and those on the offers, and a tap on the chest
        // does nothing then.
        chest->isShow = true;
        chest->UpdateBoxInfo(itemId.To<std::string>(), "");
    }});

constexpr int kChooseATreasure = 289;

static GameModelManager& Tables() { return GameModelManager::Instance(); }

static void ShowItem(Object* image, const std::string& itemId) {
    image->Get<Image>()->SetPicture(Tables().IconOf(itemId));
}

// A chest that the table doesn't know gets type 0 and no m_boxInfo.
void OpenBoxDlgNew::UpdateBoxInfo(const std::string& itemId, const std::string& localPos) {
    boxitemId = itemId;
    m_localPos = localPos;
    m_boxInfo = Tables().boxDic().Get(itemId);
    type = m_boxInfo ? m_boxInfo->boxType : 0;
    m_closed = WhyClosed(itemId);
}

// No table is asked for these offers, but an empty list makes InitOffers fall back to the chest's
// own.
void OpenBoxDlgNew::Offer(const std::string& itemId, const std::vector<DropTypeInfo>& offers, const std::string& range) {
    boxitemId = itemId;
    type = BoxInfo::AloneToChoose;
    m_given = offers;
    m_range = range;
}

// It leaves m_boxInfo alone: only where that is empty does InitUI come to the guesses.
void OpenBoxDlgNew::Expect(const std::string& itemId, std::vector<Guess> guesses) {
    boxitemId = itemId;
    type = BoxInfo::AloneToOpen;
    m_guesses = std::move(guesses);
}

void OpenBoxDlgNew::Explain(std::function<void()> more) { m_more = std::move(more); }

void OpenBoxDlgNew::InitUI() {
    if (isShow)
        if (Rec<ItemInfo> item = Tables().GetItemInfoById(boxitemId))
            At<Label>("view/caitiao/title").SetText(Texts::Of(ToInt(item->itemName)));
    Owner().Find("view/typelist0")->SetActive(!Chooses() && !Waits());
    Owner().Find("view/openBtn")->SetActive(!Chooses() && !isShow);
    Owner().Find("view/typelist1")->SetActive(Chooses());
    ShowStage();
    InitHeader();
    // The choice is asked for first, since chests filled by Offer may have no m_boxInfo and would
    // otherwise end among the guesses.
    if (Chooses())
        InitOffers();
    else if (m_boxInfo)
        InitContents();
    else
        InitGuesses();
    Owner().Find("view/helpBtn")->SetActive(bool(m_more));
}

// It wakes on the ground of the map that one is on.
void OpenBoxDlgNew::ShowStage() {
    constexpr float kBelowOffers = 0.76f;
    constexpr int kSurprise = 10;
    static int opened = 0;
    if (CommondInfo::NameScene != "MainScene")
        At<Image>("view/ground").SetPicture("chest/sand_ground");
    auto& face = At<ChestFace>("view/chest");
    if (Chooses()) {
        constexpr float kFeet = 206;
        face.Owner().SetLocalScale(kBelowOffers);
        // Made smaller about its origin, the chest would lift its feet by 206 * 0.24, about 49; it
        // is lowered by as much and stays on the ground.
        face.Owner().SetLocalPosition(face.Owner().LocalPosition() - Vec3(0, kFeet * (1 - kBelowOffers)));
    }
    face.Show(boxitemId);
    ChestFace::ShowPlate(At<Object>("view/caitiao"), boxitemId);
    // The counter stands last in the condition, so only chests that can be opened here, without a
    // trade on offer, are counted, and the tenth, twentieth and so on speak. The trade has to be
    // left out because its own words use the same line.
    if (!Chooses() && !isShow && !Waits() && !callBackOpens && ++opened % kSurprise == 0)
        Say(Texts::Of(face.Itch()));
}

void OpenBoxDlgNew::Say(const std::string& text) {
    At<Object>("view/said").SetActive(true);
    At<Label>("view/said/text").SetText(text);
}

// The name stands in the middle of its plate when nothing hangs below.
void OpenBoxDlgNew::HideLead() {
    constexpr float kMiddle = 4;
    At<Object>("view/lead").SetActive(false);
    Object& title = At<Object>("view/caitiao/title");
    title.SetLocalPosition({title.LocalPosition().x, kMiddle});
}

// Its family sleeps in a row; the one that woke has left its place.
void OpenBoxDlgNew::InitHeader() {
    constexpr Vec3 kNext{106, 44};
    auto row = Owner().Find("view/boxCont");
    // The first child is only the pattern for the copies. It is hidden before the early return, so
    // that a chest without a family shows an empty row.
    Object* model = row->ChildAt(0);
    model->SetActive(false);
    Rec<TuJianInfo> page = Tables().GetTuJIanInfoByItemId(boxitemId);
    if (!page || (type != BoxInfo::ChainToOpen && type != BoxInfo::ChainToChoose))
        return;
    float place = 0;
    for (const auto& run : Tables().GetTuJianTypeList(Tables().GetTuJianBuyBigType(page->bigType)))
        for (const auto& entry : run) {
            // A run belongs to one family or another as a whole, told by its first entry. Asking
            // inside the loop keeps front() from being called on an empty run.
            if (run.front()->type != page->type)
                break;
            Object* cell = model->Copy(row);
            cell->SetActive(true);
            // The place goes up only with cells that are shown: the first stands at 0, 0, the next
            // at 106, 44, the third at 212, 88.
            cell->SetLocalPosition(kNext * place++);
            ChestFace::ShowAsleep(*cell->Find("icon"), entry->itemId);
            cell->Find("icon")->SetActive(entry->itemId != boxitemId);
            cell->Find("z")->SetActive(entry->itemId != boxitemId);
        }
}

// A touch tells more about the item.
void OpenBoxDlgNew::ShowExplained(Object* cell, const std::string& itemId) {
    ShowItem(cell->Find("icon"), itemId);
    // The id is captured as a copy, because the caller's string may be a temporary that is long
    // gone when the touch comes.
    cell->Get<Button>()->clicked.Listen(this, [this, cell, itemId] { ClickDescPage(Tables().GetItemInfoById(itemId), cell); });
}

// In an arc above the chest
static void Hang(Object& bubble, int index, int count) {
    constexpr float kWide = 352, kHigh = 258, kMiddle = -12, kStep = 34, kArc = 174, kRoom = 7;
    // Up to six hang 34 degrees apart; from seven on they share 174 degrees. Three hang at -34, 0
    // and 34; nine are 21.75 apart, from -87 to 87, and shrink to 7/9 of their size. A single one
    // hangs straight above, and max() keeps its step from dividing by zero.
    const float step = std::min(kStep, kArc / float(std::max(1, count - 1)));
    const float angle = (float(index) - float(count - 1) / 2) * step * std::numbers::pi_v<float> / 180;
    bubble.SetLocalScale(std::min(1.f, kRoom / float(count)));
    bubble.SetLocalPosition({kWide * std::sin(angle), kMiddle + kHigh * std::cos(angle)});
}

// Each at its own beat
static void Float(Object& bubble, int index, int count) {
    constexpr float kLift = 7, kBeat = 1.3f;
    Hang(bubble, index, count);
    MoveLocalY(&bubble, bubble.LocalPosition().y + kLift, kBeat + 0.17f * float(index % 3)).Sway();
}

void OpenBoxDlgNew::InitContents() {
    // A chest that can't be opened yet says why, and its button only closes the dialog:
    // ClickOpenEvent asks Waits() first.
    if (Waits()) {
        Say(m_closed);
        HideLead();
        At<Label>("view/openBtn/row/text").SetText(Texts::Of(Texts::gotIt));
    }
    const std::vector<std::string> ids = ContentsOf(boxitemId);
    FillRow(At<Object>("view/typelist0/content"), ids, [&](Object& bubble, const std::string& id, int i) {
        ShowExplained(&bubble, id);
        Float(bubble, i, int(ids.size()));
    });
}

// A guess brings its own picture and a count that is text already. It has no item id, so a touch
// explains nothing here.
void OpenBoxDlgNew::InitGuesses() {
    FillRow(At<Object>("view/typelist0/content"), m_guesses, [this](Object& bubble, const Guess& guess, int i) {
        bubble.At<Image>("icon").SetPicture(guess.picture);
        bubble.Find("num")->SetActive(true);
        bubble.At<Label>("num").SetText("x" + guess.count);
        Float(bubble, i, int(m_guesses.size()));
    });
}

void OpenBoxDlgNew::InitOffers() {
    const bool statues = HasStatueParts(boxitemId);
    const auto offers = m_given.empty() ? OffersOf(boxitemId) : m_given;
    At<Label>("view/lead/descTf").SetText(Texts::Of(kChooseATreasure));
    FillRow(At<Object>("view/typelist1/content"), offers, [&](Object& card, const DropTypeInfo& offer, int i) {
        ShowExplained(card.Find("item"), ToText(offer.itemdId));
        card.Find("head")->SetActive(statues);
        if (statues)
            ShowItem(card.Find("head/icon"), ToText(offer.roleId));
        card.At<Label>("num").SetText(CountOf(offer.dropNum));
        card.Find("btn")->SetActive(!isShow);
        // The button carries the offer's index, by which ClickSelectEvent finds it in m_offers.
        // That list therefore has to keep the order of the cards.
        card.At<Button>("btn").argument = ToText(i);
        m_offers.emplace_back(offer.itemdId, offer.dropNum);
    });
}

// A touch on the chest itself opens it, too.
void OpenBoxDlgNew::ClickChest() {
    if (!Chooses() && !isShow)
        ClickOpenEvent();
}

// It is open with the tap, and all that was inside is the player's.
void OpenBoxDlgNew::ClickOpenEvent() {
    if (Waits())
        return CloseAction();
    // Taking the callback out before it runs lets a chest open only once, whoever taps again.
    // Where none was set, the tap ends here.
    auto open = std::exchange(callBackOpen, {});
    if (Closing() || !open)
        return;
    Sounds::Play("chest_open");
    // The callback has run before the first lid moves, so closing the dialog early takes nothing
    // away from what it did.
    Start(ShowWhatCame(open()));
}

static int s_row = 0;  // so many were opened one after the other
// For another player the next chest is the first of a row again, even within the pause: 0 + 1.
static const bool s_forgets = Hooks::playerChanged.Add([] { s_row = 0; });

// Whoever opens several in a row looks at the third, and those after it, only until each kind is seen.
static float TimeToLook(size_t kinds) {
    constexpr double kPause = 12;
    constexpr int kKnown = 2;
    constexpr float kLook = 0.9f, kGlance = 0.3f, kForEach = 0.12f;
    // Starting one whole pause back, the very first chest never counts as following another.
    static double last = -kPause;
    s_row = Clock::Time() - std::exchange(last, Clock::Time()) < kPause ? s_row + 1 : 1;
    // From the third on, one kind gets the least, 0.3 seconds, four get 0.48, and eight or more
    // reach the full 0.9.
    return s_row > kKnown ? std::clamp(kForEach * float(kinds), kGlance, kLook) : kLook;
}

// Each kind once, in the order in which it comes out
static std::vector<std::pair<std::string, int>> KindsOf(const std::vector<std::string>& items) {
    // A list and not a map, as a map would sort the kinds: a, b, a becomes a twice, then b once.
    std::vector<std::pair<std::string, int>> kinds;
    for (const std::string& item : items) {
        auto known = std::ranges::find(kinds, item, &std::pair<std::string, int>::first);
        if (known == kinds.end())
            kinds.emplace_back(item, 1);
        else
            ++known->second;
    }
    return kinds;
}

// Out of the chest to its place above it
static void Rise(Object& bubble, float wait) {
    constexpr float kSeconds = 0.34f, kLarger = 1.2f;  // than what one only guesses
    constexpr Vec3 kMouth{0, -10};
    // Place and size are read before the bubble is put into the chest, so Hang has to have run on
    // it already.
    const Vec3 place = bubble.LocalPosition(), size = bubble.LocalScale() * kLarger;
    bubble.SetLocalPosition(kMouth);
    bubble.SetLocalScale(0);
    MoveLocal(&bubble, place, kSeconds).SetEase(Ease::OutCubic).SetDelay(wait);
    ScaleTo(&bubble, size, kSeconds).SetEase(Ease::OutBack).SetDelay(wait);
}

// The lid flies off, and what came hangs above the chest until a tap or some time later. The second half of a double tap, which is
// meant for the chest, finds nothing that hears it.
Task OpenBoxDlgNew::ShowWhatCame(std::vector<std::string> items) {
    constexpr float kLidIsUp = 0.16f, kAllRise = 0.34f, kSameTap = 0.3f, kDown = 150;
    // With the chest's own touch area gone as well, neither opening nor trading can be asked for
    // while the items are shown.
    for (const char* part : {"openBtn", "changeBtn", "helpBtn", "typelist0", "said", "chest/touch"})
        m_baseView->Find(part)->SetActive(false);
    HideLead();
    m_bgBtn->SetInteractive(false);
    After(&Owner(), kSameTap, [this] { m_bgBtn->SetInteractive(true); });
    At<ChestFace>("view/chest").Open();
    const auto kinds = KindsOf(items);
    const float look = TimeToLook(kinds.size());
    FillRow(At<Object>("view/came"), kinds, [&](Object& bubble, const auto& kind, int i) {
        ShowItem(bubble.Find("icon"), kind.first);
        bubble.Find("num")->SetActive(kind.second > 1);
        bubble.At<Label>("num").SetText(CountOf(kind.second));
        Hang(bubble, i, int(kinds.size()));
        // Of four kinds the last sets out after about 0.29 seconds and arrives after 0.63. The
        // wait below lasts at least 0.8, so all of them hang in place before the dialog goes.
        Rise(bubble, kLidIsUp + kAllRise * float(i) / float(kinds.size()) / 2);
    });
    At<Object>("view/came").SetActive(!kinds.empty());
    co_await Seconds(kLidIsUp + kAllRise + look);
    // A tap on the background may have closed it during the wait; then the sound and the way down
    // are left out.
    if (Closing())
        co_return;
    Sounds::Play("drop_object");
    CloseAction();
    MoveLocalY(m_baseView, m_baseView->LocalPosition().y + kDown, 0.3f).SetEase(Ease::InQuad);
}

// Call it once for a dialog: the button for opening is moved aside from where it stands, and a
// second call would push it another 160 further.
void OpenBoxDlgNew::OfferTrade(const std::string& icon, int num, std::function<void()> trade) {
    constexpr int kOfAnotherSeason = 1807;
    constexpr float kBeside = 160;
    callBackOpens = std::move(trade);
    Say(Replace(Texts::Of(kOfAnotherSeason), "|param1|", Texts::Sprite(icon)));
    Object& button = At<Object>("view/changeBtn");
    button.SetActive(true);
    button.At<Image>("row/icon").SetPicture("itemIcon/" + icon);
    button.At<Label>("row/text").SetText(Texts::Of(Texts::trade) + " x" + ToText(num));
    Object& open = At<Object>("view/openBtn");
    open.SetLocalPosition(open.LocalPosition() + Vec3(kBeside, 0));
}

// The trade is handed to CloseAction and forgotten here, so that a second tap can't bring it along
// again.
void OpenBoxDlgNew::ClickChangeBtn() { CloseAction(std::exchange(callBackOpens, {})); }

void OpenBoxDlgNew::ClickSelectEvent(int offer) {
    auto question = offer < int(m_offers.size()) ? DialogManager::Open<SelectBoxConfig>("SelectBoxConfigPanel", "popup_open") : nullptr;
    if (!question)
        return;
    auto [itemId, num] = m_offers[size_t(offer)];
    question->InitPanel(ToText(itemId), CountOf(num));
    // This dialog may be gone or closing when the answer comes, hence the Ref and the check. Item
    // and count are copied, so the answer doesn't need m_offers any more.
    question->okCallBack = [self = Ref<OpenBoxDlgNew>(this), itemId, num] {
        if (!self || self->Closing())
            return;
        if (self->ClickCallBack)
            self->ClickCallBack(itemId, num);
        self->CloseAction();
    };
}

void SelectBoxConfig::InitPanel(const std::string& itemId, const std::string& count) {
    ShowItem(Owner().Find("view/icon"), itemId);
    At<Label>("view/num").SetText(count);
}

void SelectBoxConfig::ClickOkBtn() {
    // A second tap while it closes must not pass on the choice again.
    if (Closing())
        return;
    if (okCallBack)
        okCallBack();
    CloseAction();
}
