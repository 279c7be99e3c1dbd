/*
 * Puts numbers, arrows, bubbles and marks over items and pays what pets find. A number is made by
 * RewardNumber beside the item, moved by PlaceFreely to a free spot and then run by Play, which
 * destroys it at the end. The lists of numbers hold references that turn empty once the object is
 * gone, so they are swept before use. The bubble is one object kept in m_itemTips and reused until
 * HideItemTips, while ShowMarks matches the marks to what the hooks ask for.
 */
#include <algorithm>

#include "engine/anim/Tween.h"
#include "engine/assets/Layouts.h"
#include "engine/core/Random.h"
#include "engine/core/Scene.h"
#include "engine/core/Strings.h"
#include "engine/draw/Image.h"
#include "engine/draw/Label.h"
#include "engine/draw/View.h"
#include "engine/input/Collider.h"
#include "engine/sound/Sounds.h"
#include "game/board/BaseItem.h"
#include "game/board/GameMapInfoManager.h"
#include "game/board/ItemPanel.h"
#include "game/board/ItemSceneTips.h"
#include "game/board/MergeExp.h"
#include "game/core/EventManager.h"
#include "game/core/Hooks.h"
#include "game/core/ItemIds.h"
#include "game/core/Texts.h"
#include "game/core/rows/ItemRows.h"
#include "game/ui/MapSigns.h"
#include "game/ui/Rewards.h"

constexpr int kFarthest = 60;  // beyond any board's edge
constexpr int kCoinBuff = 12027, kStaminaBuff = 12029;

// Neighbours that come together, as out of a merge of five, pay together: no number lies on another.
static void PlaceFreely(Object* number, Vec3 place) {
    constexpr float kWide = 78 * View::unit, kHigh = 27 * View::unit;
    constexpr float kTouch = 0.999f;  // one that stands right above another doesn't cover it, however it was rounded
    constexpr int kMost = 4;          // one above the other
    static std::vector<Ref<Object>> s_numbers;
    // The list is shared by all items, and covers reads the position of its entries, so ended
    // numbers must go first.
    std::erase_if(s_numbers, [](const Ref<Object>& other) { return !other; });
    auto covers = [&](const Ref<Object>& other) {
        Vec3 apart = other->Position() - place;
        return std::abs(apart.x) < kWide && std::abs(apart.y) < kHigh * kTouch;
    };
    // Each round climbs over one number: with others at heights 0 and 27 units, a new one at 0
    // goes to 27 and then to 54. After four rounds it stays where it is, even if it still covers
    // something.
    for (int i = 0; i < kMost; ++i)
        if (auto other = std::ranges::find_if(s_numbers, covers); other != s_numbers.end())
            place.y = (*other)->Position().y + kHigh;
    number->SetPosition(place);
    s_numbers.emplace_back(number);
}

// Beside the item, so that it neither moves nor ends with it. It only shows: what is paid doesn't depend on it.
static Object* RewardNumber(const Object& item, const std::string& itemId, int num, float above) {
    Object* number = Layouts::Create("addItemNum", item.Parent());
    if (!PartOf<Image>(number->Find("body/icon")) || !PartOf<Label>(number->Find("body/Text")))
        return nullptr;
    PlaceFreely(number, item.Position() + Vec3(0, above, -2));
    number->At<Image>("body/icon").SetPicture(ItemRows::IconOf(itemId));
    number->At<Label>("body/Text").SetText("+" + ToText(num));
    return number;
}

static void Play(Object* number, float wait) {
    if (!number)
        return;
    auto body = number->Find("body");
    // Invisible while it waits, but it holds its place already, so later numbers avoid it. After
    // the wait it lives for one second: 0.1 + 0.1 + 0.1 + 0.5 + 0.2.
    number->SetAlpha(0);
    Sequence rise = Sequence::On(number);
    rise.Wait(wait).Call([number = Ref<Object>(number)] { number->SetAlpha(1); });
    rise.Append(ScaleTo(body, 1, 0.1f).SetEase(Ease::OutSine)).Wait(0.1f);
    rise.Append(ScaleTo(body, 0.85f, 0.1f).SetEase(Ease::OutSine)).Wait(0.5f);
    rise.Append(ScaleTo(body, 1.05f, 0.2f).SetEase(Ease::OutSine)).Join(FadeTo(number, 0.05f, 0.2f));
    rise.OnEnd([number = Ref<Object>(number)] { number->Destroy(); });
}

