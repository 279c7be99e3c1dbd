/*
 * Ties a friend on the map to their order. A task asks Orders for news each second, while
 * UpdateTipObj, called when orders change, looks the order up again and sets the bubble and the
 * friend's temper by its state. Taps and the event from the order window both end in HandOver when
 * the order is complete. m_orderInfo is empty when the friend has no order, and the state incd
 * counts as having none for bubble and taps alike. The moving figure is a child object with its
 * own RoleAni, so layer, order and look have to be passed on to it.
 */
#include "game/life/people/RoleItem.h"

#include <utility>

#include "engine/assets/Layouts.h"
#include "engine/core/Object.h"
#include "engine/core/Strings.h"
#include "engine/data/Store.h"
#include "engine/input/Collider.h"
#include "engine/sound/Sounds.h"
#include "game/board/ItemSceneTips.h"
#include "game/core/CommondInfo.h"
#include "game/core/EventManager.h"
#include "game/core/GameData.h"
#include "game/core/rows/PlayerRows.h"
#include "game/land/ItemCreateManager.h"
#include "game/life/people/OrderLesson.h"
#include "game/life/people/Orders.h"
#include "game/life/people/RoleAni.h"
#include "game/ui/DialogManager.h"

COMPONENT(RoleItem, BaseItem);

constexpr Vec3 kBesideFace{0.65f, 1.48f};  // between cells: bubbles leave it free, and what lies behind

// Registers the class for the whole family of friends while the program starts.
static const bool s_class = ItemCreateManager::items.OfFamily(ItemInfo::friends, Use<RoleItem>);

void RoleItem::OnCreate() {
    // The finger finds the face, too.
    Owner().Get<Collider>()->SetPolygons({{{-0.6f, -0.2f}, {-0.45f, 0.5f}, {-0.3f, 0.9f}, {0.3f, 0.9f}, {0.45f, 0.5f}, {0.6f, -0.2f}, {0, -0.5f}}});
    m_roleAni = Layouts::Create("friend", &Owner())->Get<RoleAni>();
    EventManager::Hear(true, this, {
        {EventType::UPDATEBAGEINFO, &RoleItem::OnBagChanged},
        {EventType::GETORDERREWARD, &RoleItem::OnGetReawrdOrder},
        {EventType::ADDROLEDRESSEVENT, &RoleItem::OnDressed},
        {EventType::REMOVEROLEDRESSEVENT, &RoleItem::OnDressed},
    });
    itemscentTips = Layouts::Create("ItemSceneTips", &Owner())->Get<ItemSceneTips>();
    itemscentTips->Owner().SetActive(false);
    itemscentTips->Owner().SetLocalPosition(kBesideFace);
    Orders::changed.Listen(this, [this] { UpdateTipObj(); });
}

void RoleItem::updateItemSprite(const Rec<MapTileInfo>& tileInfo) {
    // Has to be read before the base method runs, because afterwards m_tileInfo no longer tells a
    // first call from a later one. Later updates then leave the running motion alone.
    bool isNew = !m_tileInfo;
    BaseItem::updateItemSprite(tileInfo);
    if (isNew)
        m_roleAni->LoadAni(m_itemInfo->itemId);
    UpdateTipObj();
    // One task for each friend: a second one would ask for news twice as often.
    if (!m_orderState.Running())
        m_orderState = Start(FollowOrder());
}

void RoleItem::UpdateSortOrder(int index) {
    BaseItem::UpdateSortOrder(index);
    // The base method comes first; the figure then copies what the item's own sprite has been
    // given.
    auto place = Owner().Get<Sprite>();
    auto figure = m_roleAni->Owner().Get<Figure>();
    figure->SetLayer(place->GetLayer());
    figure->SetOrder(place->Order());
}

void RoleItem::Mark(Look look) {
    BaseItem::Mark(look);
    m_roleAni->Owner().Get<Figure>()->SetLook(look);
}

// Orders

Task RoleItem::FollowOrder() {
    constexpr int kHeardUpTo = 6;  // friends; more of them would never be quiet
    // Runs as long as the task does. The wait at the end gives control back to the game between
    // two rounds.
    for (;;) {
        Orders::News news = Orders::Step(m_itemInfo->itemId);
        if (news == Orders::Wished && GameData::Instance().playInfo->roleLevel <= kHeardUpTo)
            Sounds::Play("order_appear");
        if (news == Orders::Cooked)
            Sounds::Play("order_complete");
        // Until one has been served, an arrow tells where to look: at the first order, and at what is done.
        bool first = news == Orders::Wished && GameData::Instance().orderInfoList.size() == 1;
        // The arrow stays until the friend is tapped, where ClickPrefaItem removes it.
        if ((first || news == Orders::Cooked) && Store::Int(Orders::kServed) == Orders::NeverServed)
            ShowJianTou(8);
        if (first && Store::Int(Orders::kServed) == Orders::NeverServed)
            OrderLesson::Begin();
        itemscentTips->SetFestive(Orders::GivesStars());
        co_await Seconds(1);
    }
}

