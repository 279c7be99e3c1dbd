#pragma once

#include <string>
#include <string_view>

// What makes one JSON object of another: the members that differ, and of lists that have kept their length only the
// elements, under their places. Both texts must be sound and without blanks. Empty when they don't have the same members.
std::string JsonChanges(std::string_view before, std::string_view now);
// Puts such changes in their places.
std::string JsonChanged(std::string_view before, std::string_view changes);
