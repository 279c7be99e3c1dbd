// The whole main map, seen in another way while the player is about something special.

#include "engine/anim/Tween.h"
#include "engine/core/Scene.h"
#include "engine/draw/View.h"
#include "game/board/GameCameraCtl.h"
#include "game/board/ItemPanel.h"
#include "game/board/ItemSceneTips.h"
#include "game/board/Likes.h"
#include "game/core/CommondInfo.h"
#include "game/core/EventManager.h"
#include "game/land/AoxianDecorate.h"
#include "game/land/FeiJIItem.h"
#include "game/land/FuFeiDaoYu.h"
#include "game/land/ItemCreateManager.h"
#include "game/land/MapBgCtl.h"
#include "game/land/MapLockItem.h"
#include "game/land/MapVeil.h"

// Whoever lifts it may do so because the map itself is left.
void MapVeil::Show(bool shown, int order) {
    constexpr float kFade = 0.18f;  // as a story's own ground
    if (shown)
        ItemPanel::CloseAny();  // it would shine, and call the map back to itself
    auto veil = Scene::Root().Find("mapveil");
    if (!veil || (!shown && !veil->Active()))
        return;
    if (!veil->Active())
        veil->SetAlpha(0);
    veil->SetActive(true);
    if (shown)
        veil->Get<Canvas>()->SetOrder(order);
    Tweens::Kill(veil);
    Tween fade = FadeTo(veil, shown ? 1 : 0, kFade);
    if (!shown)
        fade.OnEnd([veil] { veil->SetActive(false); });
}

void MapVeil::ShowDisplay(bool shown) {
    if (auto display = Scene::Find("PrefabmainPanel"))
        display->SetLocalScale(shown ? 1 : 0);
}

void ItemCreateManager::SeaboardPreView(int datatype, int type) {
    constexpr float kFromAfar = 6.2f;
    constexpr int kBehindTheCastle = 2;
    bool on = datatype == 1;
    if (on == CommondInfo::forbidclick)
        return;
    auto sea = Scene::Find<MapBgCtl>();
    sea->previewed = on ? type : 0;
    EventManager::dispatchEvent(EventType::SEABOARDPREVIEWEVENT, datatype);
    CommondInfo::forbidclick = on;
    MapVeil::Show(on);
    if (type == kBehindTheCastle)
        Scene::Find("100")->Get<AoxianDecorate>()->OnSeaboardPreViewEvent(datatype);
    EventManager::dispatchEvent(EventType::MOVECAMERA, sea->RaiseBorder(type, on));
    auto camera = View::Main()->Owner().Get<GameCameraCtl>();
    if (on)
        prezise = camera->Camersize();
    camera->SetCamersize(on ? kFromAfar : prezise);
    MapVeil::ShowDisplay(!on);
}

// Those of land that could be opened or bought, and what things call for
static std::vector<Ref<Object>> s_signs;

template <class T>
static void Hide(std::vector<Ref<Object>>& hidden) {
    for (T* part : Scene::FindAll<T>()) {
        hidden.emplace_back(&part->Owner());
        part->Owner().SetActive(false);
    }
}

static void BringBack(std::vector<Ref<Object>>& hidden) {
    for (Object* part : std::exchange(hidden, {}))
        if (part)
            part->SetActive(true);
}

void ItemCreateManager::UseMagnetEvent() {
    EndUseMagnetEvent();
    CommondInfo::usemagent = true;
    MapVeil::Show(true);
    Hide<FeiJIItem>(m_planes);
    Hide<MapLockItem>(s_signs);
    Hide<FuFeiDaoYu>(s_signs);
    Hide<ItemSceneTips>(s_signs);  // or they would hide what shines
    m_lifted = Likes::Lift(*this);
}

void ItemCreateManager::EndUseMagnetEvent() {
    CommondInfo::usemagent = false;
    MapVeil::Show(false);
    Likes::Lower(std::exchange(m_lifted, {}));
    BringBack(m_planes);
    BringBack(s_signs);
}