// Each waits for those before it and stands a little higher.
void BaseItem::ShowAddItem(const std::string& itemId, int num) {
    if (num < 1)
        return;
    std::erase_if(addItemList, [](const Ref<Object>& number) { return !number; });
    // Only numbers still alive count. With two of them the wait is 0.6 seconds and the height 1 +
    // 1.3 * 0.6 = 1.78.
    float wait = 0.3f * float(addItemList.size());
    Object* number = RewardNumber(Owner(), itemId, num, 1 + 1.3f * wait);
    addItemList.emplace_back(number);
    Play(number, wait);
}

void BaseItem::PlayAddItem() {
    // ShowAddItem drops an amount of zero without queueing it, so when there are no coins the
    // second number doesn't wait for them.
    ShowAddItem(ItemIds::coins, m_itemInfo->addCoin);
    auto [icon, amount] = Board().Earned(*m_itemInfo);
    ShowAddItem(icon, amount);
}

int BaseItem::ExpOf(const ItemInfo& info) { return MergeExp::Of(info.addExp).points; }

void BaseItem::ShowNumber(const Object& over, const std::string& itemId, int num) { Play(RewardNumber(over, itemId, num, 1), 0); }

// What a pet finds when so much stamina is spent: so many times in a hundred
static int Found(int buffId, int tili, int chance) {
    float buff = Hooks::petBuff(buffId);
    // Rolls below chance win. The added 1 keeps a small win from being rounded down to nothing: a
    // buff of 0.5 with 5 stamina gives int(2.5) + 1 = 3.
    return buff == 0 || Random::Range(0, 100) >= chance ? 0 : int(buff * float(tili)) + 1;
}

void BaseItem::PetBuffBackMainTili(int tili) {
    // Found adds 1 even to nothing, so without this test a spend of 0 could bring stamina.
    if (tili != 0)
        Rewards::Earn(ItemIds::kStamina, Found(kStaminaBuff, tili, 20), Owner().Position());
}

void BaseItem::PetBuffBackCoin(int tili) {
    Rewards::Earn(ItemIds::kCoins, Found(kCoinBuff, tili, 30), Owner().Position());
}

void BaseItem::UserTiLiScore(int tili) {
    EventManager::dispatchEvent(EventType::USETILIADDSCOREEVENT, std::pair(Owner().Position(), tili));
    tiLiUsed(Board().Kind(), *this, tili);
}

// Its time begins as soon as no open panel hides it.
static Task Point(Ref<Object> arrow, Vec2 place, float seconds) {
    co_await Until([=] { return !arrow || !ItemPanel::Covered().Holds(place); });
    if (arrow)
        arrow->Destroy(seconds);
}

void BaseItem::ShowJianTou(float seconds) {
    // An arrow that is still there gives way to the new one, and its task finds the reference
    // empty and ends.
    if (auto old = Owner().Find("jianTou"))
        old->Destroy();
    Object* arrow = Layouts::Create("jianTou", &Owner());
    ItemSceneTips::Uncover(Owner(), arrow);
    ItemSceneTips::pointedAt(Board().Kind(), Owner());
    constexpr float kOverBubble = 0.37f;  // from its upper edge
    if (auto sign = Owner().Find("ItemSceneTips"); sign && sign->Active()) {
        // A sign 1.2 high at scale 1 has a half of 0.6, so the arrow stands 0.97 above the sign's
        // position.
        const float half = sign->ChildAt(0)->Size().y / 2 * sign->LocalScale().y;
        arrow->SetLocalPosition(sign->LocalPosition() + Vec3(0, half + kOverBubble));
    }
    Object* picture = arrow->ChildAt(0);
    // The child sways and not the arrow, so the arrow's own position, used below, stays fixed.
    MoveLocalY(picture, picture->LocalPosition().y + 14, 0.4f).Sway();
    Tasks::Start(&Scene::Root(), Point(arrow, (m_tileInfo->Stand() + arrow->LocalPosition()).XY(), seconds));
}

