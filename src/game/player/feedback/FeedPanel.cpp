/*
 * Collects a letter and its pictures, then sends them in a chain of callbacks. ClickSubmitBtn
 * checks the limits and raises the top mask, a signature is fetched, Upload puts up one picture
 * after another, and Send delivers the text with their addresses; without pictures it goes
 * straight to Send. The panel may be gone when an answer comes, so the callbacks hold a Ref and
 * test it. Whatever ends the chain has to take the mask down again.
 */
#include "game/player/feedback/FeedPanel.h"

#include <algorithm>

#include "engine/core/Clock.h"
#include "engine/core/Object.h"
#include "engine/core/Strings.h"
#include "engine/core/Utf8.h"
#include "engine/data/Digest.h"
#include "engine/data/Files.h"
#include "engine/data/Store.h"
#include "engine/draw/Image.h"
#include "engine/draw/Pictures.h"
#include "game/core/CommonUtils.h"
#include "game/core/CommondInfo.h"
#include "game/core/Hooks.h"
#include "game/net/AdManager.h"
#include "game/net/NetManager.h"
#include "game/net/Platfrom.h"
#include "game/player/feedback/OssWithProcess.h"

COMPONENT(FeedPanel, Component, ClickPhoto, ClickClosePhoto, ClickShowPhoto, ClickSubmitBtn);

constexpr int kNotSent = 92807;
constexpr int kPictureNotSent = 92808;

void FeedPanel::OnCreate() {
    contentInputtf->SetText(Store::Text(NetManager::kUnsentLetter));
    // Listening starts after the stored text is put back, so restoring it doesn't run this
    // handler. From then on each change is stored, and an unsent letter outlives the panel.
    contentInputtf->changed.Listen(this, [this](const std::string& text) {
        Store::SetText(NetManager::kUnsentLetter, text);
        ShowLength();
    });
    ShowLength();
    ShowPhotos();
}

void FeedPanel::ShowLength() {
    contentfnum->SetText(ToText(CharacterCount(contentInputtf->GetText())) + "/" + ToText(contentInputtf->limit));
}

// Letters of today, as "when,how many"

constexpr const char* kSentKey = "feedbackcount";

// Anything but two fields, or a time from another day, counts as 0, so the count starts anew each
// day without being reset. After a third letter today it gives 3, and ClickSubmitBtn refuses the
// next.
static int SentToday() {
    std::vector<std::string> sent = Split(Store::Text(kSentKey), ',');
    return sent.size() == 2 && CommonUtils::IsToday(ToInt64(sent[0])) ? ToInt(sent[1]) : 0;
}

// Pictures

void FeedPanel::ClickPhoto() {
    AdManager::OpenPhoto([self = Ref<FeedPanel>(this)](const std::string& paths) {
        if (self)
            self->LoadImgByPath(paths);
    });
}

void FeedPanel::LoadImgByPath(const std::string& paths) {
    for (const std::string& path : Split(paths, ','))
        Add(path);
    ShowPhotos();
}

void FeedPanel::Add(const std::string& path) {
    constexpr int kNoPicture = 92806;
    constexpr size_t kLargest = 8 << 20;
    // The first slot with an empty picture name is filled; when all three are taken, further paths
    // are dropped without a tip.
    auto free = std::ranges::find(imgs, "", &Photo::picture);
    if (free == imgs.end())
        return;
    Photo photo;
    // Up to 8 << 20 bytes, that is 8388608, are taken. The photo stays local until it has passed,
    // so a refused file leaves its slot empty.
    bool read = ReadFile(path, photo.bytes) && photo.bytes.size() <= kLargest;
    photo.picture = "photo/" + Md5(photo.bytes);
    if (!read || !Pictures::Add(photo.picture, photo.bytes))
        return Hooks::showTip(kNoPicture);
    // The folder is cut off first, so that a dot in its name can't pass for the ending: "/a.b/cat"
    // gives none, "/a.b/cat.jpg" gives ".jpg".
    std::string file = path.substr(path.find_last_of('/') + 1);
    size_t dot = file.find_last_of('.');
    photo.ending = dot == std::string::npos ? "" : file.substr(dot);
    *free = std::move(photo);
}

