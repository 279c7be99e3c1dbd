/*
 * Shows one reward or a bundle in a cell and answers taps on it. ShowGift stores what is shown and
 * sets pictures and amount, then SetState sets the marks and starts or stops the motion. A tap
 * runs the callback that fits the state, or explains the contents when there is none. Since the
 * cell is filled again and again, each state change first puts the icon back in its place.
 */
#include "game/ui/RewardCell.h"

#include <map>

#include "engine/anim/Tween.h"
#include "engine/core/Strings.h"
#include "game/core/CommonUtils.h"
#include "game/core/Texts.h"
#include "game/core/rows/ItemRows.h"
#include "game/ui/BaseDialog.h"
#include "game/ui/RewardWords.h"
#include "game/ui/UITipsManager.h"

COMPONENT(RewardCell, Component, ClickCell);

static std::string IconOf(const ItemReawrdInfo& reward) { return ItemRows::IconOf(ToText(reward.itemId)); }

// Frames, costumes and avatars are no things, and nobody has two; their numbers begin with what they are. Gives its text.
static int KindOf(int itemId) {
    // The number without its last four digits decides: 2801234 gives 280, and so text 373.
    // Anything else gives 0.
    static const std::map<int, int> kKinds{{280, 373}, {281, 2009983}, {282, 4077}};
    auto kind = kKinds.find(itemId / 10000);
    return kind == kKinds.end() ? 0 : kind->second;
}

void RewardCell::Show(const ItemReawrdInfo& reward, State state) { ShowGift({reward}, state); }

// One sees what will come.
void RewardCell::ShowGift(const std::vector<ItemReawrdInfo>& promised, State state) {
    std::vector<ItemReawrdInfo> gift = promised;
    // Only the number of the item is exchanged; the amount stays as promised.
    for (ItemReawrdInfo& reward : gift)
        if (const std::string comes = RewardWords::comes(reward); !comes.empty())
            reward.itemId = ToInt(comes);
    m_reward = gift.empty() ? ItemReawrdInfo() : gift.front();
    // Skips the first, which m_reward holds. For an empty gift nothing is skipped, and m_more
    // becomes empty too.
    m_more.assign(gift.begin() + !gift.empty(), gift.end());
    m_icon->SetPicture(IconOf(m_reward));
    std::string amount = RewardWords::amount(m_reward);
    // Words from RewardWords come first; a frame, costume or avatar has no amount, and all else
    // reads like "x5".
    m_num->SetText(!amount.empty() ? amount : KindOf(m_reward.itemId) ? "" : "x" + ToText(m_reward.itemNum));
    if (m_next) {
        m_next->Owner().SetActive(!m_more.empty());
        if (!m_more.empty())
            m_next->SetPicture(IconOf(m_more.front()));
    }
    SetState(state);
}

void RewardCell::Rest() {
    Object& icon = m_icon->Owner();
    // Both tweens end before the icon is set back, or a running one would move it again. m_place
    // was read when the cell was made.
    Tweens::Kill(&icon);
    Tweens::Kill(m_rays);
    icon.SetLocalPosition(m_place);
    icon.SetLocalRotation(0);
}

void RewardCell::SetState(State state) {
    m_state = state;
    m_light->SetActive(state == Ready);
    m_check->SetActive(state == Taken);
    m_lock->SetActive(state == Locked);
    m_icon->SetLook(state == Taken ? Look::SeeThrough : Look::Normal);
    // Ends the motion of the former state, so that effects don't pile up in a cell that is filled
    // anew.
    Rest();
    // A cell that isn't running yet gets its effect later, when OnShow sets the same state again.
    if (state == Ready && Running())
        CommonUtils::DoEffect(&m_icon->Owner(), m_rays);
}

// What a tap does may fill the cell anew, so a copy of it runs.
void RewardCell::ClickCell() {
    // Taken has no callback, so such a cell explains itself, as does one whose callback wasn't
    // set.
    auto tapped = m_state == Ready ? take : m_state == Locked ? unlock : m_state == Waiting ? wait : nullptr;
    if (tapped)
        tapped();
    else
        Explain();
}

static std::string NameOf(const ItemReawrdInfo& reward) {
    Rec<ItemInfo> item = ItemRows::GetItemInfoById(ToText(reward.itemId));
    if (item)
        return Texts::Of(ToInt(item->itemName)) + " x" + ToText(reward.itemNum);
    // What has neither a record nor a known kind gives an empty name.
    return KindOf(reward.itemId) ? Texts::Of(KindOf(reward.itemId)) : "";
}

void RewardCell::Explain() const {
    Rec<ItemInfo> item = ItemRows::GetItemInfoById(ToText(m_reward.itemId));
    // A meaning tells about one reward only, so a bundle passes on to its list of names.
    if (std::string meaning = RewardWords::meaning(m_reward); m_more.empty() && !meaning.empty())
        return void(UITipsManager::ShowTextTips(meaning, 3));
    // Names are listed for a bundle, or for a reward without an item record. A single item with a
    // record opens its page instead, if the cell is in a dialog; number 0 shows nothing here.
    if (!m_more.empty() || (!item && m_reward.itemId)) {
        std::string names = NameOf(m_reward);
        for (const ItemReawrdInfo& reward : m_more)
            names += "  ·  " + NameOf(reward);
        UITipsManager::ShowTextTips(names, 3);
    } else if (auto dialog = Owner().GetUp<BaseDialog>(); dialog && m_reward.itemId) {
        dialog->ClickDescPage(item, &Owner());
    }
}
