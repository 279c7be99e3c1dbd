#pragma once

#include <functional>
#include <string>
#include <vector>

// Who comes to the league from a town that it doesn't know.
struct LeagueGuests {
    struct Street {
        std::vector<std::string> houses;  // their pictures
        std::string folk;                 // the figure of its friend, in the costume that it brings
    };
    // The newest street below the balloons; none as long as there are only a few.
    static inline std::function<Street()> street;
    // The figure of the friend whose street is being built, or none
    static inline std::function<std::string()> builder;
};
