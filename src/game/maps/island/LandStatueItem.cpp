/*
 * Builds an island's statue from its pieces and shows how far it has come. The true count is
 * headPieceNum in the island's data, raised through AddPiece; m_pieces is the count last shown. A
 * piece that is tapped or dropped on the statue goes through BuildIn, which counts it and then
 * lets its picture fly. When that lands, AddItem refreshes the look and tells a story for each
 * number between the old shown count and the true one, so a piece must be counted before its
 * flight ends.
 */
#include "game/maps/island/LandStatueItem.h"

#include "engine/anim/Tween.h"
#include "engine/assets/Layouts.h"
#include "engine/core/Object.h"
#include "engine/core/Strings.h"
#include "engine/draw/Image.h"
#include "engine/draw/Label.h"
#include "engine/sound/Sounds.h"
#include "game/board/BaseMoveCtl.h"
#include "game/board/Feast.h"
#include "game/core/Deliveries.h"
#include "game/core/EventManager.h"
#include "game/core/ItemIds.h"
#include "game/core/Texts.h"
#include "game/core/rows/ItemRows.h"
#include "game/maps/island/IslandCells.h"
#include "game/maps/island/IslandRows.h"
#include "game/maps/island/IslandSources.h"
#include "game/maps/island/IslandStars.h"
#include "game/maps/island/IsolaDataCtl.h"
#include "game/maps/island/IsolaItemCreateCtl.h"
#include "game/maps/island/LandStories.h"
#include "game/ui/DialogManager.h"
#include "game/ui/Moment.h"
#include "game/ui/Rewards.h"
#include "game/ui/SideButtons.h"
#include "game/ui/UITipsManager.h"

COMPONENT(LandStatueItem, BaseItem);

static const bool s_class = IsolaItemCreateCtl::items.OfFamily(FamilyIds::idols, Use<LandStatueItem>);

static IsolaDataCtl& Data() { return IsolaDataCtl::Instance(); }

constexpr int kNoStatue = 99060;

LandStatueItem* LandStatueItem::Find() {
    auto board = ItemCreateFactory::Shown();
    return board ? PartOf<LandStatueItem>(board->GetItemByItemType(FamilyIds::idols)) : nullptr;
}

Object* LandStatueItem::NextPiece() {
    // The island is read only after Find() has found a statue, and the row is looked up only if a
    // piece is lacking.
    const auto island = Data().Island();
    const bool lacksOne = Find() && island->headPieceNum < LandActivityInfo::kStatueParts;
    return lacksOne ? IslandSources::Next(ToText(IslandRows::GetLandActivityConfig(island->activityId)->needId)) : nullptr;
}

constexpr const char* kPieces = "2005";

// What a whole statue has no use for is worth some coins.
static void BuildIn(Object& piece, const ItemInfo& info) {
    const std::vector<ItemReawrdInfo> spare{{ItemIds::kCoins, 20}};
    // Picture and place are taken before DestroyItem, as the flight or the coins still need them
    // when the piece is gone.
    std::string picture = "itemIcon/" + info.pic;
    Vec3 place = piece.Position();
    piece.Send("DestroyItem");
    if (LandStatueItem::AddPiece())
        return LandStatueItem::Fly(picture, place);
    Rewards::Grant(spare);
    Rewards::Fly(spare, place);
}

// A tap on a piece
static const bool s_piece = IsolaItemCreateCtl::taps.OfFamily(kPieces, [](BaseItem& piece) {
    // Without a statue on the board the piece stays where it is, and only a tip appears.
    if (LandStatueItem::Find())
        BuildIn(piece.Owner(), *piece.Info());
    else
        UITipsManager::ShowUiTips(Texts::Of(kNoStatue), Tone::No);
    return true;
}, Texts::tapToCollect);

bool LandStatueItem::TakesIn(const BaseMoveCtl& item) const { return item.Info()->itemType == kPieces; }

void LandStatueItem::TakeIn(BaseMoveCtl& piece) { BuildIn(piece.Owner(), *piece.Info()); }

bool LandStatueItem::Rests() const {
    auto island = Data().Island();
    // It rests until it is whole, and also where there is no island.
    return BaseItem::Rests() || !island || island->headPieceNum < LandActivityInfo::kStatueParts;
}

int LandStatueItem::TapHint() const {
    constexpr int kFindPieces = 92881;
    return Rests() && !m_tileInfo->limit ? kFindPieces : BaseItem::TapHint();
}

void LandStatueItem::updateItemSprite(const Rec<MapTileInfo>& tileInfo) {
    BaseItem::updateItemSprite(tileInfo);
    UpdateProgressBar();
}

