#pragma once

// The phone's back key closes the dialog on top, if a finger could: those that wait for an answer have no close button.
class BackKey {
public:
    static void Press();
};
