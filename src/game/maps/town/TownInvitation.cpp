#include "engine/anim/Tween.h"
#include "engine/core/Object.h"
#include "engine/core/Scene.h"
#include "engine/draw/Image.h"
#include "game/board/BaseItem.h"
#include "game/board/GameCameraCtl.h"
#include "game/core/EventManager.h"
#include "game/land/ItemCreateManager.h"
#include "game/land/MapVeil.h"
#include "game/maps/town/FairytownData.h"
#include "game/story/BaseStoryDialog.h"

namespace {
// While the town's invitation is told, the fountain from which one sees it stands out before the dark land.
class TownInvitation : public Component {
public:
    void OnCreate() override;
    void OnDestroy() override;

private:
    Ref<BaseItem> m_fountain;
    bool m_isDark = false;
};
}
COMPONENT(TownInvitation, Component);

static const bool s_begins = BaseStoryDialog::begins.Add([](int storyId, Object& dialog) {
    constexpr int kInvitation = 10001;
    if (storyId == kInvitation)
        dialog.Add<TownInvitation>();
});
static Ref<TownInvitation> s_told;
static const bool s_staysThere = GameCameraCtl::lessonRuns.Add([] { return bool(s_told); });

// Only faded: the guide that follows points at one of its buttons.
static void FadeDisplay(float alpha) {
    if (Object* display = Scene::Find("PrefabmainPanel"))
        FadeTo(display, alpha, 0.2f);
}

void TownInvitation::OnCreate() {
    constexpr float kAboveTheWords = 0.9f;
    auto* board = ItemCreateManager::Instance();
    Object* fountain = board ? board->GetItemByItemId(FairytownAreaInfo::StatueOf(1)) : nullptr;
    if (!fountain)
        return;
    m_fountain = fountain->Get<BaseItem>();
    m_fountain->UpdateSortOrder(1);
    s_told = this;
    m_isDark = true;
    MapVeil::Show(true);
    FadeDisplay(0);
    Owner().Get<Image>()->SetTint(Color(0, 0, 0, 0));  // or the fountain would be dark, too
    EventManager::dispatchEvent(EventType::MOVECAMERA, fountain->Position() - Vec3(0, kAboveTheWords));
}

void TownInvitation::OnDestroy() {
    if (!m_isDark)
        return;
    if (m_fountain)
        m_fountain->UpdateSortOrder(0);
    MapVeil::Show(false);
    FadeDisplay(1);
}
