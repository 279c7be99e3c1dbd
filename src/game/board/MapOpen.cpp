/*
 * Shows over each shut area what it still needs, and opens it when the player taps and can pay.
 * StateOf derives the state from the player's data each time instead of storing it, and both
 * ShowMarker and ClickOpenEvent go by it. ShowMarker keeps one marker per area in m_markers, made
 * when first needed and destroyed when the area is open or too far off.
 */
#include "game/board/MapOpen.h"

#include <algorithm>

#include "engine/anim/Tween.h"
#include "engine/assets/Layouts.h"
#include "engine/core/Object.h"
#include "engine/core/Strings.h"
#include "engine/draw/Label.h"
#include "engine/sound/Sounds.h"
#include "engine/widgets/Button.h"
#include "game/board/GridManager.h"
#include "game/core/CommonUtils.h"
#include "game/core/GameData.h"
#include "game/core/GameModelManager.h"
#include "game/core/Hooks.h"
#include "game/core/Stories.h"

COMPONENT(MapOpen, Component, ClickOpenEvent);

static bool IsOpen(int mapType) {
    const auto& open = GameData::Instance().playInfo->openMapTypeList;
    return std::find(open.begin(), open.end(), mapType) != open.end();
}

// Areas open in the order of their levels: everything of the level before must be open first.
MapOpen::LevelState MapOpen::StateOf(const MapUnLockInfo& area) {
    const PlayInfo& player = *GameData::Instance().playInfo;
    if (IsOpen(area.mapType))
        return OPEN;
    // An area above the player's level gets a marker only if the row of the current level lists
    // it; the others are CLOSE and show nothing.
    if (area.needLevel > player.playerLevel) {
        Rec<LevelInfo> level = GameModelManager::Instance().GetLevelUpInfo(player.playerLevel);
        bool next = level && std::count(level->mapTypeList.begin(), level->mapTypeList.end(), ToText(area.mapType));
        return next ? LOCKE : CLOSE;
    }
    // An area of level 5 waits for those of level 4 that are still shut, except where needRole is
    // -1. Areas of level 1 and 2 skip this check.
    if (area.needLevel > 2)
        for (const auto& other : GameModelManager::Instance().mainUnLockList())
            if (other->needLevel == area.needLevel - 1 && other->needRole != -1 && !IsOpen(other->mapType))
                return LOCKE;
    return area.needRole > player.roleLevel ? LOCKE : LOCKOPEN;
}

void MapOpen::OnShow() {
    for (EventType type : {EventType::UPDATELEVELUP, EventType::UPDATENENGLIANG, EventType::COMPOSEROLEISOK})
        EventManager::addEventListener(type, {this, &MapOpen::UpdateLevelEvent});
}

void MapOpen::OnHide() {
    for (EventType type : {EventType::UPDATELEVELUP, EventType::UPDATENENGLIANG, EventType::COMPOSEROLEISOK})
        EventManager::removeEventListener(type, {this, &MapOpen::UpdateLevelEvent});
}

void MapOpen::ShowMarkers() {
    for (const auto& area : GameModelManager::Instance().mainUnLockList())
        ShowMarker(*area, StateOf(*area));
}

// In the middle of the area's cells.
static Vec3 MiddleOf(int mapType) {
    // An area without an entry gives the default position; otherwise this is the plain mean of the
    // cell centres, which need not lie on one of them.
    const auto& areas = GameModelManager::Instance().MainMapTypeTileDic();
    auto area = areas.find(mapType);
    if (area == areas.end())
        return {};
    Vec3 sum;
    for (const auto& tile : area->second)
        sum += Grid::Centre(Cell::Of(tile->localPos));
    return sum * (1 / float(area->second.size()));
}

void MapOpen::ShowMarker(const MapUnLockInfo& area, LevelState state) {
    Ref<Object>& marker = m_markers[area.mapType];
    // The reference into m_markers lets the new marker below be stored for the next call, which
    // then only updates it.
    if (state == OPEN || state == CLOSE) {
        if (marker)
            marker->Destroy();
        return;
    }
    if (!marker) {
        marker = Layouts::Create("lock", &Owner());
        marker->SetName("level" + ToText(area.mapType));
        marker->SetPosition(MiddleOf(area.mapType));
        marker->Find("open")->Get<Button>()->argument = ToText(area.mapType);
    }
    bool ready = state == LOCKOPEN && GameData::Instance().playInfo->nengLiang >= area.needMagic;
    // Read before SetActive changes it. The pulse and the camera's move belong to the moment when
    // the area becomes affordable, and would otherwise start again with each refresh.
    bool wasReady = marker->Find("open")->Active();
    marker->Find("open")->SetActive(ready);
    marker->Find("need")->SetActive(!ready);
    // What is still missing: the level, or when the player has it, the energy.
    bool dear = state == LOCKOPEN && !ready;
    std::string need = dear ? "<sprite name=\"1955\"> " + ToText(area.needMagic)
                            : Replace(CommonUtils::SetLanguageText(90203), "{0}", ToText(area.needLevel));
    marker->Find("need/text")->Get<Label>()->SetText(need);
    if (ready && !wasReady) {
        ScaleTo(marker->Find("open"), 1.08f, 0.6f).SetEase(Ease::InOutSine).SetLoops(-1, Loop::BackAndForth);
        EventManager::dispatchEvent(EventType::MOVECAMERA, marker->Position());
    }
}

void MapOpen::ClickOpenEvent(int mapType) {
    Rec<MapUnLockInfo> area = GameModelManager::Instance().GetMainUnLock(mapType);
    auto& game = GameData::Instance();
    // Checked anew, because energy or level may have changed since the marker was drawn. From here
    // on the price is taken, so nothing below may turn back.
    if (!area || StateOf(*area) != LOCKOPEN || game.playInfo->nengLiang < area->needMagic)
        return;
    // Land, price and experience are saved in one frame, then the clouds part.
    game.playInfoCtl.SumMagic(area->needMagic);
    game.playInfo->curExp += area->addExp;
    Owner().Get<GridManager>()->OpenMapByType(mapType);
    game.playInfo.Save();
    Hooks::rewardFlies("2077", MiddleOf(mapType), area->addExp);
    Sounds::Play("fog_open");
    EventManager::dispatchEvent(EventType::OPENYUNEVENT, area);
    Stories::LandOpened(mapType);
    // The energy spent and the land gained can change the state of other areas too, so the markers
    // are all worked out again.
    ShowMarkers();
}
