#include "game/maps/zoo/ZooBallnoon.h"

#include "engine/anim/Tween.h"
#include "engine/assets/Layouts.h"
#include "engine/core/Clock.h"
#include "engine/core/Object.h"
#include "engine/core/Random.h"
#include "engine/core/Strings.h"
#include "engine/draw/Image.h"
#include "engine/input/Collider.h"
#include "game/core/GameModelManager.h"
#include "game/maps/zoo/ZooMainUI.h"
#include "game/maps/zoo/ZoomItemCreateCtl.h"

COMPONENT(ZooBallnoon, Floating);

ZooBallnoon* ZooBallnoon::Release(int itemId, Vec3 place) {
    auto* board = ItemCreateFactory::Shown();
    if (!board)
        return nullptr;
    Object* object = Layouts::Create("zooBallnoon", &board->Owner());
    object->SetPosition({place.x, place.y, -2});
    object->Add<Collider>().SetBox({-0.5f, -0.6f, 1, 1.6f});
    object->Find("bg/icon")->Get<Image>()->SetPicture(GameModelManager::Instance().IconOf(ToText(itemId)));
    Object* bg = object->Find("bg");
    bg->SetLocalScale(0);
    ScaleTo(bg, 1, 1);
    auto* balloon = object->Get<ZooBallnoon>();
    balloon->m_itemId = itemId;
    balloon->m_speed = {Random::Range(0.5f, 0.56f), Random::Range(0.35f, 0.38f)};
    return balloon;
}

void ZooBallnoon::OnUpdate() {
    constexpr float kTurn = 4;
    constexpr int kBack = 3;  // it never leaves the zoo
    if (m_held)
        return;
    m_sinceTurn += Clock::Delta();
    if (m_sinceTurn >= kTurn) {
        m_sinceTurn = 0;
        m_speed.y = -m_speed.y;
        if (++m_turns % kBack == 0)
            m_speed.x = -m_speed.x;
    }
    Owner().SetPosition(Owner().Position() + Vec3(m_rests ? 0 : m_speed.x, m_speed.y) * Clock::Delta());
}

void ZooBallnoon::Clicked() {
    m_rests = true;
    ZooMainUI::Open("ZooSellAnimalPanel", std::pair(m_itemId, Owner().Position()));
}
