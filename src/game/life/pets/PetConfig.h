#pragma once

#include <string>

#include "engine/data/Record.h"

// What the designers say of a pet
struct PetConfig {
    static constexpr int kInPercent = 1, kFullStar = 5;

    int petId = 0;
    int nameid = 0;
    int buffid = 0;  // text of what it helps with, and by how much
    int descid = 0;
    std::string spurl;
    std::string iconurl;
    std::string bufficon;
    int type = 0;  // kInPercent, or an amount
    std::string addrate;  // for each level: "10,15,20,25,30"
    RECORD(PetConfig, petId, nameid, buffid, descid, spurl, iconurl, bufficon, type, addrate);

    static Rec<PetConfig> Of(int petid);
    int GetBuffAddRate(int level) const;
    // "+15%", or "-15%" of what shall be less
    std::string Gain(int level) const;
    // What it helps with at this level, as a sentence.
    std::string Help(int level) const;
    std::string Name() const;
    std::string Figure(int star) const;
};
