/*
 * Draws one player's row for a given ranking type, both in the list and pinned below it.
 * UpdateRankInfo fills the whole row from a record, after TakeOwnLook has replaced the name and
 * pictures if the record is the player's. ValueOf picks the number by type, for reading here and
 * for writing in RankingListDlg::Own.
 */
#include "game/player/rankings/RankingListItem.h"

#include "engine/core/Object.h"
#include "engine/core/Strings.h"
#include "engine/draw/Image.h"
#include "engine/draw/Label.h"
#include "game/core/CommondInfo.h"
#include "game/core/GameData.h"
#include "game/core/Texts.h"
#include "game/player/avatars/HeadModel.h"
#include "game/player/rankings/RankingListDataCtl.h"
#include "server/Ranks.h"

COMPONENT(RankingListItem, Component);

// kRankings is indexed by type and gives a pointer to the member; nothing checks the range, so
// type must be a valid ranking.
int& RankingListItem::ValueOf(RankingListServerRankInfo& rankInfo, int type) { return rankInfo.*kRankings[type].value; }

static std::string PlaceText(int ranking) {
    constexpr int kLastShown = 9999;
    return ranking <= 0 ? "–" : ranking > kLastShown ? "999+" : ToText(ranking);
}

void RankingListItem::TakeOwnLook(RankingListServerRankInfo& rankInfo) {
    const HeadStateInfo& pictures = *HeadModel::Instance().stateInfo;
    rankInfo.nickname = GameData::Instance().playInfo->playerName;
    rankInfo.avatar = HeadModel::Instance().GetCurrentIcon();
    rankInfo.used_id = ToText(pictures.usedId);
    rankInfo.used_hk_id = ToText(pictures.usedHKId);
}

void RankingListItem::UpdateRankInfo(const Rec<RankingListServerRankInfo>& rankInfo, int type) {
    constexpr int kLevelText = 1387, kNumberText = 1385, kMedals = 3;
    const Rec<LoginInfo>& user = CommondInfo::loginInfo;
    // Own writes 0 when there is no login, so a zero never counts as the player.
    bool me = user && user->userid != 0 && rankInfo->userid == user->userid;
    // Changes the shared record itself, so a row of the server's list keeps the new look.
    if (me)
        TakeOwnLook(*rankInfo);
    Owner().Get<Image>()->SetPicture(me ? "skin/card_done" : "skin/card");

    // Places 1 to 3 get a picture, place 2 being prop/medal2. Place 0 gets none and shows the dash
    // of PlaceText.
    bool medal = rankInfo->ranking >= 1 && rankInfo->ranking <= kMedals;
    auto place = Owner().Find("medal");
    place->SetActive(medal);
    if (medal)
        place->Get<Image>()->SetPicture("prop/medal" + ToText(rankInfo->ranking));
    Owner().Find("num")->SetActive(!medal);
    At<Label>("num").SetText(PlaceText(rankInfo->ranking));

    Rec<HeadKuangInfo> frame = HeadModel::Instance().GetHeadKuangInfoById(ToInt(rankInfo->used_hk_id));
    At<Image>("face/Image").SetPicture("UIIcon/" + HeadModel::FaceOf(rankInfo->avatar, rankInfo->used_id));
    At<Image>("face/kuang").SetPicture(frame ? "UIIcon/" + frame->pic : "");
    At<Label>("name").SetPlainText(rankInfo->nickname);

    bool level = type == RankingListDataCtl::Level || type == RankingListDataCtl::ZooLevel;
    At<Label>("what").SetText(Texts::Of(level ? kLevelText : kNumberText));
    At<Label>("value").SetText(ToText(ValueOf(*rankInfo, type)));
}
