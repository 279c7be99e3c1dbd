#pragma once

#include <string>

#include "engine/core/Component.h"
#include "engine/core/Task.h"
#include "engine/input/Touch.h"

struct EventData;

// The gate with its rusty lion, and the board that counts the visitors. Both have been shut for years. On the Great Day, when the
// last family has its house, the lion roars, the gate opens, and everybody comes.
class ZooGate : public Component, public Touchable {
public:
    void OnFirstFrame() override;
    void OnDestroy() override;
    void OnRelease(const Touch& touch) override;

    // All that the player sees of it. `show` keeps other news waiting, and ends with it.
    Task Open(Ref<Object> show);

private:
    void OnTextChange(const EventData&) { ShowVisitors(); }
    void ShowVisitors();
    void ShowBoard(const std::string& visitors);
    void Swing(float seconds);
    void LoseRust();
    void LetIn();
    Task Visit(std::string figure, Vec3 house, float after);

    Ref<Object> m_lion = Child("lion");
};
