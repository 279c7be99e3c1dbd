/*
 * Copies a JSON record token by token from a reader to a writer, swapping some values for others
 * of the same kind and emptying some lists. The result is still well-formed JSON, so what reads it
 * meets odd content rather than broken syntax. All chance comes from Random, so the same seed does
 * the same damage.
 */
#pragma once

#include <climits>
#include <string>
#include <vector>

#include "engine/core/Random.h"
#include "engine/data/Json.h"

// Saved records as no game would write them
struct Spoiler {
    // One value in so many becomes another that could stand there, and some lists lose their end.
    static std::string Spoil(const std::string& record, int oneIn) {
        JsonReader from(record);
        JsonWriter to;
        // One entry for each object or list now open, the innermost last. Objects push false, so a
        // cut applies only to a list's own elements.
        std::vector<bool> cut;
        for (; from.Peek() != JsonReader::End; from.Next()) {
            bool spoils = Random::Range(0, oneIn) == 0;
            // The flag is set where the list opens, so the skipping begins at its first element:
            // [1,2,3] comes out as []. The closing bracket is left for the switch, which writes it
            // and pops the entry.
            if (!cut.empty() && cut.back() && from.Peek() != JsonReader::EndArray) {
                while (from.Peek() != JsonReader::EndArray)
                    from.Skip();
            }
            switch (from.Peek()) {
                case JsonReader::Null: to.Null(); break;
                // The comparison flips the value when it is to be spoiled and keeps it otherwise.
                case JsonReader::Bool: to.Put(spoils != from.ToBool()); break;
                case JsonReader::Int: to.Put(spoils ? Number() : from.ToInt()); break;
                case JsonReader::Real: to.Put(spoils ? double(Number()) : from.ToReal()); break;
                case JsonReader::Key: to.Key(from.ToString()); break;
                case JsonReader::BeginObject: to.BeginObject(), cut.push_back(false); break;
                case JsonReader::EndObject: to.EndObject(), cut.pop_back(); break;
                case JsonReader::BeginArray: to.BeginArray(), cut.push_back(spoils); break;
                case JsonReader::EndArray: to.EndArray(), cut.pop_back(); break;
                default: to.Put(spoils ? Words() : from.ToString());
            }
        }
        return to.Text();
    }
    static int64_t Number() {
        // The extremes are those of int, not of int64_t, so a field of either size can hold them.
        constexpr int64_t kNumbers[] = {-1, 0, 1, 4, 7, 25, 1720, 99999, INT_MAX, INT_MIN};
        return kNumbers[Random::Range(0, int(std::size(kNumbers)))];
    }
    static std::string Words() {
        const char* kWords[] = {"", "0", "7", "-1", "99999", "1720", "3,4", ",;,", "a,b;c", "9999,-9999,0"};
        return kWords[Random::Range(0, int(std::size(kWords)))];
    }
};
