/*
 * Gives a street's friend their looks and their voice. The FairytownPartItem above it tells the
 * street, and the street gives the role whose looks RoleAni loads, now and whenever a dress event
 * names that role. A tap makes the friend greet and shows a random remark for 3.2 seconds.
 */
#include "game/maps/town/FairytownRole.h"

#include "engine/anim/Tween.h"
#include "engine/core/Random.h"
#include "engine/core/Strings.h"
#include "engine/draw/Label.h"
#include "engine/input/Collider.h"
#include "engine/sound/Sounds.h"
#include "game/core/Texts.h"
#include "game/core/rows/FairytownLanguage.h"
#include "game/core/rows/SeasonRows.h"
#include "game/life/people/RoleAni.h"
#include "game/maps/town/FairytownDataCtl.h"
#include "game/maps/town/FairytownPartItem.h"

COMPONENT(FairytownRole, Component);

void FairytownRole::OnFirstFrame() {
    m_areaId = Owner().GetUp<FairytownPartItem>()->areaId;
    m_roleId = ToText(FairytownDataCtl::RoleOf(m_areaId));
    Owner().Get<RoleAni>()->LoadAni(m_roleId);
    Owner().Add<Collider>().SetBox({-0.45f, 0, 0.9f, 1.3f});
    EventManager::addEventListener(EventType::ADDROLEDRESSEVENT, {this, &FairytownRole::OnDress});
}

// It must name the same method as the registration in OnFirstFrame, or events would still reach a
// destroyed object.
void FairytownRole::OnDestroy() { EventManager::removeEventListener(EventType::ADDROLEDRESSEVENT, {this, &FairytownRole::OnDress}); }

void FairytownRole::OnDress(const EventData& event) {
    if (event.data.To<std::string>() == m_roleId)
        Owner().Get<RoleAni>()->LoadAni(m_roleId);
}

void FairytownRole::OnClick(const Touch&) {
    Sounds::Play("firefly_tap");
    Owner().Get<RoleAni>()->Greet();
    // Otherwise the earlier remark would reach its end and hide the bubble while the new one is
    // being read.
    m_remark.Stop();
    m_remark = Start(Remark());
}

Task FairytownRole::Remark() {
    // The string lists text ids: "7;8;9" gives three remarks, of which one is drawn.
    auto remarks = Split(SeasonRows::GetZuruvTownLanguage(m_areaId)->randomstr, ';');
    const std::string& remark = remarks[size_t(Random::Range(0, int(remarks.size())))];
    m_qipao->SetActive(true);
    m_qipao->At<Label>("text").SetText(Texts::Of(ToInt(remark)));
    PunchScale(m_qipao, 0.1f, 0.3f);
    co_await Seconds(3.2f);  // long enough to read it
    m_qipao->SetActive(false);
}