void FeedPanel::ShowPhotos() {
    bool room = false;
    for (int i = 0; i < kPictures; ++i) {
        const std::string& picture = imgs[size_t(i)].picture;
        // Frames are named from 1, slots count from 0.
        auto frame = Owner().Find("photo/img" + ToText(i + 1));
        frame->SetActive(!picture.empty());
        auto shown = frame->Find("Image");
        shown->SetSize({92, 92});
        shown->Get<Image>()->SetPicture(picture);
        shown->Get<Image>()->Fit();
        room |= picture.empty();
    }
    Owner().Find("photo/add")->SetActive(room);
}

void FeedPanel::ClickClosePhoto(int index) {
    // The slot is emptied and the others don't move up; the next picture added takes the first
    // gap.
    imgs.at(size_t(index)) = {};
    ShowPhotos();
}

void FeedPanel::ClickShowPhoto(int index) { Owner().SendUp("ShowFeedPanel", imgs.at(size_t(index)).picture); }

// Sending

void FeedPanel::ClickSubmitBtn() {
    constexpr int kEmpty = 1476, kEnoughToday = 1478, kFull = 1479;
    constexpr int kADay = 3;
    constexpr size_t kKept = 10;
    constexpr double kSameTap = 1;  // or the second one of a double tap
    // The time runs from the last success; the start value of -1e9 lets the first tap through.
    if (Clock::Time() - m_sent < kSameTap)
        return;
    bool pictures = std::ranges::any_of(imgs, [](const Photo& photo) { return !photo.picture.empty(); });
    if (SentToday() >= kADay)
        return Hooks::showTip(kEnoughToday);
    if (CommondInfo::feedBackInfos.size() >= kKept)
        return Hooks::showTip(kFull);
    if (Trim(contentInputtf->GetText()).empty() && !pictures)
        return Hooks::showTip(kEmpty);
    Platfrom::ShowTopMask();
    if (!pictures)
        return Send({});
    NetManager::StartGetOssSignature([self = Ref<FeedPanel>(this)](const Rec<OssConfig>& config) {
        if (self)
            self->OssSignatureBack(config);
        else
            Platfrom::HideTopMask();
    });
}

// Static, so that a callback can still report a failure when the panel is gone.
void FeedPanel::Failed(int text) {
    Platfrom::HideTopMask();
    Hooks::showTip(text);
}

void FeedPanel::OssSignatureBack(const Rec<OssConfig>& config) {
    if (!config)
        return Failed(kNotSent);
    m_ossconfig = config;
    Upload(0, {});
}

void FeedPanel::Upload(size_t index, std::vector<std::string> addresses) {
    // Empty slots are skipped: with pictures in 0 and 2, index 1 moves on to 2, and the call after
    // that has index 3, the size, and sends the letter.
    while (index < imgs.size() && imgs[index].picture.empty())
        ++index;
    if (index == imgs.size())
        return Send(addresses);
    const Photo& photo = imgs[index];
    OssWithProcess::PutObjectUp(*m_ossconfig, photo.bytes, Md5(photo.bytes) + photo.ending,
                                [self = Ref<FeedPanel>(this), index, addresses](const std::string& address) mutable {
                                    if (!self || address.empty())
                                        return Failed(kPictureNotSent);
                                    addresses.push_back(address);
                                    self->Upload(index + 1, std::move(addresses));
                                });
}

void FeedPanel::Send(const std::vector<std::string>& addresses) {
    UpLoadFeedBackData letter{contentInputtf->GetText(), emailInputtf->GetText(), addresses};
    NetManager::UpLoadQuestion(letter, [self = Ref<FeedPanel>(this)](NetResult result) {
        if (result != NetResult::Good)
            return Failed(kNotSent);
        constexpr int kSent = 1477;
        Platfrom::HideTopMask();
        Hooks::showTip(kSent);
        // The count and the stored text don't need the panel, so they are settled even if it is
        // gone; otherwise a letter that has arrived would be offered again.
        Store::SetText(kSentKey, ToText(Clock::Now()) + "," + ToText(SentToday() + 1));
        Store::Delete(NetManager::kUnsentLetter);
        if (self)
            self->UpLoadSucceed();
    });
}

void FeedPanel::UpLoadSucceed() {
    m_sent = Clock::Time();
    imgs = {};
    contentInputtf->SetText("");
    ShowPhotos();
}