void BaseItem::ShowLimitOpenTips() {
    if (Board().ShowWay(*this))
        return Sounds::Play("object_tap");
    Hooks::showTip(Texts::clearFirst);
    Cell cell = Cell::Of(m_tileInfo->localPos);
    // The first ring that has a tile ends the search, even if no item stands on that tile.
    for (int ring = 1; ring < kFarthest; ++ring)
        if (auto tile = Board().Map().GetNeedOpenTile(cell, ring)) {
            if (Object* item = Board().GetItemByLoacl(Cell::Of(tile->localPos))) {
                item->Send("ShowJianTou", 3.f);
                EventManager::dispatchEvent(EventType::MOVECAMERA, item->Position());
            }
            break;
        }
    Sounds::Play("object_tap");
}

void BaseItem::ShowItemTips(const std::string& itemId) {
    // Makes sure that m_itemTips exists before it is used; the picture itself comes from
    // UpdateIcon.
    ShowBubble("");
    m_itemTips->Get<ItemSceneTips>()->UpdateIcon(itemId, ItemSceneTips::Gift);
}

void BaseItem::ShowSuccessor(const std::string& itemId) {
    ShowBubble("");
    m_itemTips->Get<ItemSceneTips>()->UpdateIcon(itemId, ItemSceneTips::Change);
}

void BaseItem::ShowBubble(const std::string& picture) {
    if (!m_itemTips)
        m_itemTips = Layouts::Create(Board().Kind() == MapKind::Main ? "ItemReady" : "ItemSceneTips", &Owner());
    m_itemTips->At<Image>("bubble/icon").SetPicture(picture);
}

// Another one may take its place in the same frame.
void BaseItem::HideItemTips() {
    if (auto tips = std::exchange(m_itemTips, nullptr))
        tips->Destroy();
}

bool BaseItem::IsWanted() const {
    std::vector<std::string> pictures;
    marks(Board().Kind(), *this, pictures);
    // Only the ending counts, so "beast/wanted" passes, while a picture that ends otherwise is
    // shown as a mark but reserves nothing.
    return std::ranges::any_of(pictures, [](const std::string& picture) { return picture.ends_with("/wanted"); });
}

// Of all that is wanted a tap spends only what is worth money or magic: the rest it brings to who waits for it.
bool BaseItem::IsToSpare() const {
    // False only for a wanted pickup with no second copy to give; with two, one can go and the
    // other is left for whoever waits.
    return m_itemInfo->kindType != ItemInfo::Pickup || !IsWanted() || Board().GetItemsToGive(m_itemInfo->itemId).size() > 1;
}

bool BaseItem::IsWithinReach() const {
    constexpr Vec3 kHeart{0, 0.25f};  // above its feet
    const Collider* hit = Collider::Topmost(Owner().Position() + kHeart);
    return hit && (&hit->Owner() == &Owner() || hit->Owner().IsUnder(Owner())) && !MapSign::Covers(Owner());
}

// One above the other
void BaseItem::ShowMarks() {
    std::vector<std::string> pictures;
    // A locked or closed cell leaves the list empty, which removes all marks below.
    if (m_itemInfo && !m_tileInfo->limit && m_tileInfo->IsOpen())
        marks(Board().Kind(), *this, pictures);
    // Surplus marks are destroyed before resize drops the references: with three shown and one
    // asked for, those at 1 and 2 go.
    for (size_t i = pictures.size(); i < m_marks.size(); ++i)
        m_marks[i]->Destroy();
    m_marks.resize(pictures.size());
    for (size_t i = 0; i < pictures.size(); ++i) {
        // A mark that stays only changes its picture, so its sway is not started anew. New ones
        // stand at 0, 34, 68 and so on.
        if (!m_marks[i]) {
            m_marks[i] = Layouts::Create("ItemMark", &Owner());
            auto icon = m_marks[i]->Find("icon");
            icon->SetLocalPosition({0, 34 * float(i)});
            MoveLocalY(icon, icon->LocalPosition().y + 8, 1.5f).Sway();
        }
        m_marks[i]->At<Image>("icon").SetPicture(pictures[i]);
    }
}
