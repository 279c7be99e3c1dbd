#pragma once

class Object;

// Leads the player to a thing of the map that is shown: the view goes there, an arrow stands over it and nothing before it, and the
// line at the bottom tells what it is.
void PointAt(Object& thing);
