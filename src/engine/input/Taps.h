#pragma once

class Object;
struct Touch;

// Of several fingers one is meant: the one that moves, or that comes to another one that lies there. So neither of two that zoom
// taps anything, while a tap beside a thumb that rests on the screen is one.
bool IsMeant(const Touch& touch);
// It has lain there for so long that nobody means anything by lifting it: a palm, or a thumb.
bool HasRested(const Touch& touch);
// It has just been lifted, and that was a tap. Nothing else clicks what lies on a map.
bool IsTap(const Touch& touch);
// It pulls what it has taken hold of. One that only lies there, as the thumb does that holds the phone, slips by less.
bool Pulls(const Touch& touch);
// The finger that has come last, or none: whatever is done just now is done with it.
const Touch* NewestTouch();
// What was under it when it came down, before that moved or made way; or none
Object* HitBy(const Touch& touch);
