#pragma once

#include <deque>
#include <functional>
#include <map>
#include <string>

#include "device/Device.h"

// How the stand-in behaves. Names are those of the settings file and of the program's --set NAME=VALUE.
struct DesktopSettings {
    std::string folder;             // where the identity is kept; empty keeps it in memory
    std::string purchases = "succeed";  // or "fail", or "cancel"
    std::string videos = "finish";      // or "fail"
    float purchaseSeconds = 0.8f;
    float videoSeconds = 2;
    float answerSeconds = 0.05f;        // of everything else
    std::string language;               // "en", "de", "ja" …; the system's when empty
    bool european = false;
    bool notices = true;
    std::string signIn = "guest";       // or the platform of a bound account, or "fail"
    std::string platformSecret;         // shared with the server: proves who an account is
    std::string version = "1.4.4";
};

// Stands in for the phone on a computer: complete enough to play alone.
class DesktopDevice : public Device {
public:
    explicit DesktopDevice(DesktopSettings settings);

    std::string Call(const std::string& method, const Texts& arguments) override;
    void Report(const std::string& event, const Pairs& pairs) override;
    void Step() override;

    // For tests: what was reported last, and every order by its number.
    const std::deque<std::string>& Reports() const { return m_reports; }
    const std::map<std::string, std::string>& Orders() const { return m_orders; }
    DesktopSettings settings;

private:
    struct Pending {
        double at;
        long frame;
        std::string method, argument;
    };
    void Later(float seconds, std::string method, std::string argument = {});
    std::string Account(bool guest) const;
    void ReadIdentity();

    std::string m_identity;
    std::string m_bound;  // platform of the bound account
    std::deque<Pending> m_pending;
    std::deque<std::string> m_reports;
    std::map<std::string, std::string> m_orders;
    std::map<std::string, std::function<std::string(const Texts&)>> m_methods;
};
