#include "game/player/gallery/FindFaultLevelPanel.h"

#include "engine/anim/Tween.h"
#include "engine/core/Clock.h"
#include "engine/core/Strings.h"
#include "engine/draw/Image.h"
#include "engine/draw/Label.h"
#include "engine/widgets/Button.h"
#include "engine/widgets/ScrollView.h"
#include "game/core/GameData.h"
#include "game/core/SoundManager.h"
#include "game/core/Texts.h"
#include "game/player/gallery/FindFaultDataCtl.h"
#include "game/player/gallery/GalleryScreen.h"
#include "game/player/gallery/Locks.h"
#include "game/player/gallery/Painting.h"
#include "game/ui/DialogManager.h"
#include "game/ui/GuideBase.h"

COMPONENT(FindFaultLevelPanel, GalleryScreen, ClickLevelItem, ClickBack, ClickHome);

static FindFaultDataCtl& Model() { return FindFaultDataCtl::Instance(); }

static const bool s_opener = DialogManager::Add("OpenFindFaultLevelDlg", {
    .layout = "FindFaultLevelPanel", .again = DialogManager::Again::Nothing, .sound = "popup_tabs",
    .pass = [](Object& dialog, const Value& key) {
        auto panel = dialog.Get<FindFaultLevelPanel>();
        auto numbers = Split(key.To<std::string>(), ',');
        panel->type = ToInt(numbers.at(0));
        panel->chapter = ToInt(numbers.at(1));
    }});

void FindFaultLevelPanel::OnFirstFrame() {
    auto rows = Model().GetLevelList(type, chapter);
    if (rows.empty())
        return Owner().Destroy();
    m_model = m_content->ChildAt(0);
    m_model->SetActive(false);
    m_tips->SetActive(false);
    InitChapterItem(*rows.front());
    // Where there is room for them, the painter and somebody else look at the pictures.
    bool oneRow = float(rows.size()) * m_model->Size().x < m_content->Size().x;
    Owner().Find("view/lookers")->SetActive(oneRow);
    Start(CreateLevelItem());
    Start(MoveToMaxLevel());
    After(&Owner(), 0.2f, [this] { ShowGuide(); });
}

void FindFaultLevelPanel::InitChapterItem(const FindFaultLevelInfo& first) {
    Owner().Find("view/name/text")->Get<Text>()->SetText(Texts::Of(first.chapterName));
    Owner().Find("view/says/text")->Get<Text>()->SetText(Texts::Of(first.chapterDesc));
}

// One a frame, so that a long chapter is there at once. What only a video opens, and all after it, is shown when the level
// before has a star.
Task FindFaultLevelPanel::CreateLevelItem() {
    for (const auto& row : Model().GetLevelList(type, chapter)) {
        if (row->unlockedType == NeedsVideo && row->unlockedCs == 1 && !Model().GetLevelStar(type, chapter, row->level))
            co_return;
        Object* card = m_model->Copy(m_content);
        card->SetName("level" + ToText(row->level));
        card->SetActive(true);
        UpdateLevelItem(*card, *row);
        card->SetLocalScale(0.8f);
        ScaleTo(card, 1, 0.25f).SetEase(Ease::OutBack);
        co_await NextFrame();
    }
}

