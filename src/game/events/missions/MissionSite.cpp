#include "game/events/missions/MissionSite.h"

#include <algorithm>

#include "engine/anim/Tween.h"
#include "engine/assets/Layouts.h"
#include "engine/core/Scene.h"
#include "engine/sound/Sounds.h"
#include "game/calendar/EventItems.h"
#include "game/core/EventManager.h"
#include "game/core/rows/ItemInfo.h"
#include "game/events/missions/MissionEvent.h"
#include "game/ui/FlyingReward.h"

COMPONENT(MissionSite, Component, ClickSite);
SETTINGS(MissionSite, event);

void MissionSite::OnFirstFrame() {
    m_shown = MissionEvent::Of(event).Mended();
    for (int place = 0; place < Owner().Find("places")->ChildCount(); ++place)
        Show(place, place < m_shown);
}

void MissionSite::Show(int place, bool saved) {
    Object* spot = Owner().Find("places")->ChildAt(place);
    spot->Find("trouble")->SetActive(!saved);
    spot->Find("saved")->SetActive(saved);
}

void MissionSite::ClickSite() { MissionEvent::Of(event).Open(); }

void MissionSite::LeadTo() {
    const auto& places = Owner().Find("places")->Children();
    if (m_shown >= int(places.size()))
        return;
    Vec3 place = places[size_t(m_shown)]->Position();
    EventManager::dispatchEvent(EventType::MOVECAMERA, place);
    Object* arrow = Layouts::Create("jianTou", Owner().Parent());
    arrow->SetPosition(place + Vec3(0, 0.6f));
    arrow->Destroy(3);
}

void MissionSite::Mend(const ItemInfo& tool, Vec3 from) {
    int place = m_shown + m_flying++;
    if (place >= Owner().Find("places")->ChildCount())
        return;
    Object* spot = Owner().Find("places")->ChildAt(place);
    EventManager::dispatchEvent(EventType::MOVECAMERA, spot->Position());
    Object* piece = FlyingReward::Create(tool.itemId, 0, &Owner(), from);
    Sequence::On(piece).Append(MoveTo(piece, spot->Position() + Vec3(0.2f, 0.5f), 0.9f).SetEase(Ease::InOutSine))
        .Append(RotateTo(piece, 45, 0.15f)).Wait(0.5f).OnEnd([=, this] {
            piece->Destroy();
            EventItems::ShowEffect("ItemBursts", spot->Position());
            Sounds::Play("jiaoshui");
            ++m_shown;
            --m_flying;
            Show(place, true);
            PunchScale(spot, 0.3f, 0.5f);
        });
}

bool MissionSite::Busy() {
    auto sites = Scene::FindAll<MissionSite>();
    return std::any_of(sites.begin(), sites.end(), [](const MissionSite* site) { return site->m_flying > 0; });
}
