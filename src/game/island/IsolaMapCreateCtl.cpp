/*
 * Puts an island's areas on the board and keeps a marker over those that can be opened next. The
 * land comes from IsolaMapData, while the record of opened areas lives in IsolaDataCtl. Opening an
 * area, or the event for a new item, leads back to ShowMarker, which creates, updates or removes a
 * marker from that record. A click on a marker is checked again before OpenMapByType runs.
 */
#include "game/island/IsolaMapCreateCtl.h"

#include "engine/assets/Layouts.h"
#include "engine/core/Object.h"
#include "engine/core/Scene.h"
#include "engine/core/Strings.h"
#include "engine/draw/Image.h"
#include "engine/sound/Sounds.h"
#include "engine/widgets/Button.h"
#include "game/board/GameCameraCtl.h"
#include "game/core/GameModelManager.h"
#include "game/island/IsolaDataCtl.h"
#include "game/island/IsolaMapData.h"

COMPONENT(IsolaMapCreateCtl, LandAreas);

static IsolaDataCtl& Data() { return IsolaDataCtl::Instance(); }

// Without an island the key is 0, so the caller gets whatever is drawn for island 0, or no areas
// when that has no file.
const LandAreas::Areas& IsolaMapCreateCtl::Land() const {
    auto island = Data().Island();
    return IsolaMapData::Of(island ? island->activityId : 0);
}

bool IsolaMapCreateCtl::HasOpened(int type) const { return Data().MaptypeIsOpen(type); }
void IsolaMapCreateCtl::Remember(int type) { Data().AddMaptypeOpen(type); }
// One opened area can be the condition for several others, so all markers are worked out again,
// not just its own.
void IsolaMapCreateCtl::Opened(int) { ShowMarkers(); }

void IsolaMapCreateCtl::OnShow() {
    LandAreas::OnShow();
    Hear(true);
}

void IsolaMapCreateCtl::OnHide() {
    LandAreas::OnHide();
    Hear(false);
}

void IsolaMapCreateCtl::Hear(bool on) { EventManager::Hear(on, this, {{EventType::ACTIVITYISOLAITEM, &IsolaMapCreateCtl::OnNewItem}}); }

void IsolaMapCreateCtl::OnFirstFrame() {
    Begin(firstArea);
    ShowLand();
    if (auto* camera = PartOf<GameCameraCtl>(Scene::Find("MainCamera")))
        camera->bounds = m_ground->Bounds();
    ShowMarkers();
}

// Over the clouds that come next: what they ask for, or the button that clears them

void IsolaMapCreateCtl::ShowMarkers() {
    auto island = Data().Island();
    for (const auto& area : IsolaExcelData::isolaMapUnlockList.Rows())
        if (island && area->activityId == island->activityId)
            ShowMarker(*area);
}

void IsolaMapCreateCtl::ShowMarker(const IsolaMapUnLockInfo& area) {
    Ref<Object>& marker = m_markers[area.mapType];
    // A marker stands over a closed area whose predecessor is open and which has cells. If area 3
    // needs area 2, opening 2 brings the marker of 3, and opening 3 takes it away.
    if (HasOpened(area.mapType) || !HasOpened(area.needUnLockType) || CellsOf(area.mapType).empty()) {
        if (marker)
            marker->Destroy();
        return;
    }
    if (!marker) {
        marker = Layouts::Create("islecloud", &Owner());
        marker->SetName("yun" + ToText(area.mapType));
        marker->SetPosition(Middle(CellsOf(area.mapType)));
        // The type is copied into the callback, because the click comes long after this call and
        // its reference to the row have ended.
        marker->Find("ClearFog")->Get<Button>()->clicked.Listen(this, [this, type = area.mapType] { ClickClearFogEvent(type); });
    }
    bool mayOpen = Data().ItemIsInOpenMap(area.needItem);
    marker->Find("lockItem")->SetActive(!mayOpen);
    marker->Find("lockItem/sp")->Get<Image>()->SetPicture(GameModelManager::Instance().IconOf(ToText(area.needItem)));
    marker->Find("ClearFog")->SetActive(mayOpen);
    if (mayOpen)
        EventManager::dispatchEvent(EventType::OPENWAITTILEEVENT, area.mapType);
}

void IsolaMapCreateCtl::OnNewItem(const EventData& event) {
    auto island = Data().Island();
    // The first area that waits for this item and is next in line gets the camera and a fresh
    // marker; the search ends there.
    for (const auto& area : IsolaExcelData::isolaMapUnlockList.Rows())
        if (island && area->activityId == island->activityId && area->needItem == event.data.To<int>() && !HasOpened(area->mapType)
            && HasOpened(area->needUnLockType)) {
            EventManager::dispatchEvent(EventType::MOVECAMERA, Middle(CellsOf(area->mapType)));
            return ShowMarker(*area);
        }
}

void IsolaMapCreateCtl::ClickClearFogEvent(int type) {
    auto area = Data().GetUnIsolaUnLockInfo(type);
    // The row is looked up anew and every condition asked again, since the state may have changed
    // after the button was shown.
    if (!area || HasOpened(type) || !HasOpened(area->needUnLockType) || !Data().ItemIsInOpenMap(area->needItem))
        return;
    Sounds::Play("fog_open");
    OpenMapByType(type);
}
