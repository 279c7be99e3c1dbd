#pragma once

class Object;
class ThreeAlike;

// Leads the player to a thing of the map that is shown: the view goes there, an arrow stands over it and nothing before it, and the
// line at the bottom tells what it is. What comes by itself leaves it in sight as long as the arrow does.
void PointAt(Object& thing);
// To the next of these, for a merge. One also sees where it goes, if one view can hold both.
void PointAt(const ThreeAlike& likes);
