#pragma once

#include <algorithm>
#include <map>
#include <string>
#include <vector>

#include "device/Device.h"
#include "engine/core/Strings.h"

// A phone that writes down what it is asked, and answers when the test says so.
class FakeDevice : public Device {
public:
    std::string Call(const std::string& method, const Texts& arguments) override {
        calls.push_back(Join({method, Join(arguments, " ")}, arguments.empty() ? "" : " "));
        auto answer = answers.find(method);
        return answer == answers.end() ? "" : answer->second;
    }
    void Report(const std::string& event, const Pairs& pairs) override {
        calls.push_back(event + " " + pairs.at(0).second);
    }
    void Step() override {}
    using Device::Answer;
    int Count(const std::string& begin) const {
        return int(std::ranges::count_if(calls, [&](const auto& call) { return call.starts_with(begin); }));
    }
    std::vector<std::string> calls;
    std::map<std::string, std::string> answers{{"getLanguage", "en"}};  // what it says at once
};
