#pragma once

#include "engine/core/Object.h"

// The bears' family picture in the template "familypicture": what hasn't been won is covered, piece by piece. With the last one
// the player sits on the fourth chair.
class FamilyPicture : public Component {
public:
    void OnCreate() override;
    void Refresh();
    // Takes the cover off a piece that has just been won.
    void Uncover(int piece);

private:
    Ref<Object> m_covers = Child("covers");
};
