/*
 * Puts a face together from body, lid, crest and eyes, and moves it. The table behind s_looks
 * decides what counts as a chest; an item without a row there shows its own icon instead. Show
 * comes first: it picks the parts, starts the blinking and switches the lid on or off, by which
 * Open later tells whether there is a lid to throw off.
 */
#include "game/ui/ChestFace.h"

#include "engine/anim/Tween.h"
#include "engine/core/Object.h"
#include "engine/draw/Image.h"
#include "engine/draw/Pictures.h"
#include "game/core/Tables.h"
#include "game/core/rows/ItemRows.h"

COMPONENT(ChestFace, Component);

namespace {
// What a chest is made of, the crest that is its nose, and the colour of the plate with its name
struct ChestLookInfo {
    std::string itemId, make, crest, tone;
    RECORD(ChestLookInfo, itemId, make, crest, tone);
};
}
static KeyedTable s_looks("chestLookList", &ChestLookInfo::itemId);

bool ChestFace::IsChest(const std::string& itemId) { return s_looks.Find(itemId) != nullptr; }

void ChestFace::Show(const std::string& itemId) {
    constexpr float kOnParcel = 8;  // above its sign, which is the nose then
    Rec<ChestLookInfo> look = s_looks.Find(itemId);
    At<Image>("body").SetPicture(look ? "chest/" + look->make + "_body" : "");
    m_lid->SetActive(look != nullptr);
    auto icon = Owner().Find("icon");
    icon->SetActive(!look);
    if (look) {
        m_lid->Get<Image>()->SetPicture("chest/" + look->make + "_lid");
        m_lid->At<Image>("crest").SetPicture(look->crest.empty() ? "" : "chest/" + look->crest);
    } else {
        // The large parcel picture if there is one, else the item's usual icon.
        const std::string large = "parcel/" + itemId;
        icon->Get<Image>()->SetPicture(Pictures::Find(large) ? large : ItemRows::IconOf(itemId));
        m_eyes->SetLocalPosition({0, kOnParcel});
    }
    const Vec3 size = Owner().LocalScale();
    ScaleTo(&Owner(), size * 0.85f, 0.2f).From().SetEase(Ease::OutBack);
    Start(Blink());
}

void ChestFace::ShowPlate(Object& plate, const std::string& itemId) {
    Rec<ChestLookInfo> look = s_looks.Find(itemId);
    plate.Get<Image>()->SetPicture("skin/btn_" + (look ? look->tone : "blue"));
    // A chest without a crest shows its item icon here, just like what is no chest.
    plate.At<Image>("crest").SetPicture(look && !look->crest.empty() ? "chest/" + look->crest : ItemRows::IconOf(itemId));
}

void ChestFace::ShowAsleep(Object& image, const std::string& itemId) {
    Rec<ChestLookInfo> look = s_looks.Find(itemId);
    image.Get<Image>()->SetPicture(look ? "chest/" + look->make + "_asleep" : ItemRows::IconOf(itemId));
    // The crest may be missing in the layout as well as in the table; in either case nothing is
    // changed about it.
    if (auto crest = image.Find("crest"); crest && look && !look->crest.empty()) {
        crest->SetActive(true);
        crest->Get<Image>()->SetPicture("chest/" + look->crest);
    }
}

int ChestFace::Itch() {
    constexpr int kHaHaa = 151050;
    m_eyes->Get<Image>()->SetPicture("chest/eyes_itch");
    auto feather = Owner().Find("feather");
    feather->SetActive(true);
    RotateTo(feather, 14, 0.35f).Sway();
    return kHaHaa;
}

// It ducks, and jumps as its lid flies off with wide eyes, until nobody sees it any more.
void ChestFace::Open() {
    constexpr float kDucks = 0.05f, kJumps = 0.1f, kFlies = 0.45f, kUp = 620, kBack = 50;
    const Vec3 size = Owner().LocalScale();
    Tweens::Kill(&Owner());
    // The height goes to 0.8, then 1.08, then back to 1 within 0.25 seconds, and the width does
    // the opposite.
    Sequence::On(&Owner())
        .Append(ScaleTo(&Owner(), {size.x * 1.08f, size.y * 0.8f, 1}, kDucks))
        .Append(ScaleTo(&Owner(), {size.x * 0.96f, size.y * 1.08f, 1}, kJumps))
        .Append(ScaleTo(&Owner(), size, kJumps));
    // What is no chest only hops, as Show has switched its lid off.
    if (!m_lid->Active())
        return;
    for (Object* part : {m_lid.Get(), m_eyes.Get()}) {
        // Ends a blink or glance under way, which would otherwise pull at the eyes during their
        // flight.
        Tweens::Kill(part);
        MoveLocalY(part, part->LocalPosition().y + kUp, kFlies).SetDelay(kDucks);
        RotateTo(part, kBack, kFlies).SetDelay(kDucks);
    }
    Owner().Find("stars")->SetActive(true);
}

// It looks about for what floats above it.
Task ChestFace::Blink() {
    constexpr float kShut = 0.08f, kQuick = 0.07f, kOpen[]{1.2f, 2.3f, 1.7f}, kLooks[]{-9, 9, 0};
    // Pauses and glances repeat after three rounds: 1.2 seconds and then to -9, 2.3 and then to 9,
    // 1.7 and then back to the middle.
    for (size_t round = 0;; ++round) {
        co_await Seconds(kOpen[round % 3]);
        ScaleTo(m_eyes, {1, kShut, 1}, kQuick).SetLoops(2, Loop::BackAndForth);
        co_await Seconds(kQuick);
        // After kQuick the eyes are at their narrowest, so they shift while shut.
        MoveLocalX(m_eyes, kLooks[round % 3], kQuick);
    }
}
