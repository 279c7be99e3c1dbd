#include "engine/anim/Tween.h"
#include "engine/assets/Layouts.h"
#include "engine/core/Clock.h"
#include "engine/core/Object.h"
#include "engine/core/Random.h"
#include "engine/core/Strings.h"
#include "engine/draw/Image.h"
#include "engine/input/Collider.h"
#include "game/board/Floating.h"
#include "game/board/ItemCreateFactory.h"
#include "game/core/GameModelManager.h"
#include "game/maps/zoo/BasePanel.h"
#include "game/maps/zoo/RoleData.h"
#include "game/maps/zoo/ZooOffers.h"

namespace {
// Keeps the offer for a grown animal in reach, as long as the player stays. It drifts to and fro, and can be pushed aside.
class ZooBallnoon : public Floating {
public:
    static void Release(int itemId, Vec3 place);
    void OnUpdate() override;

protected:
    void Clicked() override;
    void PutDown() override { m_rests = false; }

private:
    void Turn();

    int m_itemId = 0;
    Vec3 m_speed;           // world units a second
    float m_sinceTurn = 0;
    int m_turns = 0;
    bool m_rests = false;   // a tap holds it where it is
};
}
COMPONENT(ZooBallnoon, Floating);

static const bool s_comes = ZooOffers::declined.Add(ZooBallnoon::Release);

void ZooBallnoon::Release(int itemId, Vec3 place) {
    auto board = ItemCreateFactory::Shown();
    if (!board)
        return;
    Object* object = Layouts::Create("zooBallnoon", &board->Owner());
    object->SetPosition({place.x, place.y, -2});
    object->Add<Collider>().SetBox({-0.5f, -0.6f, 1, 1.6f});
    auto bg = object->Find("bg");
    bg->At<Image>("icon").SetPicture(GameModelManager::Instance().IconOf(ToText(itemId)));
    bg->SetLocalScale(0);
    ScaleTo(bg, 1, 1);
    auto balloon = object->Get<ZooBallnoon>();
    balloon->m_itemId = itemId;
    balloon->m_speed = {Random::Range(0.5f, 0.56f), Random::Range(0.35f, 0.38f)};
}

void ZooBallnoon::OnUpdate() {
    constexpr float kTurn = 4;
    if (m_held)
        return;
    m_sinceTurn += Clock::Delta();
    if (m_sinceTurn >= kTurn)
        Turn();
    Owner().SetPosition(Owner().Position() + Vec3(m_rests ? 0 : m_speed.x, m_speed.y) * Clock::Delta());
}

// It rises and sinks, and doesn't leave the zoo. Once its animals are bought it goes.
void ZooBallnoon::Turn() {
    constexpr int kBack = 3;
    m_sinceTurn = 0;
    m_speed.y = -m_speed.y;
    if (++m_turns % kBack == 0)
        m_speed.x = -m_speed.x;
    if (!RoleData::Instance().GetIsInSellCd(m_itemId))
        ScaleTo(&Owner(), 0, 0.3f).OnEnd([this] { Owner().Destroy(); });
}

void ZooBallnoon::Clicked() {
    m_rests = true;
    BasePanel::Open("ZooSellAnimalPanel", std::pair(m_itemId, Owner().Position()));
}
