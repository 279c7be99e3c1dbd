#pragma once

#include <functional>
#include <string>

class Object;
class TimedEvent;

// An event's button says something, in place of what it was saying. In a drawer it says nothing.
Object* SayFromButton(Object& button, const std::string& text);

// A new event calls its player: as soon as nothing covers the map, its button says a word, and an arrow points at it.
void CallFromButton(const TimedEvent& event, int text, float seconds = 5);

// The player is back on the main map from an event's world: when they have looked round, they are led to where to go on.
void LeadBack(std::function<void()> lead);
// To the first thing of this family, which may only just have come with them, or else along the other way
void LeadBackTo(const char* family, std::function<void()> otherwise = {});
