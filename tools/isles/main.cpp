#include <cstdio>
#include <filesystem>

#include "Copies.h"
#include "Plan.h"
#include "Shaper.h"
#include "engine/data/Files.h"

// Makes what nobody has written by hand for the islands of content/islands/islands.csv: their land, their items and their
// rows in the lists.
//     makeislands CONTENT OUT
int main(int count, char** args) {
    if (count != 3) {
        std::fputs("makeislands CONTENT OUT\n", stderr);
        return 1;
    }
    const std::string content = args[1], out = args[2];
    RowPlaces places;
    const std::vector<Plan> plans = ReadPlans(content + "/islands/islands.csv", &places);
    for (size_t row = 0; row < plans.size(); ++row)
        if (const std::string& theme = plans[row].theme; !std::filesystem::exists(content + "/islands/themes/" + theme + ".txt")) {
            std::fprintf(stderr, "%s: no theme \"%s\"\n", places.Of(row).c_str(), theme.c_str());
            return 1;
        }
    std::filesystem::create_directories(out + "/islands");
    for (const Plan& plan : plans) {
        if (std::filesystem::exists(LandFile(content, plan.island)))
            continue;
        if (!WriteFile(LandFile(out, plan.island), Shaper(content, plan).Draw()))
            return 1;
    }
    return Copies(content, plans).Write(out + "/tables") ? 0 : 1;
}
