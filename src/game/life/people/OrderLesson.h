#pragma once

// A new player's first order, shown with arrows: to the friend who wishes for something, to the card's button, to where
// missing things are looked for, to the field on which they grow, and to what was harvested there. Who does something of
// it unasked is a step further.
class OrderLesson {
public:
    // As the progress counts them
    enum Step { Friend = 5, Window = 6, Missing = 7, Field = 8, Over = 100 };
    static bool At(Step step);
    static void GoTo(Step step);
    static void Advance(Step from, Step to) {
        if (At(from))
            GoTo(to);
    }
    // There is a first order: the first friend shows where.
    static void Begin();
    // Its window is open, by whatever way: the friend needn't show it any more.
    static void FoundWindow();
    // The cards point at their buttons, also until a first meal was handed over.
    static bool PointsAtCards();
};