// It fills with colour from its feet up.
void LandStatueItem::UpdateProgressBar() {
    auto island = Data().Island();
    auto row = island ? IslandRows::GetLandActivityConfig(island->activityId) : nullptr;
    if (!row || !m_itemInfo)
        return;
    // AddItem has to note m_pieces before calling this, since the old count is lost here.
    int pieces = m_pieces = island->headPieceNum;
    bool whole = pieces >= LandActivityInfo::kStatueParts;
    ShowLook();
    if (!m_tips)
        m_tips = Layouts::Create("LandStatueTips", &Owner());
    Image& full = m_tips->At<Image>("full");
    full.SetPicture("itemIcon/" + m_itemInfo->pic);
    // Three of eight pieces fill 0.375 of the height. Without the cast the whole-number division
    // would give 0 until the last piece.
    full.SetFill(Image::Fill::Vertical, float(pieces) / LandActivityInfo::kStatueParts);
    m_tips->Find("full")->SetActive(!whole);
    m_tips->Find("wish/view")->SetActive(!whole && !m_tileInfo->limit);
    m_tips->At<Image>("wish/view/icon").SetPicture(ItemRows::IconOf(ToText(row->needId)));
    m_tips->At<Label>("wish/view/num").SetText(ToText(pieces) + "/" + ToText(LandActivityInfo::kStatueParts));
}

// Some islands have written what is said of each piece.
static int StoryOf(int island, int pieces) {
    // Island 401 with piece 3 gives 2650; island 403 with piece 2 gives 4021 + 10 + 2 = 4033; an
    // island outside 401 to 406 gives 99112 for piece 2.
    constexpr int kFirst = 401, kLast = 406, kAnyStatue = 99110;
    if (island == kFirst)
        return 2620 + 10 * pieces;
    int own = island > kFirst && island <= kLast ? 4021 + 10 * (island - kFirst - 1) + pieces : 0;
    return own ? own : kAnyStatue + pieces;
}

// False means that nothing was counted, because the statue is whole or there is no island or row;
// BuildIn then pays coins instead.
bool LandStatueItem::AddPiece() {
    auto island = Data().Island();
    auto row = island ? IslandRows::GetLandActivityConfig(island->activityId) : nullptr;
    if (!row || island->headPieceNum >= LandActivityInfo::kStatueParts)
        return false;
    IslandCells::AddHeadPieceNum();
    SideButtons::Update();
    // The count is read again after the raise. Going from 7 to 8 passes this line, and as later
    // calls stop at the test above, the reward below is given once.
    if (island->headPieceNum < LandActivityInfo::kStatueParts)
        return true;
    IslandStars::AddStatueRewardId();
    // One like it comes home with the player.
    auto home = std::make_shared<FeiJiInfo>();
    home->Load(ToText(row->rewardId), 1);
    Deliveries::Main().Add(home);
    return true;
}

void LandStatueItem::Fly(const std::string& picture, Vec3 from) {
    constexpr float kFlight = 0.5f;
    LandStatueItem* statue = Find();
    // No statue on the shown board means no flight and no story; the piece has been counted
    // regardless.
    if (!statue)
        return;
    EventManager::dispatchEvent(EventType::MOVECAMERA, statue->Owner().Position());
    Object* piece = Object::Create("piece", &statue->Board().Owner());
    auto& look = piece->Add<Sprite>();
    look.SetPicture(picture);
    look.SetHeight(60);
    look.SetLayer(Layer::feiji);
    piece->SetPosition(from);
    JumpTo(piece, statue->Owner().Position(), 2, 1, kFlight);
    piece->Destroy(kFlight);
    // The same 0.5 s as the jump and the removal of the picture, so the burst starts as the piece
    // arrives.
    After(&statue->Owner(), kFlight, [statue] { statue->AddItem(); });
}

void LandStatueItem::AddItem() {
    constexpr float kMoment = 0.5f, kWhole = 1.5f;
    auto island = Data().Island();
    int before = m_pieces;
    ClickAni();
    PlayEffect("ItemBursts");
    Sounds::Play("merge_hard_curr");
    UpdateProgressBar();
    if (!island || before == m_pieces)  // more than it needed
        return;
    int pieces = island->headPieceNum;
    auto row = IslandRows::GetLandActivityConfig(island->activityId);
    if (row && pieces == LandActivityInfo::kStatueParts) {  // first everybody sees it whole
        Celebrate(*this);
        // Lasts 0.1 s longer than the wait for the reward dialog, so that there is no gap between
        // them.
        LookOn(kWhole + 0.1f);
        After(&Owner(), kWhole, [reward = row->rewardId] { DialogManager::Call("OpenIsolaZsReward", reward); });
    }
    // If 3 pieces were shown and 5 are there now, the stories of pieces 4 and 5 are asked for, in
    // that order. They come after 0.5 s, ahead of the reward at 1.5 s.
    for (int piece = before + 1; piece <= pieces; ++piece)  // another one may have been built in meanwhile
        After(&Owner(), kMoment, [story = StoryOf(island->activityId, piece)] { LandStories::OpenStoryDlg(story); });
}
