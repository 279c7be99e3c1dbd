#pragma once

#include "engine/core/Clock.h"
#include "game/calendar/TimedEvent.h"

// The pet cards are on for as long as this lives.
class PetCards : public TimedEvent {
public:
    explicit PetCards(int64_t length = 10 * 86400) : TimedEvent({.ids = {1200}, .length = length, .mayBegin = [] { return false; }}) {}

protected:
    int64_t OpenTime() const override { return m_start; }
    void Begin(int64_t, const ActivityServerInfo&) override {}
    void Forget() override { m_start = 0; }

private:
    int64_t m_start = Clock::Now();
};
