#pragma once

#include <functional>

#include "game/core/GameServerData.h"
#include "game/core/ServerRecords.h"
#include "game/ui/BaseDialog.h"

class Label;

// Two progresses of one player were found: shows both and asks which one goes on. Nothing is decided before the answer;
// a game that is closed here asks again at its next start.
class FoundDialog : public BaseDialog {
public:
    static Object* Open(const Rec<GameServerData>& data, std::function<void()> callback);
    // Asks at once, if the cloud has shown itself ahead meanwhile; otherwise that waits until the player has time.
    static bool AskNow();

    // The cloud's progress takes the place of what is here: the game begins anew with it, or goes on beginning.
    static void Take(const Rec<GameServerData>& data, const std::function<void()>& goOn);

    // 1 keeps the progress of this device, 2 takes the cloud's: the game begins anew with it. Giving up the one that
    // has come further takes a second yes. So does giving up either of two that may be different people's.
    void ClickOverrideBtn(int type);

private:
    void Choose(int type);
    void UpdateView(const Rec<GameServerData>& data);

    std::function<void()> LoginCallBack;
    Rec<GameServerData> m_serverData;
    int64_t m_rested = -1;  // seconds since somebody has played here
};

// Looks for the account's progress in the cloud when somebody signs in. Where both sides have been played, the player chooses.
class LoadingCanvas {
public:
    // What the player is told when the cloud's progress can't be read: nothing replaces it, and uploads wait. There is a choice to
    // read about.
    static constexpr int kUnreadable = 92821;
    static Object* TellUnreadable();

    // The callback comes when the progress of this device goes on; the other when the cloud couldn't be asked.
    static void GetServerGameData(const Rec<LoginInfo>& loginInfo, std::function<void()> callback,
                                  std::function<void()> unreachable = {});
};
