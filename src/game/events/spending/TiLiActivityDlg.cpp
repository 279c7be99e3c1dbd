#include <algorithm>
#include <cmath>
#include <utility>

#include "engine/anim/Tween.h"
#include "engine/core/Lists.h"
#include "engine/draw/Image.h"
#include "engine/sound/Sounds.h"
#include "game/calendar/TrackDlg.h"
#include "game/core/Texts.h"
#include "game/events/spending/TiLiSuns.h"
#include "game/ui/ActButton.h"

namespace {
// A hive, cut open. Each gift has a cell, one higher than the other, and the honey stands between two of them just as far
// as the stamina that was spent. Whoever closes it takes along what is ready.
class TiLiActivityDlg : public TrackDlg {
public:
    void InitUI() override;
    void ClickCloseEvent();
    void ClickBather();
    void ClickSleeper();

protected:
    void Refresh() override;

private:
    void ShowCell(int step, Object& stand);
    int StepsInAll() const { return int(Track().Gifts().size()); }
    // How high the honey stands when so many gifts are reached, and a part of the next
    float Level(float done) const;
    void Rise(float level);
    void Swim();

    Ref<Object> m_hive = Child("view/hive");
    Ref<Image> m_honey = Child("view/hive/honey"), m_ribs = Child("view/hive/ribs");
    Ref<Object> m_surface = Child("view/hive/surface"), m_jet = Child("view/hive/jet"), m_bather = Child("view/hive/bather");
    std::vector<bool> m_taken;
    float m_level = 0, m_swimsTo = 0;
    bool m_hasHoney = false;
};
}
COMPONENT(TiLiActivityDlg, TrackDlg, ClickCloseEvent, ClickBather, ClickSleeper);

// The comb: a cell's half width, and how far one is from the next
constexpr float kCell = 58, kRow = kCell * 0.866f, kColumn = kCell * 1.5f;
constexpr float kFloor = -285, kLowest = -228, kBrim = 250;  // the hollow's floor, its first cell and how high it can be filled

namespace {
// What depends on how many gifts there are: the large cell of the last one, and who sleeps beside it
struct Comb {
    Vec2 last;
    float large;
    Vec2 bed;
};
}

static const Comb& CombOf(int steps) {
    constexpr int kFew = 7;
    static constexpr Comb kSmall{{0, 112}, 1.42f, {kColumn * 2 - 5, 73}}, kLarge{{0, 190}, 1.22f, {0, 73}};
    return steps <= kFew ? kSmall : kLarge;
}

// From row to row it winds upwards; the last gift has the large cell under the roof.
static Vec2 PlaceOf(int step, int steps) {
    static constexpr int kColumns[] = {-2, -1, 0, 1, 2, 1, 2, 1};
    if (step == steps - 1)
        return CombOf(steps).last;
    const int row = std::min(step, int(std::size(kColumns)) - 1);
    return {kColumn * float(kColumns[row]), kLowest + kRow * float(row)};
}

void TiLiActivityDlg::InitUI() {
    m_gifts->dress = [this](int step, Object& stand) { ShowCell(step, stand); };
    TrackDlg::InitUI();
    constexpr float kGlow = 320;  // so high the last gift's rays are seen
    const Comb& comb = CombOf(StepsInAll());
    auto rays = m_hive->Find("rays");
    rays->SetLocalPosition(comb.last);
    rays->SetLocalScale((kGlow - comb.last.y) / (rays->Size().y / 2));
    m_hive->Find("bed")->SetLocalPosition(comb.bed);
}

void TiLiActivityDlg::ShowCell(int step, Object& stand) {
    constexpr int kLong = 30;  // minutes that a sun shines
    const RewardCell& gift = stand.At<RewardCell>("free");
    const bool taken = gift.GetState() == RewardCell::Taken, last = step == StepsInAll() - 1;
    stand.SetPosition(m_hive->ToWorld(PlaceOf(step, StepsInAll())));
    stand.SetLocalScale(last ? CombOf(StepsInAll()).large : 1);
    stand.Find("sun")->SetActive(!taken && gift.Reward().itemId == TiLiSuns::kSun && gift.Reward().itemNum >= kLong);
    stand.Find("mark")->SetActive(true);
    stand.Find("free/num")->SetActive(!taken);
    stand.Find("free/icon")->SetLocalScale(last ? 1.15f : 1);
    stand.Find("free/icon")->SetLocalPosition({0, last ? 20.f : 10.f});
    m_taken.resize(size_t(StepsInAll()), taken);
    if (taken && !m_taken[size_t(step)])  // it is closed with wax
        PunchScale(stand.Find("done"), 0.2f, 0.5f);
    m_taken[size_t(step)] = taken;
}

