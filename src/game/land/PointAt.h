#pragma once

class Object;
class ThreeAlike;

// Leads the player to a thing of the map that is shown: the view goes there, an arrow stands over it and nothing before it, and the
// line at the bottom tells what it is. What comes by itself leaves it in sight as long as the arrow does.
void PointAt(Object& thing);
// To the next of these, for a merge. One also sees where it goes, if one view can hold both.
void PointAt(const ThreeAlike& likes);

// Nothing gets on there before a worker is free or, on a full map, before there is room: whoever would be led there is told so, and led
// to who is done first, or to what makes room. False where a tap helps, and without a thing.
bool MustWait(Object* thing);
