#include "game/life/tasks/TallTale.h"

#include <set>

#include "engine/anim/Tween.h"
#include "engine/core/Clock.h"
#include "engine/core/Random.h"
#include "engine/data/Store.h"
#include "engine/draw/Image.h"
#include "engine/draw/Label.h"
#include "engine/sound/Sounds.h"
#include "game/core/Hooks.h"
#include "game/core/Tables.h"
#include "game/core/Texts.h"
#include "game/core/TimeUtil.h"

COMPONENT(TallTale, Component, ClickPuss, ClickWho);

// What he says it was, and its shadow; who it really was, so many units high, what they have to say about it, and where his hat
// sits on them, in hundredths of their height from their feet.
struct TaleInfo {
    int kind = 0;
    int says = 0;
    std::string shadow, who;
    int height = 0;
    int truth = 0;
    int hatx = 0, haty = 0;
    RECORD(TaleInfo, kind, says, shadow, who, height, truth, hatx, haty);
};
static Table<TaleInfo> s_tales("taleList");
// Whoever opens this ten times a day hears the truth unasked once.
static std::set<int> s_heard;
static const bool s_forgets = (Hooks::playerChanged.Add([] { s_heard.clear(); }), true);

// One after another: the next on the player's next day, or on Monday.
static Rec<TaleInfo> TaleNow(TallTale::Kind kind) {
    constexpr int64_t kWeek = 7 * 86400;
    auto tales = s_tales.All([kind](const TaleInfo& tale) { return tale.kind == kind; });
    if (tales.empty())
        return nullptr;
    const int64_t turn = kind == TallTale::Week ? (Clock::Now() + TimeUtil::GetFreshTime() + kWeek / 2) / kWeek : Store::Int("loginDay");
    return tales[size_t(turn) % tales.size()];
}

void TallTale::OnShow() { Start(Fence()); }

void TallTale::Tell(Kind kind, float done) {
    Rec<TaleInfo> tale = TaleNow(kind);
    if (!tale)
        return;
    if (tale != m_tale)
        Begin(tale);
    if (done != m_done)
        Grow(done);
}

void TallTale::Begin(const Rec<TaleInfo>& tale) {
    constexpr float kPause = 2.4f;
    m_tale = tale;
    m_done = -1;
    Tweens::Kill(m_hat);
    m_hat->SetActive(false);
    m_puss->SetSkin("hat");
    m_shadow->At<Image>("picture").SetPicture("tales/" + tale->shadow);
    m_shadow->SetLocalScale(0.3f);
    m_who->SetSize({float(tale->height), float(tale->height)});
    m_who->Get<Image>()->SetPicture("tales/" + tale->who);
    Say(*m_said, tale->says);
    m_truth->SetActive(false);
    m_answering.Stop();
    if (s_heard.insert(tale->says).second)
        m_answering = Start(Answer(kPause));
}

// It stands on the ground at the sail's right, and comes nearer the middle as it grows.
void TallTale::Grow(float done) {
    constexpr Vec2 kSmall{132, 0.56f}, kWhole{34, 1};  // where it stands, and its size
    constexpr float kSeconds = 0.5f, kLostSoon = 0.7f;
    const Vec2 now = kSmall + (kWhole - kSmall) * done;
    MoveLocalX(m_shadow, now.x, kSeconds);
    ScaleTo(m_shadow, now.y, kSeconds).SetEase(Ease::OutBack);
    m_done = done;
    if (done >= 1)
        After(m_hat, kLostSoon, [this] { LoseHat(); });
}

void TallTale::LoseHat() {
    constexpr int kMyHat = 151241;
    constexpr float kSeconds = 0.6f, kHigh = 90, kOnHat = 0.0052f;
    const float height = float(m_tale->height);
    const Vec3 end = m_who->LocalPosition() + Vec3{float(m_tale->hatx), float(m_tale->haty)} * (height / 100);
    m_hat->SetActive(true);
    m_hat->SetLocalPosition(m_onHead);
    m_hat->SetLocalScale(1);
    m_puss->SetSkin("bare");
    m_puss->Play(1, "startle", false);
    Sounds::Play("lid_pop");
    PathTo(m_hat, {(m_onHead + end) * 0.5f + Vec3{0, kHigh}, end}, kSeconds, true, true).SetEase(Ease::InOutQuad);
    ScaleTo(m_hat, kOnHat * height, kSeconds).OnEnd([this] { PunchScale(m_who, 0.12f, 0.3f); });
    Say(*m_said, kMyHat);
}

void TallTale::Say(Object& bubble, int text) {
    bubble.SetActive(true);
    bubble.At<Label>("text").SetText(Texts::Of(text));
    Tweens::Kill(&bubble);
    bubble.SetLocalScale(0.6f);
    ScaleTo(&bubble, 1, 0.25f).SetEase(Ease::OutBack);
}

Task TallTale::Fence() {
    for (;;) {
        co_await Seconds(Random::Range(4.f, 7.f));
        Lunge();
    }
}

void TallTale::Lunge() {
    constexpr float kHits = 0.25f;
    m_puss->Play(1, "lunge", false);
    After(m_shadow, kHits, [this] { PunchScale(m_shadow->Find("picture"), 0.08f, 0.4f); });
}

// Whoever sits there has seen it, too.
Task TallTale::Answer(float after) {
    constexpr float kReads = 3.5f;
    co_await Seconds(after);
    Say(*m_truth, m_tale->truth);
    co_await Seconds(kReads);
    m_truth->SetActive(false);
}

void TallTale::ClickPuss() {
    Sounds::Play("object_tap");
    Lunge();
}

void TallTale::ClickWho() {
    Sounds::Play("object_tap");
    PunchScale(m_who, 0.1f, 0.3f);
    m_answering.Stop();
    m_answering = Start(Answer(0));
}
