/*
 * Works out which gift of a chain is open, hands gifts over and shows a sliding window of them.
 * Free gifts go through Take; for a sold one, Ticket writes down what the buyer sees, and Bought
 * reads it back when the payment arrives. Both ways end in HandOver, which uses the dialog if
 * there is one. The dialog keeps its own copy of the list but asks the chain what is taken, so a
 * gift has to be marked before the dialog is told.
 */
#include "game/shop/offers/EndlessChain.h"

#include <algorithm>

#include "engine/anim/Tween.h"
#include "engine/core/Lists.h"
#include "engine/core/Strings.h"
#include "engine/draw/Image.h"
#include "game/core/rows/ItemRows.h"
#include "game/shop/goods/Sold.h"
#include "game/shop/goods/TimedOffer.h"
#include "game/shop/offers/OfferCard.h"
#include "game/ui/Countdown.h"
#include "game/ui/OrderText.h"
#include "game/ui/PayButton.h"
#include "game/ui/Rewards.h"

COMPONENT(EndlessPayDlg, BaseDialog);

// Worked out afresh from Has on each call, so marking a gift as taken is enough to open the one
// after it.
EndlessChain::Level EndlessChain::Next() const {
    return First(GetLevelList(), [this](const Level& level) { return !Has(level->id); });
}

EndlessChain::State EndlessChain::GetItemState(int id) const {
    Level next = Next();
    // With gifts 1, 2 and 3 of which 1 is taken, 1 is Taken, 2 is Open and 3 is Locked.
    return Has(id) ? Taken : next && next->id == id ? Open : Locked;
}

std::string EndlessChain::PriceKey(int dangci) const {
    static const char* const kKeys[] = {"", "spin_pay1_1", "spin_pay1_2", "event_surprise_pack_5.99", "spin_pay1_4", "spin_pay1_5",
                                        "spin_pay1_6", "spin_pay2_1", "spin_pay2_2", "spin_pay2_3", "spin_pay2_4", "spin_pay2_5"};
    // Numbers outside the list go to its nearest end: 7 gives "spin_pay2_1", 20 gives
    // "spin_pay2_5", and a negative one gives the empty key of a free gift.
    return kKeys[std::clamp(dangci, 0, int(std::size(kKeys)) - 1)];
}

void EndlessChain::Take(const EndlessPayLevelInfo& level) {
    // Checked again at the tap, since the card may have been drawn before the chain ended or the
    // gift was taken.
    if (!level.dangci && EndOfOffer() && GetItemState(level.id) == Open)
        GetReward(level.id, Rewards::Read(level.itemList));
}

std::string EndlessChain::Ticket(const EndlessPayLevelInfo& level) const {
    std::string goods = level.itemList;
    bool isOpened = false;
    for (const Level& next : GetLevelList()) {
        // The order of these steps matters. The flag is raised last, so the gift's own goods
        // aren't added twice, and the next sold gift lowers it before its goods are added. Gift 4
        // with "2075,80", followed by a free "1740,1" and a sold one, gives
        // "1700000000/4,2075,80/1740,1".
        isOpened &= !next->dangci;
        if (isOpened)
            goods += "/" + next->itemList;
        isOpened |= next->id == level.id;
    }
    return ToText(Start()) + "/" + ToText(level.id) + "," + goods;
}

void EndlessChain::Bought(const std::string& ticket) {
    // The lists of goods contain commas too, so only the first one divides the ticket. In the
    // example of Ticket, sold becomes "2075,80" and all becomes "2075,80;1740,1".
    const size_t comma = ticket.find(',');
    const OrderText gift(ticket.substr(0, comma), "/");
    const std::string goods = ticket.substr(comma + 1);
    const auto sold = OrderText::Goods(goods.substr(0, goods.find('/'))), all = OrderText::Goods(Replace(goods, "/", ";"));
    // In the same run the gift is marked and the free ones after it stay to be taken one by one.
    // If the run has changed or the gift is already taken, everything on the ticket comes at once
    // and nothing is marked.
    if (const int id = ToInt(gift.Piece(1)); ToInt64(gift.Piece(0)) == Start() && !Has(id))
        GetReward(id, sold);
    else
        HandOver(0, all);
}

void EndlessChain::GiveOpened() {
    // Without a purchase nothing is given, not even a free gift at the start of the chain.
    if (std::ranges::none_of(GetLevelList(), [this](const Level& level) { return level->dangci && Has(level->id); }))
        return;
    std::vector<ItemReawrdInfo> opened;
    // AddReward must make Has true, or Next would return the same gift for ever. With 1 and 2
    // taken, 2 of them sold, free gifts 3 and 4 are collected and a sold 5 ends the loop.
    for (Level next = Next(); next && !next->dangci; next = Next()) {
        AddReward(next->id);
        std::ranges::copy(Rewards::Read(next->itemList), std::back_inserter(opened));
    }
    if (!opened.empty())
        HandOver(0, opened);
}

void EndlessChain::GetReward(int id, const std::vector<ItemReawrdInfo>& goods) {
    AddReward(id);
    HandOver(id, goods);
}

void EndlessChain::HandOver(int id, const std::vector<ItemReawrdInfo>& goods) {
    if (dialog)
        dialog->GetReward(id, goods);
    else
        Sold::Give(goods);
    // Taking a gift changes Next, on which the offer's button depends.
    TimedOffer::Update();
}

