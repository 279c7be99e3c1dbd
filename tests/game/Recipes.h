/*
 * Reads every .csv in content/pictures, relative to the working directory, into one map from the
 * first column to the second.
 */
#pragma once

#include <filesystem>
#include <map>
#include <string>

#include "engine/data/Files.h"
#include "engine/data/Table.h"

// The names of all pictures, and their recipes
inline std::map<std::string, std::string> Pictures() {
    std::map<std::string, std::string> pictures;
    for (const auto& file : std::filesystem::directory_iterator("content/pictures")) {
        std::string text;
        if (file.path().extension() != ".csv" || !ReadFile(file.path(), text))
            continue;
        CsvReader rows(text);
        // A name that comes twice keeps the row read last, and the order of the files isn't fixed.
        for (std::vector<std::string> row; rows.Next(row);)
            pictures[row[0]] = row[1];
    }
    return pictures;
}