void FindFaultLevelPanel::UpdateLevelItem(Object& card, const FindFaultLevelInfo& row) {
    constexpr int kLevel = 9006;
    auto info = Model().GetFindFualtInfo(type, chapter, row.level, true);
    LevelState state = Model().GetLevelState(type, chapter, row.level);
    std::string number = ToText(row.level);
    card.Get<Button>()->argument = number;
    card.Find("title")->Get<Text>()->SetText(type == HiddenThings ? number + "-" + Texts::Of(row.levelName)
                                                                  : Texts::Of(kLevel) + " " + number);
    auto picture = card.Find("icon/icon")->Get<Image>();
    picture->SetPicture(Painting::OfLevel(type, chapter, row.level));
    picture->SetNativeSize();
    picture->SetLook(state == Open ? Look::Normal : Look::Grey);

    auto show = [&](const char* part, bool shown) { card.Find(part)->SetActive(shown); };
    show("star", state == Open);
    for (int i = 1; i <= 3; ++i)
        card.Find("star/" + ToText(i) + "/on")->SetActive(i <= info->starNum);
    show("head", state == NeedsFriend);
    card.Find("head/img")->Get<Image>()->SetPicture(Locks::FaceOf(row.unlockedCs));
    show("yun", state == NeedsLand);
    show("cd", state == NeedsVideo);
    show("level", state == NeedsLevel);
    card.Find("level/Text")->Get<Text>()->SetText(ToText(row.unlockedCs));
    show("lock", state == NeedsStar);
    if (state == Open)
        m_last = &card;
}

Task FindFaultLevelPanel::MoveToMaxLevel() {
    co_await Seconds(0.5f);
    auto levels = m_content->Parent()->Get<ScrollView>();
    if (m_last)
        levels->GlideTo(levels->Within(levels->OffsetOf(*m_last)), 1);
}

void FindFaultLevelPanel::ClickLevelItem(int level) {
    constexpr double kPause = 0.5;
    if (m_clickTime >= 0 && Clock::Time() - m_clickTime < kPause)
        return;
    m_clickTime = Clock::Time();
    LevelState state = Model().GetLevelState(type, chapter, level);
    if (state == Open)
        Play(level);
    else
        Explain(*Model().GetLevelInfo(type, chapter, level), state);
}

void FindFaultLevelPanel::Explain(const FindFaultLevelInfo& row, LevelState state) {
    switch (state) {
        case NeedsFriend: return Locks::OpenUnlockedRole(row.unlockedCs);
        case NeedsLand:
            if (GameData::Instance().playInfo->roleLevel > 0)
                DialogManager::Call("OpenUnlockYun", row.unlockedCs);
            return;
        case NeedsVideo: return OpenByVideo(row.level);
        case NeedsLevel: return Locks::OpenUnlockedLevel(row.unlockedCs);
        default: return Refuse();
    }
}

void FindFaultLevelPanel::OpenByVideo(int level) {
    Locks::OpenUnlockedWatchCd(Model().Key(type, chapter, level), [self = Ref<FindFaultLevelPanel>(this), level] {
        if (self)
            self->Play(level);
    });
}

void FindFaultLevelPanel::Refuse() {
    SoundManager::PlaySoundEffect("xiaoyouxi_weijiesuo");
    m_tips->SetActive(true);
    Tweens::Kill(m_tips);
    After(m_tips, 2, [tips = m_tips] { tips->SetActive(false); });
}

void FindFaultLevelPanel::Play(int level) {
    SoundManager::PlaySoundEffect("button_click");
    Owner().Destroy();
    GalleryScreen::ShowLevel(type, chapter, level);
    if (std::exchange(Model().findFaultData->isIngoodsguide, false))
        Model().SaveFindFaultData();
}

void FindFaultLevelPanel::ShowGuide() {
    Object* guide = Owner().Find("guidebase");
    guide->SetActive(Model().findFaultData->isIngoodsguide && type == HiddenThings);
    Object* first = m_content->Find("level1");
    if (!guide->Active() || !first)
        return;
    constexpr int kStartHere = 8994;
    guide->Get<GuideBase>()->Guid(first, GuideBase::Rounded);
    guide->Get<GuideBase>()->ShowArrowUI(first, GuideBase::kBelow);
    guide->Find("panel/text")->Get<Text>()->SetText(Texts::Of(kStartHere));
}

void FindFaultLevelPanel::ClickBack() {
    Owner().Destroy();
    DialogManager::Call("OpenFindFaultDlg", type);
}

void FindFaultLevelPanel::ClickHome() {
    SoundManager::PlaySoundEffect("button");
    Owner().Destroy();
}