// As the player sees it

bool EndlessPayDlg::AddOpener(const std::string& opener, const std::string& layout, EndlessChain& (*chain)()) {
    return DialogManager::Add(opener, {
        .layout = layout, .again = DialogManager::Again::Nothing, .sound = "popup_tabs",
        .choose = [=](const Value&) { return chain().EndOfOffer() ? layout : ""; },
        .pass = [=](Object& object, const Value&) {
            // The link goes both ways: the dialog reads the chain, and HandOver finds the dialog
            // through it.
            auto dialog = object.Get<EndlessPayDlg>();
            dialog->m_chain = &chain();
            chain().dialog = dialog;
        }});
}

void EndlessPayDlg::InitUI() {
    if (!m_chain || !m_chain->EndOfOffer())
        return CloseAction();
    m_levelList = m_chain->GetLevelList();
    // The layout decides how many gifts are seen. Their places are kept before the first slide
    // moves a card.
    for (Object* card : m_content->Children())
        m_places.push_back(card->LocalPosition());
    if (m_chain->Look() == 2)
        At<Image>("view/scene").SetPicture("scene/fair");
    At<Countdown>("view/time").Until(m_chain->EndOfOffer(), [this] { CloseAction(); });
    m_first = FirstRow();
    InitPanel();
}

// The first one that isn't taken yet, as long as enough others follow.
int EndlessPayDlg::FirstRow() const {
    auto open = std::ranges::find_if(m_levelList, [this](const auto& level) { return !m_chain->Has(level->id); });
    // With 8 gifts and 3 cards the window starts at row 5 at the latest, also when all are taken.
    // With fewer gifts than cards it starts at 0.
    return std::clamp(int(open - m_levelList.begin()), 0, std::max(0, int(m_levelList.size() - m_places.size())));
}

void EndlessPayDlg::InitPanel() {
    for (int i = 0; i < int(m_places.size()); ++i) {
        Object& card = *m_content->ChildAt(i);
        // A slide may have been stopped halfway, leaving cards shrunken or between places.
        Tweens::Kill(&card);
        card.SetLocalPosition(m_places[size_t(i)]);
        card.SetLocalScale(1);
        UpdateItem(card, m_first + i);
    }
}

void EndlessPayDlg::UpdateItem(Object& card, int row) {
    constexpr int kOneBefore = 1389;
    card.SetActive(row < int(m_levelList.size()));
    if (!card.Active())
        return;
    const EndlessChain::Level& level = m_levelList[size_t(row)];
    auto& offer = *card.Get<OfferCard>();
    offer.Show(Rewards::Read(level->itemList));
    auto icons = Split(level->uesImg, ';');
    // The cards number their goods from 1. An empty piece leaves that picture as it is.
    for (size_t i = 0; i < icons.size(); ++i)
        if (auto icon = card.Find("goods/" + ToText(int(i) + 1) + "/icon"); icon && !icons[i].empty())
            icon->Get<Image>()->SetPicture(ItemRows::IconOf(icons[i]));
    std::string price = m_chain->PriceKey(level->dangci);
    switch (m_chain->GetItemState(level->id)) {
        case EndlessChain::Taken: return offer.SetTaken();
        case EndlessChain::Locked: return offer.Lock(kOneBefore, price.empty() ? "" : PayButton::PriceOf(price));
        case EndlessChain::Open: break;
    }
    if (level->dangci)
        offer.Sell(price, m_chain->Goods(), m_chain->Ticket(*level), {});
    else
        offer.GiveAway([this, level] { m_chain->Take(*level); });
}

void EndlessPayDlg::GetReward(int id, const std::vector<ItemReawrdInfo>& goods) {
    auto row = std::ranges::find(m_levelList, id, &EndlessPayLevelInfo::id);
    int at = int(row - m_levelList.begin()) - m_first;
    bool visible = at >= 0 && at < int(m_places.size());
    // Read before InitPanel puts the cards elsewhere. Row 4 with m_first 3 is card 1; goods
    // without a visible card come from the middle of the content object.
    Vec3 from = (visible ? *m_content->ChildAt(at) : *m_content).Position();
    for (const ItemReawrdInfo& reward : goods)
        Give(reward, from);
    m_sliding.Stop();
    int first = FirstRow();
    // Stays one row behind, so that the taken card is still there for DoAni to remove. At the end
    // of the chain FirstRow no longer grows, and the card just shows as taken.
    m_first = std::max(m_first, first - 1);
    InitPanel();
    if (first > m_first)
        m_sliding = Start(DoAni());
}

Task EndlessPayDlg::DoAni() {
    co_await Seconds(0.5f);
    Object* taken = m_content->ChildAt(0);
    Sequence::On(taken).Append(ScaleTo(taken, 1.1f, 0.1f)).Append(ScaleTo(taken, 0, 0.3f));
    co_await Seconds(0.4f);
    // The card's place among the children and m_first change together, with no wait between them.
    // So child i still shows row m_first + i if GetReward stops the slide later.
    taken->SetLast();
    ++m_first;
    int last = int(m_places.size()) - 1;
    taken->SetLocalPosition(m_places.back());
    UpdateItem(*taken, m_first + last);
    ScaleTo(taken, 1, 0.2f).SetDelay(0.3f);
    for (int i = 0; i < last; ++i)
        MoveLocal(m_content->ChildAt(i), m_places[size_t(i)], 0.2f);
}
