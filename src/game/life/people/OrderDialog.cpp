/*
 * Keeps a card and a face for each order shown, and the chosen friend beside them. UpdateView runs
 * at the start, whenever Orders::changed fires, and each second: it drops entries whose order is
 * gone, makes sure that m_roleId names one that is there, and calls ShowFriend. That redraws every
 * entry, but loads the figure only when m_shown differs from m_roleId. Select changes m_roleId and
 * takes the same path from ShowFriend on.
 */
#include "game/life/people/OrderDialog.h"

#include <algorithm>

#include "engine/anim/Tween.h"
#include "engine/core/Lists.h"
#include "engine/core/Strings.h"
#include "engine/draw/Image.h"
#include "engine/sound/Sounds.h"
#include "engine/widgets/Toggle.h"
#include "game/core/CommonUtils.h"
#include "game/core/EventManager.h"
#include "game/core/GameData.h"
#include "game/core/Texts.h"
#include "game/core/TimeUtil.h"
#include "game/core/rows/ItemRows.h"
#include "game/life/people/OrderItem.h"
#include "game/life/people/OrderLesson.h"
#include "game/life/people/Orders.h"
#include "game/life/people/RoleAni.h"
#include "game/ui/WaitPrice.h"

COMPONENT(OrderDialog, BaseDialog, OnValueChanged, ClickFriend, ClickYiGuiBtn);

constexpr int kReady = 95105, kWishes = 95106, kMake = 130, kWhatTheyBring = 120;
constexpr int kKnowsOrders = 6;  // the player's level

static const bool s_opener = DialogManager::Add("OpenOrderDlg", {
    .layout = "DialogOrder", .again = DialogManager::Again::Nothing, .sound = "popup_tabs",
    .pass = [](Object& dialog, const Value& roleId) {
        // Opened without an id, m_roleId stays empty, and UpdateView chooses the friend of the
        // first entry.
        if (const auto* role = roleId.If<std::string>())
            dialog.Get<OrderDialog>()->m_roleId = *role;
    }});

void OrderDialog::InitUI() {
    // The first child of each row is the model that AddEntry copies, so the layout must have one
    // in both. The models stay hidden, and each copy is switched on by itself.
    m_card = m_cards->Content()->ChildAt(0);
    m_face = Owner().Find("view/friends")->ChildAt(0);
    OrderLesson::FoundWindow();
    m_card->SetActive(false);
    m_face->SetActive(false);
    At<Label>("view/shop/orderPanel/noOrder/tsTf").SetText(Texts::WithSprites(kWhatTheyBring));
    auto tabs = Owner().Find("view/shop/tabs");
    tabs->ChildAt(0)->Get<Toggle>()->SetOn(true);
    // Still hidden at level 6, there from level 7 on.
    tabs->SetActive(GameData::Instance().playInfo->playerLevel > kKnowsOrders);
    Orders::changed.Listen(this, [this] { UpdateView(); });
    EventManager::addEventListener(EventType::ADDROLEDRESSEVENT, {this, &OrderDialog::OnDressed});
    UpdateView();
    Start(EachSecond());
}

// The pills show the time left, so the view is drawn anew each second even if no order has changed
// its state.
Task OrderDialog::EachSecond() {
    for (;;) {
        co_await Seconds(1);
        UpdateView();
    }
}

void OrderDialog::OnValueChanged(int page) {
    Sounds::Play("window_qieye");
    Owner().Find("view/shop/orderPanel")->SetActive(page == 0);
    Owner().Find("view/shop/cookBook")->SetActive(page == 1);
    Owner().Find("view/shop/materials")->SetActive(page == 2);
}

// Cards and faces keep their places while the window is open. A wish that comes meanwhile would move them under a finger: it is
// there when the window opens again.
void OrderDialog::UpdateView() {
    // A copy, because the lines below erase and sort, and the game's own list must keep its
    // entries and their order.
    std::vector<Rec<OrderInfo>> orders = GameData::Instance().orderInfoList;
    std::erase_if(orders, [](const auto& order) { return order->state == OrderInfo::incd; });
    // Orders in the same state keep the order they had. This matters only when entries are built,
    // as those already there aren't sorted again.
    std::ranges::stable_sort(orders, {}, &OrderInfo::state);
    // The test also destroys the card and the face. That works because erase_if asks it exactly
    // once for each entry.
    std::erase_if(m_orderList, [&](const Entry& entry) {
        bool gone = !Holds(orders, entry.order);
        if (gone) {
            entry.card->Owner().Destroy();
            entry.face->Destroy();
        }
        return gone;
    });
    // Entries are built only when none is left. With two on show, a third order gets no card; once
    // both are gone, the same pass builds all that there are by then.
    if (m_orderList.empty())
        for (const auto& order : orders)
            AddEntry(order);
    Owner().Find("view/shop/orderPanel/noOrder")->SetActive(orders.empty());
    Owner().Find("view/shop/orderPanel/said")->SetActive(!orders.empty());
    // If there are orders, there are entries as well, since an empty list has just been filled; so
    // front() is valid here.
    if (!orders.empty() && std::ranges::none_of(m_orderList, [&](const Entry& entry) { return entry.order->roleId == m_roleId; }))
        m_roleId = m_orderList.front().order->roleId;
    ShowFriend();
}

