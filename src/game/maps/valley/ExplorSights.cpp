/*
 * Places the scenery of the valley as sprites, and marks the ground that it takes from people on
 * foot. Each component starts with its own list of all rows in m_later; PlaceDue places those
 * whose conditions hold and strikes them off, so that none is placed twice. OnCreate does this at
 * once, and WanderOn later fades in whatever has become due since. Spare needs no component: it
 * works from the tables and the land, so it also blocks ground for a sight that is still awaited.
 */
#include "game/maps/valley/ExplorSights.h"

#include <algorithm>
#include <cmath>

#include "engine/anim/Tween.h"
#include "engine/assets/Layouts.h"
#include "engine/draw/Image.h"
#include "engine/draw/Pictures.h"
#include "game/maps/valley/ExplorModel.h"

COMPONENT(ExplorSights, Component, WanderOn);

void ExplorSights::OnCreate() { PlaceDue(); }

// One after the other, as somebody lights lamps
void ExplorSights::WanderOn() {
    constexpr float kNext = 0.4f, kComes = 0.8f;
    // The fades overlap: three sights begin after 0, 0.4 and 0.8 seconds, and the last is fully
    // there after 1.6.
    float wait = 0;
    for (Object* sight : PlaceDue()) {
        sight->SetAlpha(0);
        FadeTo(sight, 1, kComes).SetDelay(wait);
        wait += kNext;
    }
}

static bool IsFarView(const ExplorScenery& row) { return row.height >= 1000; }

static Object* Place(const ExplorScenery& row, Object* valley) {
    constexpr int kOnGround = 2;
    Vec3 place = ExplorGround::ToWorld(row.arenaid, row.x, row.y);
    // The object is named after what follows the first slash. Without a slash, npos + 1 wraps to 0
    // and the whole name is kept.
    Object* sight = Object::Create(row.picture.substr(row.picture.find('/') + 1), valley);
    sight->SetPosition(place - Vec3(0, float(row.below) * View::unit));
    Object* shown = row.moves.empty() ? sight : Layouts::Create(row.moves, sight);
    shown->SetPivot({0.5f, row.flat ? 0.5f : 0});
    // A layout from moves has to bring a Sprite on its root, as it is dereferenced unchecked; a
    // plain sight gets a new one.
    auto& sprite = row.moves.empty() ? shown->Add<Sprite>() : *shown->Get<Sprite>();
    sprite.SetHeight(float(row.height));
    sprite.SetPicture(row.picture);
    if (row.flat) {
        sprite.SetLayer(Layer::zuidiceng);
        sprite.SetOrder(kOnGround);
    } else {
        sprite.SetShadow(row.moves.empty() && !IsFarView(row));
        // What stands lower is drawn later: a y of -2 gives 20, a y of 1.5 gives -15. It counts
        // from place and not from the lowered position, so below moves the foot without changing
        // what stands in front.
        sprite.SetOrder(int(std::lrint(-10 * place.y)));
    }
    return sight;
}

// A far view is wider than the clouds over its part, and comes when they go.
std::vector<Object*> ExplorSights::PlaceDue() {
    std::vector<Object*> placed;
    // The predicate places sights as it goes; erase_if asks it once for each row, and a row that
    // answers false waits for the next call.
    std::erase_if(m_later, [&](const auto& row) {
        if (IsFarView(*row) && !ExplorModel::Instance().AreaIsOpen(row->arenaid))
            return false;
        // A since of 0 waits for nothing. A thing that FirstOf doesn't find counts as not done.
        auto awaited = row->since ? ExplorModel::Instance().FirstOf(row->since) : nullptr;
        if (row->since && !(awaited && ExplorModel::IsDone(*awaited)))
            return false;
        placed.push_back(Place(*row, &Owner()));
        return true;
    });
    return placed;
}

static void SpareSight(ExplorGround& ground, const ExplorScenery& row) {
    const Picture* picture = Pictures::Find(row.picture);
    if (!picture)
        return;
    const float unit = float(row.height) / picture->size.y * View::unit;
    Vec2 around = picture->drawn * (unit / 2);
    // From the middle of the whole picture to the middle of its drawn part, in pixels, with y
    // upwards. With a width of 100, trimLeft 10 and 60 drawn, x is 10 + 30 - 50 = -10, so ten to
    // the left.
    Vec2 away{picture->trimLeft + picture->drawn.x / 2 - picture->size.x / 2, picture->size.y / 2 - picture->trimTop - picture->drawn.y / 2};
    if (row.flat == ExplorScenery::Water)
        return ground.Flood(ExplorGround::ToWorld(row.arenaid, row.x, row.y) + Vec3(away * unit), around);
    // One can stand on its steps, and on its roof above the wall.
    constexpr float kHalf = 0.28f, kWall = -0.4f, kBehind = 0.24f;  // of what stands below its place
    // Two strips, with a below of 100: one from -68 to -12 canvas units around its place, the
    // other from -4 to 52. The steps lower down stay free.
    for (float middle : {kWall, kBehind})
        ground.Flood(ExplorGround::ToWorld(row.arenaid, row.x, row.y) + Vec3(away.x * unit, middle * float(row.below) * View::unit),
                     {around.x, kHalf * float(row.below) * View::unit});
}

// A bridge, a gate or steps, also those that are still to be mended
static bool LeadsOn(Vec3 place) {
    constexpr float kNear = 1;
    return std::ranges::any_of(ExplorConfigManager::Things(), [=](const auto& thing) {
        return thing->openareaid && (ExplorGround::ToWorld(thing->arenaid, thing->x, thing->y) - place).Length() < kNear;
    });
}

void ExplorSights::Spare(ExplorGround& ground, int part, const TileMap& land) {
    for (const auto& row : ExplorConfigManager::Scenery())
        if (row->arenaid == part && (row->flat == ExplorScenery::Water || row->below))
            SpareSight(ground, *row);
    constexpr Vec2 kCell{Grid::width * 0.4f, Grid::height * 0.4f};
    // Pond cells are blocked one by one, except near a thing that opens a part, or nobody could
    // reach the crossing.
    for (const auto& [cell, tile] : land.Tiles())
        if (Vec3 middle = Grid::Centre(cell); tile == "pond" && ExplorGround::PartAt(middle.XY() / View::unit) == part && !LeadsOn(middle))
            ground.Flood(middle, kCell);
}
