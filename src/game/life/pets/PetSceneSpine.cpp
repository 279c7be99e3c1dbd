/*
 * Lets pets walk back and forth on the main map. Follow creates or destroys one object for a pet,
 * InitPetLines gives it the points of its line, and LoadStar dresses it and sets it on the first
 * point. From there two steps take turns: NextLeg starts a leg that OnUpdate carries on frame by
 * frame, and the trick played at its end calls NextLeg again when its clip is over.
 */
#include "game/life/pets/PetSceneSpine.h"

#include <algorithm>

#include "engine/anim/Figure.h"
#include "engine/core/Clock.h"
#include "engine/core/Random.h"
#include "engine/core/Scene.h"
#include "engine/core/Strings.h"
#include "engine/world/Grid.h"
#include "engine/world/Road.h"
#include "game/core/EventManager.h"
#include "game/life/pets/PetConfig.h"
#include "game/life/pets/PetSystemCtl.h"

COMPONENT(PetLine, Component);
SETTINGS(PetLine, way);
COMPONENT(PetSceneSpine, Component);

std::string PetSceneSpine::AnyTrick() { return "z-skill" + ToText(Random::Range(1, 4)); }

void PetSceneSpine::Follow(const PetData& pet) {
    std::string name = "petname_" + ToText(pet.petid);
    auto walker = Scene::Find(name);
    // The walker is found again by its name alone, so Follow may be called repeatedly without
    // putting a second one on the map.
    if (walker && !pet.isshow)
        walker->Destroy();
    if (walker || !pet.isshow || Scene::Name() != "MainScene")
        return;
    const auto& pets = PetSystemCtl::Instance().data->petDatas;
    auto place = std::ranges::find(pets, pet.petid, [](const auto& one) { return one->petid; });
    // The place in petDatas, counted from 1, picks the line: the third pet walks along petline3.
    Object::Create(name)->Add<PetSceneSpine>().InitPetLines(int(place - pets.begin()) + 1, pet.petid);
}

void PetSceneSpine::FollowAll() {
    if (PetSystemCtl::Instance().PetSystemIsOpen())
        for (const auto& pet : PetSystemCtl::Instance().data->petDatas)
            Follow(*pet);
}

static const bool s_come = PetSystemCtl::mapStands.Add(PetSceneSpine::FollowAll);

void PetSceneSpine::OnCreate() {
    EventManager::addEventListener(EventType::UPDATEPETPANEL, {this, &PetSceneSpine::StarChanged});
}

void PetSceneSpine::InitPetLines(int index, int id) {
    m_petid = id;
    if (auto line = PartOf<PetLine>(Scene::Find("petline" + ToText(index))))
        for (Vec2 place : Road::Places(line->way))
            m_line.push_back(Road::ToWorld(place));
    // With one point or none there is no leg to walk, and NextLeg would reach outside the line.
    if (m_line.size() < 2)
        return Owner().Destroy();
    LoadStar();
}

void PetSceneSpine::StarChanged(const EventData&) {
    Rec<PetData> pet = PetSystemCtl::Instance().data->GetPetDataById(m_petid);
    // The event also comes when goods are added. Only another star reloads the figure, or each new
    // ticket would send the pet back to its first point.
    if (pet && pet->StarShown() != m_star)
        LoadStar();
}

void PetSceneSpine::LoadStar() {
    constexpr float kHeight = 62;
    Rec<PetData> pet = PetSystemCtl::Instance().data->GetPetDataById(m_petid);
    Rec<PetConfig> row = PetConfig::Of(m_petid);
    if (!pet || !row)
        return Owner().Destroy();
    m_star = pet->StarShown();
    Figure* figure = Owner().Get<Figure>().Get();
    if (!figure)
        figure = &Owner().Add<Figure>();
    figure->SetData(row->Figure(m_star));
    figure->SetHeight(kHeight);
    figure->OnClipEnd(this, [this](const std::string& clip) {
        if (clip.starts_with("z-skill"))
            NextLeg();
    });
    m_at = m_next = 0;
    m_way = 1;
    Owner().SetPosition(m_line[0]);
    NextLeg();
}

void PetSceneSpine::NextLeg() {
    // The way turns at either end: on three points m_at goes 0, 1, 2, 1, 0.
    if (m_at == int(m_line.size()) - 1)
        m_way = -1;
    else if (m_at == 0)
        m_way = 1;
    m_next = m_at + m_way;
    Vec3 from = m_line[size_t(m_at)], to = m_line[size_t(m_next)];
    Owner().SetLocalScale({to.x < from.x ? -1.f : 1.f, 1, 1});
    auto figure = Owner().Get<Figure>();
    figure->Play(0, to.y > from.y ? "b-stand1" : "z-stand1", true);
    figure->Play(1, "walk", true);
    m_started = Clock::Time();
    m_walks = true;
}

void PetSceneSpine::OnUpdate() {
    constexpr double kSpeed = 0.5;  // world units a second
    if (!m_walks)
        return;
    Vec3 from = m_line[size_t(m_at)], to = m_line[size_t(m_next)];
    double length = std::max(0.01f, (to - from).Length());
    // At 0.5 units a second a leg of 2 units takes 4 s. The part stops at 1, so a late frame can't
    // overshoot, and the 0.01 above keeps two equal points from dividing by zero.
    auto part = float(std::min(1.0, (Clock::Time() - m_started) * kSpeed / length));
    Owner().SetPosition(from + (to - from) * part);
    auto figure = Owner().Get<Figure>();
    Cell cell = Grid::At(Owner().Position());
    figure->SetOrder(-(cell.x + cell.y) - 1);  // behind what lies on its cell, or nearer
    if (part < 1)
        return;
    m_walks = false;
    m_at = m_next;
    figure->StopTrack(1);
    figure->Play(0, AnyTrick(), false);
}
