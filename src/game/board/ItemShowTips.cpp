/*
 * Builds a panel with an item's family in lines of six and places it near the item. Open and
 * ShowInDialog only fill in the fields and make the panel transparent; OnFirstFrame does the rest,
 * so the fields have to be set before it. ShowFamily lays out two blocks of rows and perhaps a
 * joint item beside them, and each row is a copy of one template, made by AddRow. Whether an item
 * counts as found comes from the board, or from the player's book where there is none.
 */
#include "game/board/ItemShowTips.h"

#include <algorithm>
#include <tuple>

#include "engine/anim/Tween.h"
#include "engine/assets/Layouts.h"
#include "engine/core/Log.h"
#include "engine/core/Object.h"
#include "engine/core/Scene.h"
#include "engine/core/Strings.h"
#include "engine/draw/Image.h"
#include "engine/draw/Label.h"
#include "engine/draw/View.h"
#include "game/board/ItemFamily.h"
#include "game/core/CommonUtils.h"
#include "game/core/GameModelManager.h"
#include "game/core/ItemIds.h"
#include "game/core/PlayerView.h"
#include "game/core/Texts.h"

COMPONENT(ItemShowTips, Component, ShowInDialog);

constexpr int kInLine = 6;
constexpr float kCell = 97, kRim = 27, kJointWidth = 130;

static GameModelManager& Tables() { return GameModelManager::Instance(); }

Object* ItemShowTips::Open(const std::string& itemId, Vec3 pos, ItemCreateFactory* board) {
    auto canvas = Scene::Find("Canvas");
    // A board is required here, while the rest of the class gets by without one. No canvas or an
    // empty first row gives no panel.
    Object* panel = canvas && !board->FamilyOf(itemId).first.empty() ? Layouts::Create("ItemTips", canvas) : nullptr;
    if (auto tips = PartOf<ItemShowTips>(panel)) {
        tips->itemId = itemId;
        tips->pos = pos;
        tips->board = board;
        panel->SetAlpha(0);
    }
    return panel;
}

void ItemShowTips::ShowInDialog(std::pair<std::string, Ref<Object>> shown) {
    std::tie(itemId, itemObj) = shown;
    pos = itemObj->Position();
    m_scale = 0.8f;
    Owner().SetAlpha(0);
    Owner().Destroy(2);
}

void ItemShowTips::OnUpdate() {
    // Only ShowInDialog sets itemObj, so a panel from Open isn't watched here.
    if (itemObj && (itemObj->Position() - pos).Length() > 0.2f)
        Owner().Destroy();
}

void ItemShowTips::OnFirstFrame() {
    if (!board)
        board = ItemCreateFactory::Shown();
    // The order matters: ShowFamily sets the size from which SetTitemTipsPost works out the place,
    // and only then may the panel be seen.
    ShowFamily();
    SetTitemTipsPost();
    Owner().SetAlpha(1);
    Owner().SetLocalScale(0.7f * m_scale);
    ScaleTo(&Owner(), m_scale, 0.16f).SetEase(Ease::OutBack);
}

// Rows

// So many lines high, and no wider than its items.
static Vec2 SizeOf(size_t items) {
    int count = int(items);
    // Eight items take six cells by two lines, 582 by 194. A single one still gets the width of
    // two cells, and none takes no room at all.
    return {kCell * float(std::clamp(count, count == 0 ? 0 : 2, kInLine)), kCell * float((count + kInLine - 1) / kInLine)};
}

bool ItemShowTips::Found(const std::string& id) const {
    return m_isOpen || (board ? board->HasMet(id) : PlayerView::Now().bookState(id) != 0);
}

void ItemShowTips::ShowFamily() {
    ItemFamily family = board ? board->FamilyOf(itemId) : ItemFamily::Of(itemId);
    // Found reads it, so it has to be set before any row is filled.
    m_isOpen = family.isOpen;
    Vec2 first = SizeOf(family.first.size()), second = SizeOf(family.second.size());
    float width = std::max(first.x, second.x), joint = family.joint.empty() ? 0 : kJointWidth;
    Owner().SetSize({kRim + width + joint, kRim + first.y + second.y});
    UpdateItem(Owner().Find("content"), family.first);
    // Each block is moved by half the other's height, so that they meet without a gap: with
    // heights of 194 and 97 their middles are at 48.5 and -97, and they touch at -48.5.
    Owner().Find("content")->SetLocalPosition({-joint / 2, second.y / 2});
    UpdateItem(Owner().Find("content2"), family.second);
    Owner().Find("content2")->SetLocalPosition({-joint / 2, -first.y / 2});
    auto compItem = Owner().Find("compItem");
    compItem->SetActive(joint > 0);
    if (joint == 0)
        return;
    compItem->SetLocalPosition({width / 2, 0});
    // Open as soon as the last item of either block is found. A family with a joint needs items in
    // both, as back() is taken from each.
    AddRow(compItem, family.joint, false)->Find("lock")->SetActive(!Found(family.first.back()) && !Found(family.second.back()));
}

// An arrow leads to what a thing becomes, and from one kind to the next: a field to its crop, a last part to its statue. Juices,
// dishes and chests that don't merge into each other only stand side by side.
static bool LeadsTo(const std::string& id, const std::string& next) {
    Rec<ItemInfo> item = Tables().GetItemInfoById(id), other = Tables().GetItemInfoById(next);
    return !item || !other || item->composeId == next || item->itemType != other->itemType || item->kindType != other->kindType;
}

