#pragma once

#include <deque>
#include <functional>
#include <map>
#include <string>
#include <vector>

#include "device/Device.h"
#include "engine/data/Record.h"

// How the stand-in behaves.
struct DesktopSettings {
    std::string folder;                 // where accounts are kept; empty keeps them in memory
    std::string purchases = "succeed";  // or "fail", "cancel", or "silent" until the next start
    std::string price;                  // "5.99 €": what the store says that anything costs; nothing when empty
    std::string videos = "finish";      // or "fail"
    std::string binding = "succeed";    // of a guest's account to a platform; or "fail"
    float purchaseSeconds = 0.8f;
    float videoSeconds = 2;
    float answerSeconds = 0;            // of everything else
    std::string language;               // "en", "de", "ja" …; the system's when empty
    bool european = false;
    bool notices = true;                // allowed until the player says otherwise
    std::string signIn = "guest";       // "GOOGLE", "IOS" … signs in with an account there; or "fail"
    std::string picture;                // what the player picks from the gallery; several with commas
    std::string facebook, discord, twitter, store;  // pages that open in the browser
    bool reports = false;               // writes what the game reports into the folder
    std::string platformSecret;         // shared with the server: proves who an account is and what was bought
    std::string version = "1.4.4";
    RECORD(DesktopSettings, folder, purchases, price, videos, binding, purchaseSeconds, videoSeconds, answerSeconds, language,
           european, notices, signIn, picture, facebook, discord, twitter, store, reports, platformSecret, version);

    // "purchases=fail,language=de". Tells of words that it doesn't know.
    void Read(const std::string& text);
};

// Stands in for the phone on a computer: complete enough to play alone.
class DesktopDevice : public Device {
public:
    explicit DesktopDevice(DesktopSettings settings);

    std::string Call(const std::string& method, const Texts& arguments) override;
    void Report(const std::string& event, const Pairs& pairs) override;
    void Step() override;

    struct Order {
        std::string product, state;  // a state is one of the settings for purchases
    };
    // For tests: what was reported last, and every order by its number.
    const std::deque<std::string>& Reports() const { return m_reports; }
    const std::map<std::string, Order>& Orders() const { return m_orders; }
    DesktopSettings settings;
    // The local market's own layer signs its players in at the game's server, and hands on the record that it gets there.
    std::function<void(const std::string& account, const std::string& proof, std::function<void(const std::string&)> answered)> signInAtServer;

private:
    using Method = std::string (DesktopDevice::*)(const Texts& arguments);
    static const std::map<std::string, Method> kMethods;

    // Accounts
    std::string Identify(const Texts&);
    std::string SignIn(const Texts&);
    std::string SignOut(const Texts&);
    std::string Bind(const Texts& arguments);
    std::string SignInWithGoogle(const Texts&);
    std::string SignInWithFacebook(const Texts&);
    std::string SignInAtMarket(const Texts&);
    // Purchases and videos
    std::string Buy(const Texts& arguments);
    std::string Price(const Texts&);
    std::string BuyPlainly(const Texts& arguments);
    std::string PlayVideo(const Texts&);
    // The machine
    std::string Language(const Texts&);
    std::string IsEuropean(const Texts&);
    std::string Notices(const Texts&);
    std::string SwitchNotices(const Texts&);
    std::string Version(const Texts&);
    std::string PickPicture(const Texts&);
    std::string Point(const Texts& arguments);
    template <std::string DesktopSettings::*Page>
    std::string Open(const Texts&);
    std::string OpenGiven(const Texts& arguments);
    std::string Nothing(const Texts&) { return ""; }

    // What the device remembers from start to start.
    struct Memory {
        std::string account;                 // who is signed in
        Dict<std::string, std::string> bound;  // a platform's account
        int notices = -1;                    // 0 or 1 when the player has chosen
        std::vector<std::string> receipts;   // of which the game hasn't heard yet
        RECORD(Memory, account, bound, notices, receipts);
    };
    void Recall();
    void Remember() const;
    std::string AccountOf(const std::string& platform);
    std::string PlatformOf(const std::string& account) const;
    std::string Proof(const std::string& account) const;

    struct Pending {
        double at;
        long frame;
        std::string method, argument;
    };
    void Later(float seconds, std::string method, std::string argument = {});
    void Write(const std::string& line);
    std::string Sell(const std::string& product);

    std::string m_identity;
    Memory m_memory;
    std::string m_wanted;  // the account that holds a refused binding: the next sign-in takes it
    std::deque<Pending> m_pending;
    std::deque<std::string> m_reports;
    std::map<std::string, Order> m_orders;
};
