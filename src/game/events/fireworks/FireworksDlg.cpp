#include <cmath>
#include <utility>

#include "engine/anim/Tween.h"
#include "engine/core/Strings.h"
#include "engine/draw/Image.h"
#include "game/calendar/Host.h"
#include "game/calendar/TrackDlg.h"
#include "game/core/Texts.h"
#include "game/events/fireworks/FireworksEvent.h"
#include "game/land/ItemCreateManager.h"
#include "game/ui/ActButton.h"
#include "game/ui/ProgressPicture.h"

static FireworksEvent& Night() { return FireworksEvent::Instance(); }

static const bool s_opener = DialogManager::Add("OpenFireworksDlg", {
    .layout = "FireworksDlg", .again = DialogManager::Again::Nothing, .sound = "popup_tabs"});

// Those that can be lit
static ItemCreateFactory::Items Rockets() {
    auto* board = ItemCreateManager::Instance();
    return board ? board->GetItemsToGive(FireworksEvent::kBest) : ItemCreateFactory::Items();
}

namespace {
// The sky over the castle, which every gift that is reached makes brighter
class FireworksDlg : public TrackDlg {
public:
    void InitUI() override {
        At<Host>("view/friend/host").hasNothing = Rockets().empty();
        m_gifts->dress = [](int, Object& pot) {
            const bool ready = pot.At<RewardCell>("free").GetState() == RewardCell::Ready;
            pot.At<Image>("now").SetPicture(ready ? "firedragon/pot_ready" : "firedragon/pot_next");
            pot.Find("shine")->SetActive(ready);
            pot.Find("mark")->SetActive(true);
        };
        m_gifts->glides.Listen(this, [this](float done) { ShowSpark(done); });
        TrackDlg::InitUI();
    }
    void ClickAct();

protected:
    void Refresh() override;

private:
    void ShowSpark(float done);
    void ShowDragon();
    void Light(int pieces);
    void Cheer();
    void Fly();

    int m_pieces = -1;  // that burn
};
}
COMPONENT(FireworksDlg, TrackDlg, ClickAct);

void FireworksDlg::Refresh() {
    constexpr int kLight = 306;
    TrackDlg::Refresh();
    if (!Night().HasRun())
        return;
    int rockets = int(Rockets().size());
    At<ActButton>("view/act").Show(rockets ? kLight : Texts::find, "night/rocket", rockets);
    At<Object>("view/act").SetActive(Night().IsOpen());
    ShowDragon();
}

// It burns in front of the pots and never over a number: before the first, and then between one and the next.
void FireworksDlg::ShowSpark(float done) {
    constexpr float kPitch = 96, kFirst = 0.4f, kWay = 0.2f;  // from pot to pot, and where between them
    Object& spark = At<Object>("view/gifts/spark");
    const float part = done - std::floor(done), between = done < 1 ? part / 2 : part - (kFirst + kWay * part);
    spark.SetPosition(At<Object>("view/gifts/list/content/bar/knob").Position());
    spark.SetLocalPosition(spark.LocalPosition() - Vec3(between * kPitch, 0));
    spark.SetActive(done < float(Track().Gifts().size()));  // in the end it has burnt down
}

// Whoever comes for a new gift sees its piece light up.
void FireworksDlg::ShowDragon() {
    constexpr float kWaits = 0.7f;
    const int pieces = Track().Reached();
    Object* moon = &At<Object>("view/sky/moon");
    if (m_pieces < 0 && Track().AnyReady()) {
        Light(pieces - 1);
        After(moon, kWaits, [this] {
            if (Night().HasRun())
                Light(Track().Reached());
        });
    } else if (!Tweens::Running(moon)) {
        Light(pieces);
    }
}

// He grows piece by piece, lights the castle and the lake, and bites the moon. When his tail is on he lets go of it.
void FireworksDlg::Light(int pieces) {
    constexpr float kBrightest = 0.5f;
    constexpr int kBites = 3;
    const int all = int(Track().Gifts().size()), before = std::exchange(m_pieces, pieces);
    if (before == pieces)
        return;
    At<ProgressPicture>("view/sky/dragon/fires").Show(float(pieces));
    At<ProgressPicture>("view/lake/lights").Show(float(pieces));
    FadeTo(&At<Object>("view/shore/lit"), kBrightest * float(pieces) / float(all), 1);
    const int bites = pieces == all ? 0 : (pieces * kBites + all - 1) / all;
    At<Image>("view/sky/moon").SetPicture("firedragon/moon_" + ToText(bites));
    if (before >= 0)
        Cheer();
    if (pieces == all)
        Fly();
}

// All arms go up, one pair after another.
void FireworksDlg::Cheer() {
    constexpr float kNext = 0.12f, kSeconds = 2.2f;
    float wait = 0;
    for (Object* one : At<Object>("view/crowd").Children()) {
        auto calm = one->Find("calm"), glad = one->Find("glad");
        if (!glad)
            continue;
        auto show = [calm, glad](bool cheers) {
            calm->SetActive(!cheers);
            glad->SetActive(cheers);
        };
        After(one, wait += kNext, [one, show] {
            show(true);
            PunchScale(one, 0.08f, 0.5f);
            After(one, kSeconds, [show] { show(false); });
        });
    }
}

// Once round the castle, and what he leaves on the water goes with him
void FireworksDlg::Fly() {
    constexpr float kWaits = 1.2f, kAway = 1500, kSeconds = 2.6f;
    for (const char* part : {"view/sky/dragon", "view/lake/lights"}) {
        Object* flies = &At<Object>(part);
        Sequence::On(flies)
            .Wait(kWaits)
            .Append(MoveLocalX(flies, kAway, kSeconds).SetEase(Ease::InSine))
            .Call([flies] { flies->SetLocalPosition({-kAway, 0}); })
            .Append(MoveLocalX(flies, 0, kSeconds).SetEase(Ease::OutSine));
    }
}

void FireworksDlg::ClickAct() {
    if (Closing())
        return;
    CloseAction();
    if (Night().IsOpen())
        Night().Find();
}