void ItemShowTips::UpdateItem(Object* content, const std::vector<std::string>& itemIds) {
    content->SetSize(SizeOf(itemIds.size()));
    size_t open = 0;  // up to the one after the last that was found
    // If items 0 and 2 are found, open becomes 4: items 0 to 3 have no lock, though 1 and 3 are
    // still grey. If none is found, all are locked.
    for (size_t i = 0; i < itemIds.size(); ++i)
        if (Found(itemIds[i]))
            open = i + 2;
    for (size_t i = 0; i < itemIds.size(); ++i) {
        // The last item has no next one; the test also keeps itemIds[i + 1] below within the list.
        const bool endsLine = i + 1 == itemIds.size() || i % kInLine == kInLine - 1;
        Object* row = AddRow(content, itemIds[i], !endsLine && LeadsTo(itemIds[i], itemIds[i + 1]));
        row->Find("lock")->SetActive(i >= open);
    }
}

Object* ItemShowTips::AddRow(Object* content, const std::string& id, bool hasArrow) {
    LogInfo("%s", id.c_str());
    Object* row = Owner().Find("item")->Copy(content);
    row->SetActive(true);
    row->SetLocalPosition({});
    Image& icon = row->At<Image>("icon");
    icon.SetPicture(Tables().IconOf(id));
    icon.Fit();
    icon.SetLook(Found(id) ? Look::Normal : Look::Grey);
    row->Find("jiantou")->SetActive(hasArrow);
    bool chosen = id == itemId;
    row->Find("effect")->SetActive(chosen);
    if (chosen) {
        PlayXxAni(row->Find("effect/one"), 1);
        PlayXxAni(row->Find("effect/two"), -1);
    }
    row->At<Label>("num").SetText(ToText(board ? board->GetItemNumById(id) : 0));
    ShowGift(row, id);
    return row;
}

// Bags of energy, coins or gems tell how much is in them: the picture book has it in place of a name.
void ItemShowTips::ShowGift(Object* row, const std::string& id) const {
    static const std::map<std::string, const char*> kCurrencies{
        {FamilyIds::orbs, ItemIds::energy}, {FamilyIds::coins, ItemIds::coins}, {FamilyIds::gems, ItemIds::gems}};
    Rec<TuJianInfo> page = Tables().GetTuJIanInfoByItemId(id);
    Rec<ItemInfo> item = Tables().GetItemInfoById(id);
    // The page's name is the number of a text. It is shown as an amount only if that text is
    // itself a number.
    std::string amount = page ? Texts::Of(ToInt(page->name)) : "";
    auto currency = item ? kCurrencies.find(item->itemType) : kCurrencies.end();
    bool gives = currency != kCurrencies.end() && CommonUtils::IsNumeric(amount);
    row->Find("nengliang")->SetActive(gives);
    if (!gives)
        return;
    row->At<Image>("nengliang/icon").SetPicture(Tables().IconOf(currency->second));
    row->At<Label>("nengliang/nengliangTf").SetText("x" + amount);
    // Makes room for the amount. The row is a copy, so other rows keep the template's place.
    row->Find("num")->SetLocalPosition({-42, 28});
}

// Two sparkles run around the item's cell, each on the other side of it.
void ItemShowTips::PlayXxAni(Object* sparkle, float side) {
    Sequence round = Sequence::On(sparkle);
    struct Step { Vec3 to; float seconds; };
    // A side of -1 mirrors each point through the cell's middle. The path ends at (-27.6, 28.9),
    // close to (-30.7, 19.6), where the other sparkle begins. A round takes 2.35 seconds.
    sparkle->SetLocalPosition(Vec3(30.7f, -19.6f) * side);
    for (Step step : {Step{{31.8f, -18.8f}, 0.3f}, {{26.4f, 27.1f}, 0.3f}, {{17.7f, 33.8f}, 0.28f}, {{-18.3f, 34.2f}, 1.2f}, {{-27.6f, 28.9f}, 0.27f}})
        round.Append(MoveLocal(sparkle, step.to * side, step.seconds).SetEase(Ease::Linear));
    round.SetLoops(-1);
}

// Above an item low on the screen and below a high one, drawn towards the middle. Large families find room beside it.
void ItemShowTips::SetTitemTipsPost() {
    constexpr float kFromItem = 50;
    Vec2 view = View::Main()->WorldToView(pos);
    Vec2 item = Owner().Parent()->ToLocal(pos), half = Owner().Size() * (0.5f * m_scale);
    Vec2 most = Owner().Parent()->Size() * 0.5f - half;  // the farthest from the screen's middle
    float away = half.y + kFromItem;
    // An item in the middle of the view moves the panel by nothing, one at the left edge by 1.3
    // half widths to the right, one at the right edge as far to the left.
    Vec2 place{item.x + (0.5f - view.x) * 2.6f * half.x, item.y + (view.y < 0.56f ? away : -away)};
    // Too tall to fit above or below, it goes to the side with more room, and its height is
    // limited at the end.
    if (std::abs(place.y) > most.y)
        place.x = item.x + (view.x < 0.5f ? 1 : -1) * (half.x + kFromItem);
    // A panel larger than the screen gives a negative limit. Raised to 0, it keeps the bounds of
    // clamp in order and puts the panel in the middle.
    auto keep = [](float at, float limit) { return std::clamp(at, -std::max(0.f, limit), std::max(0.f, limit)); };
    Owner().SetLocalPosition({keep(place.x, most.x), keep(place.y, most.y)});
}