void TiLiActivityDlg::Refresh() {
    constexpr float kRises = 0.9f;
    TrackDlg::Refresh();
    if (!Event()->HasRun())
        return;
    std::vector<int> needed;
    int ready = 0;
    for (const auto& gift : Track().Gifts()) {
        needed.push_back(gift.needed);
        ready += Track().StateOf(gift) == RewardCell::Ready;
    }
    At<ActButton>("view/claimBtn").Show(Texts::claim, "tasks/gift", ready);
    At<Object>("view/claimBtn").SetActive(ready > 0);
    const float level = Level(RewardTrack::Progress(Track().Points(), needed));
    if (!std::exchange(m_hasHoney, true))
        m_level = std::max(kFloor, level - kRow);
    Tweens::KillId("honey", &Owner());
    NumberTo(&Owner(), m_level, level, kRises, [this](float now) { Rise(now); }).SetEase(Ease::InOutSine).SetId("honey", &Owner());
}

float TiLiActivityDlg::Level(float done) const {
    auto full = [this](int steps) {
        const float half = steps == StepsInAll() ? kRow * CombOf(steps).large : kRow;
        return steps == 0 ? kFloor : PlaceOf(steps - 1, StepsInAll()).y + half;
    };
    const int whole = int(done);
    return whole >= StepsInAll() ? kBrim : std::lerp(full(whole), full(whole + 1), done - float(whole));
}

// The hollow narrows towards its roof. Who sleeps gets up in time, and who bathes is lifted onto the roof in the end.
void TiLiActivityDlg::Rise(float level) {
    constexpr float kRoof = 269, kWall = -245, kBent = 2.9f;  // how the hollow is drawn
    constexpr float kWakes = 20, kRing = 22, kLid = 298;
    m_level = level;
    const Object& honey = m_honey->Owner();
    for (auto& part : {m_honey, m_ribs})
        part->SetFillAmount((level - honey.LocalPosition().y + honey.Size().y / 2) / honey.Size().y);
    const float up = std::clamp((level - kWall) / (kRoof - kWall), 0.f, 1.f);
    const float wide = std::pow(1 - std::pow(up, kBent), 1 / kBent);
    m_surface->SetLocalPosition({0, level});
    m_surface->SetLocalScale({wide, 1, 1});
    m_jet->SetSize({m_jet->Size().x, std::max(0.f, m_jet->LocalPosition().y - level)});
    m_hive->Find("rings")->SetLocalPosition({m_jet->LocalPosition().x, level});
    m_hive->Find("rings")->SetActive(m_jet->Size().y > kRow);
    const float lifted = std::clamp((level - kBrim) / kRing + 1, 0.f, 1.f);
    m_bather->SetLocalPosition({m_bather->LocalPosition().x, std::lerp(std::max(level, kFloor + kRing), kLid, lifted)});
    Swim();
    const bool sleeps = level < m_hive->Find("bed")->LocalPosition().y - kWakes;
    m_hive->Find("bed")->SetActive(sleeps);
    m_hive->Find("awake")->SetActive(!sleeps);
}

// Who bathes keeps clear of the gifts that are still to come, and swims to where there is room.
void TiLiActivityDlg::Swim() {
    constexpr float kSeconds = 1, kRoof = 0;
    constexpr std::pair<float, float> kPlaces[] = {{-180, 186}, {-80, -212}, {-20, -62}, {165, -150}, {kBrim - 1, -108}};  // up to this level there
    auto place = std::ranges::find_if(kPlaces, [this](const auto& stretch) { return m_level < stretch.first; });
    const float to = place == std::end(kPlaces) ? kRoof : place->second;
    if (std::exchange(m_swimsTo, to) != to)
        MoveLocalX(m_bather, to, kSeconds).SetEase(Ease::InOutSine);
}

void TiLiActivityDlg::ClickCloseEvent() {
    ClickGetReward();
    CloseAction();
}

// A somersault, and the honey splashes.
void TiLiActivityDlg::ClickBather() {
    constexpr float kSeconds = 0.7f, kHigh = 46;
    auto bee = m_bather->Find("bee");
    if (Tweens::Running(bee))
        return;
    Sounds::Play("drop_object");
    RotateTo(bee, 360, kSeconds).SetEase(Ease::InOutQuad).OnEnd([bee] { bee->SetLocalRotation(0); });
    MoveLocalY(bee, bee->LocalPosition().y + kHigh, kSeconds / 2).SetLoops(2, Loop::BackAndForth);
    m_bather->Find("splash")->SetActive(false);
    After(m_bather, kSeconds, [this] { m_bather->Find("splash")->SetActive(true); });
}

// Somebody looks up for a moment, and goes on sleeping.
void TiLiActivityDlg::ClickSleeper() {
    constexpr float kLooks = 1.6f;
    auto bed = m_hive->Find("bed");
    if (Tweens::Running(bed))
        return;
    Sounds::Play("snore_1");
    bed->Find("eyes")->SetActive(true);
    PunchScale(bed, 0.12f, 0.4f);
    After(bed, kLooks, [bed] { bed->Find("eyes")->SetActive(false); });
}
