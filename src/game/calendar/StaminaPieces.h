#pragma once

#include <functional>
#include <string>
#include <utility>

#include "game/calendar/GiftTrack.h"
#include "game/core/Hooks.h"

// Spent stamina that turns into the pieces with which an event is played: dice, hammers, forks, cakes. The event's button
// shows them, on islands too where their stamina counts.
//     StaminaPieces forks{*this, {.price = 90, .onLand = 1.5f, .icon = "forkTili"}, [this] { return Purse{run->useTili, run->forks}; }};
class StaminaPieces : public Living {
public:
    struct Rules {
        int price = 0;           // stamina for one
        float onLand = 1;        // how much a point of stamina counts on the main map,
        float onIslands = 1;     // and there; 0 for nothing
        int most = 0;            // who holds so many gathers none until some are used; 0 for no limit
        int extra = 0;           // so many more whenever the gauge is full
        int daily = 0;           // free ones, once a day
        std::string icon = {};   // rises over what was worked on, and flies to whatever has this `tag` in the event's button
    };
    // Where the run keeps them
    struct Purse {
        int &gathered, &held;
        int64_t* lastFree = nullptr;  // when the free ones were taken
        int price = 0;            // where it is the run's own
        bool off = false;         // the player wants none
    };
    template <class Event>
    StaminaPieces(Event& event, Rules rules, std::function<Purse()> purse)
        : m_event(event), m_rules(std::move(rules)), m_purse(std::move(purse)), m_save([&event] { event.run.Save(); }) {
        Join();
        event.run.onRead.Add([this, &event] {
            if (event.run)
                Limit();
        });
    }
    StaminaPieces(const StaminaPieces&) = delete;
    ~StaminaPieces() override;
    // An event's own, or none
    static const StaminaPieces* Of(const TimedEvent& event);

    int Held() const;
    bool IsFull() const { return m_rules.most > 0 && Held() >= m_rules.most; }
    // Stamina towards the next one, and how much it takes
    std::pair<int, int> Gauge() const;
    std::string GaugeText() const;  // "30/100", or that no more can be held
    void Add(int pieces);
    // They are gone before anything moves. False when there aren't so many.
    bool Use(int pieces = 1);
    // None is left for a player who wants one, and hears so. When they leave the event's world, work shows them where more come from.
    bool IsMissed();
    // They leave it: what of this family lies on the land comes before that.
    void LeadBack(const char* family = "");
    bool HasFree() const;
    void TakeFree();

private:
    void Join();
    void Limit() const;
    void JoinOn(MapKind map, float worth);
    bool Gathers() const;
    void Gather(int stamina);
    int Price() const;
    void Changed() const;

    const TimedEvent& m_event;
    Rules m_rules;
    std::function<Purse()> m_purse;
    std::function<void()> m_save;
    bool m_missed = false;
};
