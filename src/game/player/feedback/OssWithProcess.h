#pragma once

#include <functional>
#include <string>

#include "game/net/ServiceRecords.h"

// Puts a player's pictures where support can see them. The server has opened that place for a while.
class OssWithProcess {
public:
    // The callback gets the picture's public address, or an empty one when it hasn't arrived whole.
    static void PutObjectUp(const OssConfig& ossConfig, const std::string& bytes, const std::string& fileName,
                            std::function<void(const std::string& address)> upLoadCallback);
    // Each day has a folder of its own.
    static std::string NameFor(const OssConfig& ossConfig, const std::string& fileName);
};
