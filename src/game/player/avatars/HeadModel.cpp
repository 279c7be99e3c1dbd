/*
 * Holds the saved state of avatars and frames and tells the rest of the game when it changes.
 * Avatars go through HeadStateInfo, which works out what is unlocked; frames are a plain list of
 * ids. Changes are saved here and then reported to the rankings, and new avatars may also raise
 * the red point. The first frame starts a guide whose progress is in headGuid, while a stored flag
 * remembers that it is unfinished.
 */
#include "game/player/avatars/HeadModel.h"

#include "engine/core/Lists.h"
#include "engine/core/Strings.h"
#include "engine/data/Store.h"
#include "engine/draw/Pictures.h"
#include "game/calendar/PassTrack.h"
#include "game/core/Hooks.h"
#include "game/core/Models.h"
#include "game/core/PlayerView.h"
#include "game/core/Tables.h"
#include "game/core/rows/ItemRows.h"
#include "game/ui/Rewards.h"

constexpr int kAvatarRanking = 5;
constexpr int kFrameRanking = 6;
constexpr const char* kFrameGuide = "frameGuide";  // there until it is over

static KeyedTable s_frames("headKuangInfoList", &HeadKuangInfo::id);
static const bool s_model = Models::Add<HeadModel>();
static const bool s_rewards = Models::Register([] {
    // Each frame becomes a currency numbered kFrames plus its id, so a reward list can grant it
    // like any other. The amount is ignored, as a frame is owned or not.
    for (const auto& frame : s_frames.Rows())
        Rewards::AddCurrency(PassTrack::kFrames + frame->id, [id = frame->id](int) { HeadModel::Instance().AddHeadKuangToList(id); });
});

HeadModel::HeadModel() {
    Hooks::playerChanged.Add([this] { headGuid = 0; });
    Hooks::friendCame.Add([this] { UpdateInfoState(); });
    PlayerView::Now().avatar = [this] { return GetCurrentIcon(); };
}

HeadModel& HeadModel::Instance() {
    static HeadModel model;
    return model;
}

void HeadModel::initInfoList() {
    // The step itself isn't stored, only the flag, so a guide broken off at step 3 starts again
    // from kFrameIsNew. One already under way in this session is left alone.
    if (headGuid == 0 && Store::Has(kFrameGuide))
        headGuid = kFrameIsNew;
    stateInfo->InitHeadInfoList();
    UpdateInfoState();
}

void HeadModel::UpdateInfoState() {
    // Only a red point calls the hook; saving and the ranking follow in any case.
    if (stateInfo->UpdateAllState() == HeadStateInfo::News::RedPoint)
        Hooks::headRedPoint();
    stateInfo.Save();
    Hooks::rankingChanged(kAvatarRanking);
}

// A new progress gets what its player has bought before they see the map: the table's avatars keep their numbers.
void HeadModel::AddInfoToList(const std::string& img) {
    stateInfo->InitHeadInfoList();
    if (stateInfo->AddInfo(img))
        UpdateInfoState();
}

void HeadModel::AddHeadKuangToList(int id) {
    auto& frames = stateInfo->m_getHeadKuangList;
    // Has to be asked before the frame is added, or the list would never be empty here.
    if (frames.empty()) {
        headGuid = kFrameIsNew;
        Store::SetInt(kFrameGuide, 1);
    }
    // A frame granted twice is listed once.
    if (!IsHasKuang(id)) {
        frames.push_back(id);
        stateInfo.Save();
    }
    Hooks::rankingChanged(kFrameRanking);
}

void HeadModel::EndFrameGuide() {
    headGuid = 0;
    Store::Delete(kFrameGuide);
}

bool HeadModel::IsHasKuang(int id) const { return Holds(stateInfo->m_getHeadKuangList, id); }

Rec<HeadKuangInfo> HeadModel::GetHeadKuangInfoById(int id) const { return s_frames.Find(id); }

std::string HeadModel::PrizePicture(int frame) { return ItemRows::IconOf(ToText(PassTrack::kFrames + frame)); }

std::string HeadModel::GetCurrentIcon() const {
    auto info = stateInfo->GetHeadInfo();
    return info ? info->icon : "touxiang_baby";  // the first one, until another is chosen
}

std::string HeadModel::FaceOf(const std::string& avatar, const std::string& usedId) {
    // The name is used only if it has the avatar prefix and its picture exists here. Otherwise the
    // table's number decides, and an unknown number gives the default face.
    if (avatar.starts_with("touxiang") && Pictures::Find("UIIcon/" + avatar))
        return avatar;
    Rec<HeadInfo> row = First(HeadStateInfo::Rows(), [id = ToInt(usedId)](const auto& head) { return head->id == id; });
    return row ? row->icon : "touxiang_default";
}

bool HeadModel::ActivityHeadIsGet(const std::string& rewardTypeB, const std::string& rewardTypeC) const {
    // "12;3" is cut to "12", a number, and asks for frame 12; text that isn't a number is looked
    // up among the avatars. The first argument wins unless it is empty.
    std::string reward = Split(rewardTypeB.empty() ? rewardTypeC : rewardTypeB, ';')[0];
    return IsInt(reward) ? IsHasKuang(ToInt(reward)) : stateInfo->IsInHeardList(reward);
}
