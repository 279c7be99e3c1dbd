/*
 * Works out which gifts a star of a statue brings and lays them out as bubbles. The lists build on
 * each other: Always finds what all stars drop, Of leaves that out and adds the animals, Compared
 * marks the difference to the star before, and News keeps only what is marked. Show copies a
 * template for each gift and asks a function from index to position, such as the one Arc returns,
 * where the copy belongs.
 */
#include "game/life/producers/GiftFan.h"

#include <algorithm>
#include <cmath>

#include "engine/core/Lists.h"
#include "engine/core/Strings.h"
#include "engine/draw/Image.h"
#include "engine/draw/Label.h"
#include "engine/widgets/Button.h"
#include "game/core/Texts.h"
#include "game/core/rows/DropRows.h"
#include "game/core/rows/ItemRows.h"
#include "game/core/rows/ProducerRows.h"
#include "game/core/rows/StatueInfo.h"

std::vector<std::string> GiftFan::Always(int statueType) {
    auto rows = ProducerRows::GetStatueInfoList(statueType);
    auto common = rows.empty() ? std::vector<std::string>() : DropRows::DropRandomItemList(rows.front()->dropId);
    // Starting from the first row's drops, each row strikes out what it lacks itself, so rows with
    // {a, b}, {a, c} and {a} leave {a}. A type without rows leaves an empty list.
    for (const auto& row : rows)
        std::erase_if(common, [gifts = DropRows::DropRandomItemList(row->dropId)](const auto& id) { return !Holds(gifts, id); });
    return common;
}

std::vector<GiftFan::Gift> GiftFan::Of(int statueType, int star) {
    std::vector<Gift> gifts;
    Rec<StatueInfo> row = ProducerRows::GetStatueInfoByStar(statueType, star);
    if (!row)
        return gifts;
    const auto always = Always(statueType);
    for (const std::string& id : DropRows::DropRandomItemList(row->dropId))
        if (!Holds(always, id))
            gifts.push_back({.itemId = id});
    // A row has two slots for animals; one without an id or with a count of zero is skipped.
    // Things pushed above keep count 0, which Fill shows as no number at all.
    for (auto [animal, count] : {std::pair(row->animalId, row->dropAniamlNum), {row->animalId2, row->dropAnimalNum2}})
        if (animal && count > 0)
            gifts.push_back({.itemId = ToText(animal), .count = count});
    return gifts;
}

std::vector<GiftFan::Gift> GiftFan::Compared(int statueType, int star) {
    auto gifts = Of(statueType, star);
    // The first star has none before it, so nothing gets marked and News comes out empty for it.
    if (star < 2)
        return gifts;
    const auto before = Of(statueType, star - 1);
    for (Gift& gift : gifts) {
        auto had = std::ranges::find(before, gift.itemId, &Gift::itemId);
        gift.isNew = had == before.end();
        // Five animals after three give 2. The result is negative when the star before gave more,
        // which is why News and Fill test for above zero.
        gift.more = gift.isNew ? 0 : gift.count - had->count;
    }
    return gifts;
}

std::vector<GiftFan::Gift> GiftFan::News(int statueType, int star) {
    auto gifts = Compared(statueType, star);
    std::erase_if(gifts, [](const Gift& gift) { return !gift.isNew && gift.more <= 0; });
    return gifts;
}

static void Fill(Object& bubble, const GiftFan::Gift& gift) {
    constexpr int kNew = 171021;
    Image& icon = bubble.At<Image>("icon");
    icon.SetPicture(ItemRows::IconOf(gift.itemId));
    icon.SetLook(gift.isLocked ? Look::Grey : Look::Normal);
    bubble.Find("lock")->SetActive(gift.isLocked);
    bubble.At<Label>("num").SetText(gift.count > 0 ? "×" + ToText(gift.count) : "");
    bubble.Find("news")->SetActive(gift.isNew || gift.more > 0);
    bubble.At<Label>("news/text").SetText(gift.isNew ? Texts::Of(kNew) : "+" + ToText(gift.more));
    bubble.Get<Button>()->argument = gift.itemId;
}

void GiftFan::Show(Object& bubbles, const std::vector<Gift>& gifts, float size, const PlaceOf& placeOf) {
    constexpr float kDrawn = 100, kNewer = 1.14f;
    // Child 0 is the template and stays, while copies from an earlier call go. The loop needs
    // Destroy to take the child out of the count at once.
    while (bubbles.ChildCount() > 1)
        bubbles.ChildAt(1)->Destroy();
    for (int i = 0; i < int(gifts.size()); ++i) {
        const Gift& gift = gifts[size_t(i)];
        Object* place = bubbles.ChildAt(0)->Copy(&bubbles);
        place->SetLocalPosition(placeOf(i));
        // With a size of 80 a bubble is scaled to 0.8, and a marked one to 0.912.
        place->SetLocalScale(size / kDrawn * (gift.isNew || gift.more > 0 ? kNewer : 1));
        place->SetActive(true);
        Fill(*place->Find("bubble"), gift);
    }
}

GiftFan::PlaceOf GiftFan::Arc(int count, Vec2 radius, Vec2 middle) {
    constexpr float kHalfTurn = 3.14159f;
    return [=](int index) {
        // The angle falls from half a turn to zero: three places get cosines -1, 0 and 1. A single
        // place takes the middle, which also avoids dividing by zero.
        const float turn = kHalfTurn * (count > 1 ? 1 - float(index) / float(count - 1) : 0.5f);
        return Vec3(middle + Vec2{std::cos(turn) * radius.x, std::sin(turn) * radius.y});
    };
}
