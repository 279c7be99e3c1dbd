#include "game/core/DeviceKeys.h"

#include <set>

// The language, the volumes, the consents, what the store has yet to deliver, the progress that was replaced last, that somebody may
// come back to their account, and when the game was last seen.
bool DeviceKeys::StayAtLogOut(const std::string& key) {
    static const std::set<std::string> kKeys{"language", "musicVolume", "effectVolume", "Privacy_show", "setting_isAgree", "IsChinese",
                                             "pendingPurchase", "keptProgress", "playedBefore", "lastSeen", "lastTold"};
    return kKeys.contains(key);
}

bool DeviceKeys::StayAtEnd(const std::string& key) { return key == "storyNames" || StayAtLogOut(key); }

bool DeviceKeys::Has(const std::string& key) {
    static const std::set<std::string> kKeys{
        // Who is signed in, and what the server has yet to answer them
        "loginInfo", "loginState", "loginStatus", "accountLeft", "accountEnds", "accountEnded", "welcomeAsked", "giftAsker", "feedbackcount", "feedbackletter",
        // What was saved from here
        "sentLevel", "sentExp", "sentNeed", "sentMark", "sentMarkName",
        // Where the next start leads, and members of the document that only newer games know
        "playIngGAmeScene", "laterMembers",
    };
    const bool isDamaged = key.find(".damaged-") != key.npos, isZoom = key.ends_with("otherSize");
    return isDamaged || isZoom || kKeys.contains(key) || StayAtLogOut(key);
}
