/*
 * Gives the animals small moves by lifting and leaning their sprites. ZooLife picks one of the
 * awake animals in sight after each short pause and has it Play() a move or play with a young one.
 * A move runs as a tween on the animal's object, and while one runs there no other begins, so
 * moves don't mix.
 */
#include "game/maps/zoo/ZooAnimalItem.h"

#include <cmath>
#include <numbers>
#include <vector>

#include "engine/anim/Tween.h"
#include "engine/core/Object.h"
#include "engine/core/Random.h"
#include "engine/core/Strings.h"
#include "engine/draw/View.h"
#include "game/board/BaseItem.h"
#include "game/board/ItemCreateFactory.h"
#include "game/board/ItemSprite.h"
#include "game/core/GameModelManager.h"
#include "game/core/rows/ZooZooInfo.h"

COMPONENT(ZooAnimalItem, Component);
COMPONENT(ZooLife, Component);

void ZooAnimalItem::SetItem(const ItemInfo& info, bool awake) {
    m_info = GameModelManager::Instance().ZooZooInfo().Get(ToInt(info.itemId));
    // Without a row the animal stays asleep. PlayWithYoung() relies on this: whoever is awake has
    // an m_info to read.
    m_awake = awake && m_info;
}

void ZooAnimalItem::Bend(float height, float lean) const {
    if (auto sprite = Owner().Get<ItemSprite>())
        sprite->Hang(height, lean);
}

void ZooAnimalItem::Play(Move move) {
    struct Way { float seconds, height, lean, times; };
    // One row for each Move, in the order of the enum, which is the index. A new move needs its
    // row at the same place.
    static constexpr Way kWays[] = {{0.7f, 0.16f, 0, 2}, {1.2f, 0, 0.14f, 3}, {3.2f, 0, -0.1f, 0.5f}, {0.35f, 0.08f, 0, 1}, {0.9f, 0, -0.12f, 1}};
    if (!m_awake || Tweens::Running(&Owner()))
        return;
    const Way way = kWays[move];
    if (move == TurnRound)
        Owner().Get<ItemSprite>()->SetFlip(m_turned = !m_turned);
    if (move == Doze || move == Nibble)
        Owner().Get<BaseItem>()->PlayEffect(move == Doze ? "zoosleeps" : "zooeats");
    NumberTo(&Owner(), 0, 1, way.seconds, [=, this](float part) {
        // The sine without its sign gives one swell for each of the times: a hop with 2 is highest
        // at a quarter and at three quarters of its 0.7 seconds. A half is doubled to one full
        // swell, so that it also ends at rest.
        float swing = std::abs(std::sin(part * way.times * std::numbers::pi_v<float> * (way.times < 1 ? 2.f : 1.f)));
        Bend(way.height * swing, way.lean * swing);
    }).SetId("life", &Owner()).OnEnd([this] { Bend(0, 0); });
}

// The heart comes even when the hop is dropped because another move still runs.
void ZooAnimalItem::LookUp() {
    Play(Hop);
    if (m_awake)
        Owner().Get<BaseItem>()->PlayEffect("zooheart");
}

Task ZooAnimalItem::JumpBack() {
    // As long as a Hop lasts, so the young one answers when the older one has landed.
    co_await Seconds(0.7f);
    LookUp();
}

// They turn to each other, and jump by turns.
bool ZooAnimalItem::PlayWithYoung() {
    constexpr float kNear = 1.2f;
    if (!m_awake || Tweens::Running(&Owner()))
        return false;
    for (Object* item : Owner().Parent()->Children()) {
        auto young = item->Get<ZooAnimalItem>();
        Vec3 way = item->Position() - Owner().Position();
        // The level must be lower, which also rules out the animal itself. The check for null has
        // to stay first.
        if (!young || !young->m_awake || young->m_info->type != m_info->type || young->m_info->level >= m_info->level ||
            way.Length() > kNear || Tweens::Running(item))
            continue;
        Owner().Get<ItemSprite>()->SetFlip(m_turned = way.x > 0);
        item->Get<ItemSprite>()->SetFlip(young->m_turned = way.x < 0);
        Play(Hop);
        young->Start(young->JumpBack());
        return true;
    }
    return false;
}

Task ZooLife::Wake() {
    for (;;) {
        co_await Seconds(Random::Range(0.5f, 1.4f));
        // Gathered anew after each pause, as items may have gone meanwhile.
        std::vector<ZooAnimalItem*> inSight;
        for (Object* item : Owner().Children())
            if (auto animal = item->Get<ZooAnimalItem>(); animal && animal->IsAwake() && View::Shows(item->Position()))
                inSight.push_back(animal);
        if (inSight.empty())
            continue;
        auto* animal = inSight[size_t(Random::Range(0, int(inSight.size())))];
        // One number more than there are moves: 5 stands for playing with a young one. If that
        // fails, 5 % 5 gives 0, a Hop.
        int move = Random::Range(0, ZooAnimalItem::kMoves + 1);
        if (move < ZooAnimalItem::kMoves || !animal->PlayWithYoung())
            animal->Play(ZooAnimalItem::Move(move % ZooAnimalItem::kMoves));
    }
}
