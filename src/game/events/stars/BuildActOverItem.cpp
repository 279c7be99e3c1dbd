/*
 * Shows stars as floating items, each backed by a record in the player's profile. Drop enters the
 * record before it makes the item, and ShowAll makes items from the records again, so the profile
 * decides what there is to collect.
 */
#include "game/events/stars/BuildActOverItem.h"

#include "engine/core/Object.h"
#include "game/board/BaseItem.h"
#include "game/core/GameData.h"

COMPONENT(BuildActOverItem, FloatingPoints);

static Saved<Rec<PlayInfo>>& Profile() { return GameData::Instance().playInfo; }

void BuildActOverItem::Drop(int stars, Vec3 place) {
    auto info = std::make_shared<BuildActStarInfo>();
    info->starNum = stars;
    info->position = Written(place);
    Profile()->AddBuildActOverList(info);
    Create(info);
}

int BuildActOverItem::TakeAll() {
    int stars = 0;
    // The list is emptied as it is read, so nothing counts twice: records of 3 and 5 stars give 8,
    // and a second call gives 0.
    for (const auto& info : std::exchange(Profile()->buildActOverList, {}))
        stars += info->starNum;
    Profile().Save();
    EventManager::dispatchEvent(EventType::BUILDACTGAMEOVEREVENT);
    return stars;
}

void BuildActOverItem::Create(const Rec<BuildActStarInfo>& info) {
    // Float may give null; the record stays in the profile, and a later ShowAll tries again.
    if (Object* stars = Float("prefabBuildActOver", "overitem", info->position, info))
        stars->Get<BuildActOverItem>()->m_info = info;
}

void BuildActOverItem::OnHide() {
    Hear(false);
    FloatingPoints::OnHide();
}

void BuildActOverItem::OnOver(const EventData&) { Owner().Destroy(); }

void BuildActOverItem::Moved(const std::string& place) {
    // The item shares its record with the profile's list, so saving the profile keeps the new
    // place.
    m_info->position = place;
    Profile().Save();
}

bool BuildActOverItem::Remove() { return Profile()->RemoveBuildActOverList(m_info); }

void BuildActOverItem::Count() {
    taken(m_info->starNum, Owner().Position());
    BaseItem::ShowNumber(Owner(), "buildActStar", m_info->starNum);
}

void BuildActOverItem::ShowAll() {
    for (const auto& info : Profile()->buildActOverList)
        Create(info);
}
