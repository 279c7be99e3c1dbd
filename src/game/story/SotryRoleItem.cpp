/*
 * Moves one character between a place in front, a layer behind and its rest, changing parent and
 * scale together. OnCreate has to run before any move, since it keeps the parent and place to
 * which SetToBack returns.
 */
#include "game/story/SotryRoleItem.h"

COMPONENT(SotryRoleItem, Component, SetToUp, SetToDown, SetToBack);
SETTINGS(SotryRoleItem, parentUP, parentDown, leftPos, rightPos, startPos);

constexpr int kTall = 101;  // a speaker who needs more room above

void SotryRoleItem::OnCreate() {
    m_startPos = Owner().Position();
    m_startParent = Owner().Parent();
}

void SotryRoleItem::SetRoleItemSize(Vec3 normal, Vec3 big) {
    m_normal = normal;
    m_big = big;
}

void SotryRoleItem::SetToUp(int side) {
    Owner().SetParent(parentUP);
    Vec3 place = side == kLeft ? leftPos->Position() : side == kRight ? rightPos->Position() : Vec3();
    // Speaker 101 stands two units lower than the others.
    Owner().SetPosition(speakId == kTall ? place - Vec3(0, 2) : place);
    Owner().SetLocalScale(m_big);
}

void SotryRoleItem::SetToDown() {
    Owner().SetParent(parentDown, false);
    Owner().SetLocalScale(m_normal);
}

void SotryRoleItem::SetToBack() {
    Owner().SetParent(m_startParent);
    Owner().SetPosition(startPos ? startPos->Position() : m_startPos);
    Owner().SetLocalScale(m_normal);
}
