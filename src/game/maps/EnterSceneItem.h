#pragma once

#include <string>

#include "engine/core/Component.h"
#include "engine/core/Object.h"
#include "game/core/Hook.h"

// A map on the travel panel: the player is there, can go there, or learns what opens it. What a map shows besides, its own
// class adds.
class EnterSceneItem : public Component {
public:
    // Where leaving costs something, whoever knows of it asks first, and goes on to that scene when the player wants to.
    static inline Hook<bool(const std::string& scene)> asksFirst;

    virtual void ShowByScene();  // when the panel opens
    virtual void ClickGoBtnEvent();
    void OnClickedLearnBtn();
    void StayHere();
    void ClickPicture();  // does what the button below it does

    std::string scene;
    int level = 0;  // of the player, from which it is open
    // Texts about one that isn't: its name, what it is, what leads there
    int learnName = 0, learnDesc = 0, learnHow = 0;
    std::string learnSky;  // a picture of it
    int notYet = 0;        // to who is old enough

protected:
    virtual bool IsOpen() const;
    // Somebody who would like to play on there can.
    virtual bool StaminaIsFull() const { return false; }
    // The stamina's icon calls.
    void DoStrengthAction();

    bool IsHere() const;
    bool IsOldEnough() const;
    Ref<Object> goBtnObj = Child("go"), hereObj = Child("here"), learnObj = Child("learn"), strength = Child("strength"),
                noopentf = Child("needs");
};
