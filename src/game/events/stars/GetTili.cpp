#include "engine/anim/Tween.h"
#include "engine/core/Strings.h"
#include "engine/sound/Sounds.h"
#include "game/core/Hooks.h"
#include "game/core/ItemIds.h"
#include "game/events/stars/StarEvent.h"
#include "game/ui/BaseDialog.h"

namespace {
// A level of a star event is reached: its gift of stamina, and then those of further levels, one at a tap.
class GetTili : public BaseDialog {
public:
    void InitUI() override;
    void ClickClose();

    int actId = 0;
};
}
COMPONENT(GetTili, BaseDialog, ClickClose);

static const bool s_opener = DialogManager::Add("OpenStarGift", {
    .layout = "GetTili", .again = DialogManager::Again::Nothing, .sound = "popup_new_level",
    .pass = [](Object& dialog, const Value& id) { dialog.Get<GetTili>()->actId = id.To<int>(); }});

void GetTili::InitUI() {
    StarEvent& event = StarEvent::Of(actId);
    if (event.WaitingGifts() < 1)
        return CloseAction();
    int level = event.run->tiliPanel;
    At<Label>("view/progress/num").SetText(ToText(level + 1) + "/" + ToText(int(event.run->m_buildActList.size())));
    At<Label>("view/num1").SetText("×" + ToText(event.GiftOf(level)));
    PunchScale(&At<Object>("view/gift"), 0.25f, 0.5f);
}

// It is theirs before it flies. Who has reached the first level sees what it is good for.
void GetTili::ClickClose() {
    constexpr float kFlies = 0.5f;
    StarEvent& event = StarEvent::Of(actId);
    if (Closing())
        return;
    if (event.WaitingGifts() > 0) {
        int stamina = event.GiftOf(event.run->tiliPanel);
        event.TakeGift();
        Sounds::Play("get_energy");
        Hooks::rewardFlies(ItemIds::stamina, At<Object>("view/gift").Position(), stamina);
    }
    if (event.WaitingGifts() > 0)
        return InitUI();
    After(&Owner(), kFlies, [this, &event] {
        CloseAction([&event] {
            if (event.run->nowLevel == 1 && event.run->tiliPanel == 1)
                event.ShowTrack();
        });
    });
}
