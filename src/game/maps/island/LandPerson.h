#pragma once

#include <string>
#include <utility>
#include <vector>

#include "game/board/BaseItem.h"

struct EventData;

// Somebody who lives on an island and asks for things. A bubble over them shows what it is and how much of it the player
// has.
class LandPerson : public BaseItem {
public:
    void OnShow() override { Hear(true); }
    void OnHide() override { Hear(false); }
    bool CanMerge() const override { return false; }
    void ClickPrefaItem() override;
    void ShowJianTou(float seconds);
    // The bubble was tapped, or one of the things in it.
    virtual void ClickTips() = 0;
    virtual void ClickNeed(int /*itemId*/) { ClickTips(); }
    // The first thing that is still missing
    std::string Missing() const;
    // They wish for something, and it is all there.
    bool GetsAll() const { return IsWishing() && CheckAllComplete(); }

protected:
    using Needs = std::vector<std::pair<std::string, int>>;

    virtual Needs NeedsNow() const = 0;
    virtual void ShowNeeds() = 0;  // something has changed
    virtual void Answer() = 0;     // they were tapped, where one gets to them
    virtual std::string Title() const { return ""; }  // over the bubble
    // What the player could give
    virtual int Have(const std::string& itemId) const;
    bool CheckAllComplete() const;
    virtual bool Invites() const { return CheckAllComplete(); }  // an arrow says so
    bool IsWishing() const { return bool(m_tips); }

    // For as long as it hangs there planes keep clear of it, and what they want is marked.
    void ShowWish();
    void HideWish();
    // Their words in place of the wish, or the wish again
    void SwitchTo(int words);
    // Off the board, as many as there are; they fly to whoever asked. Gives how many are still to be had elsewhere.
    int Take(const std::string& itemId, int count) const;

private:
    void Hear(bool on);
    bool Keeps(const std::string& itemId) const;
    void TellWish();
    void MakeWayFor(const Object& thing);
    void BringWish();
    void OnNews(const EventData&) { ShowNeeds(); }

    Ref<Object> m_tips;
    Needs m_wish;  // what it shows
};
