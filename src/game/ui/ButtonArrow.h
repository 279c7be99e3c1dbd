#pragma once

class Object;

// An arrow points at a button for so many seconds, from a side where it lies on no other button, or else stands on it. It may be none.
void PointAtButton(Object* button, float seconds = 3);
