#pragma once

#include "engine/core/Component.h"
#include "game/core/EventManager.h"
#include "game/ui/DlgInfo.h"

// What waits for the player at the server: a mail with gifts, and an older progress that support offers. It asks when
// the map opens, and again when the server comes back; each shows itself once and then has a button beside the map.
// News and an invitation to the pages where players meet show themselves once a day, after all else.
class Letterbox : public Component {
public:
    static constexpr int kMail = 8000, kReload = 8001, kNews = 8002, kFollow = 81;

    void OnShow() override;
    void OnHide() override;
    void OnFirstFrame() override;

private:
    void Ask();
    void AskForMail(const std::string& behind = {});
    void OnServerAnswers(const EventData&);
    void Invite();
    void InviteToFollow();
    void OpenCommunity();
    void Offer(const DlgInfo& page, int64_t gone);
};