// Orders may report a change before the first updateItemSprite, when there is no item yet.
void RoleItem::UpdateTipObj() {
    if (!m_itemInfo)
        return;
    m_orderInfo = GameData::Instance().GetOrderByRoleId(m_itemInfo->itemId);
    bool shown = m_orderInfo && m_orderInfo->state != OrderInfo::incd;
    bool done = shown && m_orderInfo->state == OrderInfo::complete, cooks = shown && m_orderInfo->state == OrderInfo::inproduction;
    // Sad moments are left for a wish that is neither cooking nor done.
    m_roleAni->isGlad = !shown || done || cooks;
    itemscentTips->Owner().SetActive(shown);
    if (!shown)
        return;
    itemscentTips->UpdateIcon(m_orderInfo->iconId, done ? ItemSceneTips::Gift : cooks ? ItemSceneTips::Busy : ItemSceneTips::Wish);
    // Done goes before the red mark, which means that the materials are there; a wish that lacks
    // some, or is cooking, has no mark.
    if (done)
        itemscentTips->ShowDone();
    else if (m_orderInfo->state == OrderInfo::materialEnough)
        itemscentTips->ShowRed();
    else
        itemscentTips->HideAll();
}

void RoleItem::OnBagChanged(const EventData&) {
    if (m_orderInfo)
        Orders::Refresh(*m_orderInfo);
}

// The caller makes sure that there is an order. The sound follows only when Orders has really
// handed it over.
void RoleItem::HandOver(bool moveCamera) {
    if (Orders::HandOver(*m_orderInfo, Board(), m_tileInfo->localPos, Owner().Position(), moveCamera))
        Sounds::Play("order_claim");
}

// From the window in which all orders are.
void RoleItem::OnGetReawrdOrder(const EventData& event) {
    // Each friend hears this event, so the id in it decides whose order is meant. Data that isn't
    // text is ignored.
    const auto* roleId = event.data.If<std::string>();
    if (roleId && m_orderInfo && m_orderInfo->roleId == *roleId)
        HandOver(true);
}

// Taps

int RoleItem::TapHint() const {
    // Follows the same split as ClickPrefaItem, except for inguid, so that the hint fits what the
    // tap will do.
    constexpr int kHandsOver = 95101, kWishes = 95102, kSaysHello = 95103;
    if (!m_orderInfo || m_orderInfo->state == OrderInfo::incd)
        return kSaysHello;
    return m_orderInfo->state == OrderInfo::complete ? kHandsOver : kWishes;
}

void RoleItem::ClickPrefaItem() {
    if (CommondInfo::usemagent)
        return;
    ClickAni();
    m_roleAni->Greet();
    if (auto arrow = Owner().Find("jianTou"))
        arrow->Destroy();
    // The exchange stands first so that the flag is cleared by this tap in any case, and goes
    // before whatever has been ordered.
    if (std::exchange(inguid, false) || !m_orderInfo || m_orderInfo->state == OrderInfo::incd)
        return OpenWardrobe();
    if (m_orderInfo->state == OrderInfo::complete)
        return HandOver(false);
    DialogManager::Call("OpenOrderDlg", m_itemInfo->itemId);
}

// Those who have something to change into, when the player is no beginner.
bool RoleItem::HasWardrobe() const {
    constexpr int kLevel = 9;
    const PlayInfo& player = *GameData::Instance().playInfo;
    int role = ToInt(m_itemInfo->itemId);
    // A list with one entry holds nothing to change into.
    return player.playerLevel >= kLevel && player.GetRoleDressInfo(role) &&
           PlayerRows::GetDressListInfoByRoleId(role).size() > 1;
}

void RoleItem::OpenWardrobe() const {
    // The window is asked for only when there is a wardrobe. If there is none, or the window
    // doesn't open, the tap is still heard.
    if (!HasWardrobe() || !DialogManager::Call("OpenYiGuiDlog", m_itemInfo->itemId))
        Sounds::Play("object_tap");
}

// What is worn isn't touched: HideTestDress loads the friend without a figure's name, which brings
// the costume back, and sets the order to 0 again.
void RoleItem::ShowTestDress(const std::string& figure) {
    m_roleAni->LoadAni(m_itemInfo->itemId, figure);
    UpdateSortOrder(1);
}

void RoleItem::HideTestDress() {
    m_roleAni->LoadAni(m_itemInfo->itemId);
    UpdateSortOrder(0);
}

// Sent for putting on and taking off alike; LoadAni looks up what is worn now.
void RoleItem::OnDressed(const EventData& event) {
    const auto* roleId = event.data.If<std::string>();
    if (roleId && m_itemInfo && m_itemInfo->itemId == *roleId)
        m_roleAni->LoadAni(*roleId);
}
