/*
 * Keeps the stars of finished buildings as floating items, each backed by a record in the saved
 * profile. Drop adds a record and shows it, and ShowAll shows the saved ones again once the board
 * is ready. A tap removes the record and credits its stars to the Build event. TakeAll empties the
 * list at once and lets an event clear the items from the screen.
 */
#include "game/stars/BuildActOverItem.h"

#include "engine/assets/Layouts.h"
#include "engine/core/Scene.h"
#include "engine/core/Strings.h"
#include "engine/input/Collider.h"
#include "engine/sound/Sounds.h"
#include "game/board/BaseItem.h"
#include "game/core/GameData.h"
#include "game/stars/StarEvent.h"

COMPONENT(BuildActOverItem, Floating);

constexpr float kDepth = -2;

static Saved<Rec<PlayInfo>>& Profile() { return GameData::Instance().playInfo; }

// The depth is always kDepth, whatever the given place has, so a place of 3 and 5 is kept with -2
// behind them.
static std::string Written(Vec3 place) { return ToText(place.x) + "," + ToText(place.y) + "," + ToText(kDepth); }

void BuildActOverItem::Drop(int stars, Vec3 place) {
    auto info = std::make_shared<BuildActStarInfo>();
    info->starNum = stars;
    info->position = Written(place);
    Profile()->AddBuildActOverList(info);
    Create(info);
}

int BuildActOverItem::TakeAll() {
    int stars = 0;
    // The list is emptied while it is read out, so a second call gives 0. Records of 3 and 5 stars
    // give 8.
    for (const auto& info : std::exchange(Profile()->buildActOverList, {}))
        stars += info->starNum;
    Profile().Save();
    // The items on the screen hear this and destroy themselves without adding stars, as the caller
    // gets the sum.
    EventManager::dispatchEvent(EventType::BUILDACTGAMEOVEREVENT);
    return stars;
}

void BuildActOverItem::Create(const Rec<BuildActStarInfo>& info) {
    Object* parent = Scene::Find("ParachuteParent");
    auto place = Split(info->position, ',');
    // Only x and y are read back, so two parts are enough; a shorter text shows nothing.
    if (!parent || place.size() < 2)
        return;
    Object* item = Layouts::Create("prefabBuildActOver", parent);
    item->SetName("overitem");
    item->SetPosition({float(ToDouble(place[0])), float(ToDouble(place[1])), kDepth});
    item->Add<Collider>().SetBox({-46, -46, 92, 92});
    item->Get<BuildActOverItem>()->m_info = info;
}

void BuildActOverItem::OnHide() {
    Hear(false);
    Floating::OnHide();
}

void BuildActOverItem::OnOver(const EventData&) { Owner().Destroy(); }

void BuildActOverItem::PutDown() {
    m_info->position = Written(Owner().Position());
    Profile().Save();
}

void BuildActOverItem::Clicked() {
    Sounds::Play("firefly_tap");
    Profile()->RemoveBuildActOverList(m_info);
    StarEvent::Of(StarEvent::Build).Add(m_info->starNum, Owner().Position());
    BaseItem::ShowNumber(Owner(), "buildActStar", m_info->starNum);
    Sounds::Play("firefly_fall");
    Owner().Destroy();
}

void BuildActOverItem::ShowAll() {
    // Outside a running event the records stay in the profile but are not shown.
    if (StarEvent::Of(StarEvent::Build).run->actState == BuildActStateInfo::Running)
        for (const auto& info : Profile()->buildActOverList)
            Create(info);
}

namespace {
// They come back with the board.
struct Board : Living {
    void Stands(const EventData&) { BuildActOverItem::ShowAll(); }
};
}

static const bool s_board = [] {
    static Board board;
    EventManager::addEventListener(EventType::INITMAINITEMCOMPLETE, {&board, &Board::Stands});
    return true;
}();
