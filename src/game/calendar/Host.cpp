#include "game/calendar/Host.h"

#include <algorithm>
#include <tuple>
#include <utility>

#include "engine/anim/Figure.h"
#include "engine/anim/Tween.h"
#include "engine/core/Lists.h"
#include "engine/core/Strings.h"
#include "engine/draw/Label.h"
#include "game/calendar/EventState.h"
#include "game/calendar/GiftTrack.h"
#include "game/calendar/Trail.h"
#include "game/core/Tables.h"
#include "game/core/Texts.h"
#include "game/ui/Stance.h"

COMPONENT(Host, Component, React, ClickHost);
SETTINGS(Host, event, says, words, rests, greets, calm);

namespace {
// What whoever keeps an event's world says to a player who can take a gift, and when there is nothing more to do
struct HostWords {
    int event = 0;
    int gift = 0;
    int end = 0;
    int idle = 0;  // the same for whom nothing came of it, where `end` would praise or thank them
    RECORD(HostWords, event, gift, end, idle);
};
}
static KeyedTable s_words("hostWords", &HostWords::event, "acitivtyExcel");

constexpr const char* kGlad = "stand1";

static const TimedEvent* Run(int event) {
    const TimedEvent* shown = TimedEvent::Of(event);
    return shown && shown->HasRun() ? shown : nullptr;
}

void Host::OnFirstFrame() {
    constexpr float kLooksUp = 0.6f;
    Owner().Find("said")->SetAlpha(0);
    if (!Run(event))
        return;
    if (rests)
        stays = Texts::Of(rests);
    std::tie(m_points, m_needed) = Run(event)->Goal();
    m_nearly = IsNearly();
    GiftTrack::changed.Add(this, [this] { Look(); });
    After(&Owner(), kLooksUp, [this] {
        if (Run(event))
            React(Greeting());
    });
}

bool Host::IsNearly() const {
    constexpr float kNearly = 0.8f;
    auto [points, needed] = Run(event)->Goal();
    return points < needed && float(points) >= kNearly * float(needed);
}

// Some events have a reward for everybody: the sight of their end. A gift it is not.
static bool GiftIsReady(const TimedEvent& event) {
    const auto* own = dynamic_cast<const HasGifts*>(&event);
    return own ? std::ranges::any_of(own->AllGifts(), [](const NextGift& gift) { return gift.state == RewardCell::Ready; })
               : event.HasReward();
}

Host::Mood Host::Greeting() const {
    constexpr int64_t kHour = 3600;
    const TimedEvent* shown = Run(event);
    if (GiftIsReady(*shown))
        return GiftWaits;
    if (shown->IsOver())
        return End;
    // Nobody is asked to hurry who can't win any more; and then bad news is over, too.
    if (const auto* track = dynamic_cast<const GiftTrack*>(shown); track && track->AllTaken())
        return greets == kGlad ? Hello : End;
    if (shown->LeftTime() < kHour)
        return LastHour;
    return m_nearly ? Nearly : hasNothing && m_points > 0 ? NothingLeft : Hello;
}

void Host::Look() {
    if (!Run(event))
        return;
    if (Run(event)->IsOver()) {  // perhaps just now
        const int text = TextOf(Greeting());
        if (text && At<Label>("said/text").GetText() != Texts::Of(text))
            React(Greeting());
        return;
    }
    auto [points, needed] = Run(event)->Goal();
    bool nearly = IsNearly(), gift = std::exchange(m_needed, needed) != needed;
    if (std::exchange(m_points, points) != points && !calm) {
        if (nearly && !m_nearly)
            React(Nearly);
        else if (bool first = !std::exchange(m_wasGlad, true); first || gift)
            React(Joy);
        else
            Act(Joy);
    }
    m_nearly = nearly;
}

// The gift may have been taken since.
void Host::ClickHost() { React(m_mood == GiftWaits && Run(event) ? Greeting() : m_mood); }

void Host::React(int mood) {
    Act(mood);
    if (const int text = TextOf(mood); text || !stays.empty())
        Say(text ? Texts::Of(text) : stays);
}

static bool IsIdle(const TimedEvent& event) {
    if (const auto* trail = dynamic_cast<const Trail*>(&event))  // what counts there is the way
        return std::ranges::none_of(trail->Steps(), [trail](const auto& step) { return trail->IsTaken(*step); });
    const auto* own = dynamic_cast<const HasGifts*>(&event);
    return own ? std::ranges::none_of(own->AllGifts(), [](const NextGift& gift) { return gift.state == RewardCell::Taken; })
               : event.Goal().first == 0;
}

// Somebody who stands beside a talker says nothing at all.
int Host::TextOf(int mood) const {
    if (mood < GiftWaits)
        return ToInt(EntryAt(Split(says, ' '), mood));
    const bool talks = says.find_first_not_of("0 ") != std::string::npos;
    Rec<HostWords> row = talks ? s_words.Find(words ? words : event) : nullptr;
    if (!row || mood == GiftWaits)
        return row ? row->gift : 0;
    const TimedEvent* shown = Run(event);
    return row->idle && shown && IsIdle(*shown) ? row->idle : row->end;
}

void Host::Act(int mood) {
    static constexpr const char* kClips[] = {"", "think", "cheer", "stand4", "talk", "cheer", "stand1"};
    m_mood = mood;
    if (auto figure = Owner().GetDown<Figure>()) {
        figure->Play(0, mood == Hello ? greets : kClips[mood], false);
        figure->OnClipEnd(this, [figure](const std::string&) { figure->Play(0, Stance::Of(figure->DataName()), true); });
    } else if (auto picture = Owner().Find("picture"); picture && !Tweens::Running(picture)) {
        PunchScale(picture, mood == Joy ? 0.1f : 0.04f, 0.5f);
    }
}

void Host::Say(const std::string& text) {
    constexpr float kReads = 3.5f;
    auto said = Owner().Find("said");
    Tweens::Kill(said);
    said->At<Label>("text").SetText(text);
    said->SetAlpha(1);
    said->SetLocalScale(0.6f);
    ScaleTo(said, 1, 0.3f).SetEase(Ease::OutBack);
    if (stays.empty())
        FadeTo(said, 0, 0.4f).SetDelay(kReads);
    else if (text != stays)
        After(said, kReads, [this] {
            if (!Run(event) || !Run(event)->IsOver())  // what the player could do is past then
                Say(stays);
        });
}
