#pragma once

#include <string>

#include "engine/core/Object.h"

// Who keeps an event's world, in the template "host": greets whoever comes, cheers at each point and finds words for each
// gift. The layout names the texts of the moods in their order, and the table `hostWords` those of the last two, which follow from
// the run alone; a mood without one is shown in silence.
class Host : public Component {
public:
    enum Mood { Hello, Nearly, Joy, NothingLeft, LastHour, GiftWaits, End };

    void OnFirstFrame() override;
    void React(int mood);
    void Say(const std::string& text);
    void ClickHost();

    int event = 0;
    std::string says;  // "92001 92002 92003 92004 92005"
    int words = 0;  // a row of hostWords, for one of several hosts of the same event
    int rests = 0;  // a layout's text for `stays`
    std::string greets = "stand1";  // the clip of the hello: not everybody has good news
    bool calm = false;        // points alone are no reason for joy: the event's game says when there is one
    std::string stays;        // what is said as long as there is nothing new; without it, silence
    bool hasNothing = false;  // there is nothing with which the player could act

private:
    // What a player who comes in now is told
    Mood Greeting() const;
    bool IsNearly() const;
    int TextOf(int mood) const;
    void Look();
    void Act(int mood);

    int m_mood = Hello;
    int m_points = 0, m_needed = 0;
    bool m_nearly = false, m_wasGlad = false;
};