void OrderDialog::AddEntry(const Rec<OrderInfo>& order) {
    Object* card = m_card->Copy(m_card->Parent());
    Object* face = m_face->Copy(m_face->Parent());
    card->SetActive(true);
    face->SetActive(true);
    face->Get<Button>()->argument = order->roleId;
    card->Get<OrderItem>()->UpdateOrderInfo(order);
    m_orderList.push_back({order, card->Get<OrderItem>(), face});
}

static const char* DiscOf(bool chosen) { return chosen ? "skin/disc_done" : "skin/disc"; }

void OrderDialog::UpdateFace(const Entry& entry, bool chosen) {
    const OrderInfo& order = *entry.order;
    struct Pill {
        const char* picture;
        std::string text;
    };
    // Three states have a pill of their own; every other one gets the dark pill with the wish.
    const Pill pill = order.state == OrderInfo::complete         ? Pill{"skin/pill_green", Texts::Of(kReady)}
                      : order.state == OrderInfo::inproduction   ? Pill{"skin/pill_blue", TimeUtil::FormatTime(order.leftTime)}
                      : order.state == OrderInfo::materialEnough ? Pill{"skin/pill_orange", Texts::Of(kMake)}
                                                                 : Pill{"skin/pill_dark", Texts::Of(kWishes)};
    entry.face->At<Image>("head").SetPicture(CommonUtils::GetHeadNameById(order.roleId));
    entry.face->At<Image>("state").SetPicture(pill.picture);
    entry.face->At<Label>("state/text").SetText(pill.text);
    entry.face->Get<Image>()->SetPicture(DiscOf(chosen));
    entry.face->SetLocalScale(chosen ? 1.12f : 1);
}

void OrderDialog::Select(const std::string& roleId) {
    m_roleId = roleId;
    Sounds::Play("button_click");
    // The cards are on the first page, so a choice puts its tab on again.
    Owner().Find("view/shop/tabs")->ChildAt(0)->Get<Toggle>()->SetOn(true);
    ShowFriend();
}

// Each speaks in an own way of a meal that is wished for, on the fire, or done.
static int SpeechOf(const OrderInfo& order) {
    constexpr int kSpeeches = 95110;
    int level = GameData::GetRoleLevel(ToInt(order.roleId));
    int said = order.state == OrderInfo::complete ? 2 : order.state == OrderInfo::inproduction ? 1 : 0;
    // Each level has three texts in a row. Level 2 with a meal on the fire gives 95110 + 6 + 1 =
    // 95117; a level below zero counts as 0.
    return kSpeeches + 3 * std::max(0, level) + said;
}

// No arrow leads a beginner to spend something.
static bool CostsGems(const OrderInfo& order) {
    return order.state == OrderInfo::inproduction && WaitPrice::Of(order.leftTime) > 0;
}

void OrderDialog::ShowFriend() {
    for (const Entry& entry : m_orderList) {
        bool chosen = entry.order->roleId == m_roleId;
        entry.card->UpdateView();
        entry.card->At<Image>("friend").SetPicture(DiscOf(chosen));
        entry.card->Owner().Find("jianTou")->SetActive(chosen && OrderLesson::PointsAtCards() && !CostsGems(*entry.order));
        UpdateFace(entry, chosen);
        if (!chosen)
            continue;
        At<Label>("view/shop/orderPanel/said/text").SetText(Texts::Of(SpeechOf(*entry.order)));
        auto& role = At<RoleAni>("view/who/role");
        role.isGlad = entry.order->state == OrderInfo::complete || entry.order->state == OrderInfo::inproduction;
        // The exchange stores the new friend and returns the former one. While they are the same,
        // the figure, the title and the scroll position are left alone; otherwise each second
        // would load the figure again and pull the row back under a finger.
        if (std::exchange(m_shown, m_roleId) == m_roleId)
            continue;
        role.LoadAni(m_roleId);
        Owner().Find("view/who/yiGui")->SetActive(DialogManager::HasOpener("OpenYiGuiDlog") &&
                                                  GameData::Instance().HasDress(ToInt(m_roleId)));
        if (Rec<ItemInfo> role = ItemRows::GetItemInfoById(m_roleId))
            At<Label>("view/shop/caitiao/title").SetText(Texts::Of(ToInt(role->itemName)));
        m_cards->GlideTo(m_cards->OffsetOf(entry.card->Owner()), 0.3f);
    }
}

void OrderDialog::OnDressed(const EventData&) {
    // With nobody noted as shown, ShowFriend takes the same friend for a new one and loads the
    // figure again.
    m_shown.clear();
    ShowFriend();
}

void OrderDialog::ClickYiGuiBtn() { DialogManager::Call("OpenYiGuiDlog", m_roleId); }
