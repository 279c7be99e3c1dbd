/*
 * Shows the player's feedback letters one to a page, with reply and pictures, and deletes them on
 * request. OnShow listens for a new list, shows what CommondInfo holds and asks the server if that
 * is empty. ShowList copies and sorts the letters, ShowPage picks one and ShowEntry fills in its
 * texts and pictures. m_feedBackInfo is the letter on show; deletion and late pictures go by it.
 * Answers may arrive when the panel is gone, so the callbacks hold a Ref and test it.
 */
#include "game/player/feedback/BackPanel.h"

#include <algorithm>

#include "engine/core/Object.h"
#include "engine/core/Strings.h"
#include "engine/draw/Image.h"
#include "game/core/CommondInfo.h"
#include "game/core/Hooks.h"
#include "game/core/Texts.h"
#include "game/core/TimeUtil.h"
#include "game/net/NetManager.h"
#include "game/net/Platfrom.h"
#include "game/ui/QuestionDlg.h"

COMPONENT(BackPanel, Component, ClickLeftBtn, ClickRightBtn, ClickDeleteMsg, ClickShowPhoto, ClickRetry);

constexpr size_t kPictures = 3;

void BackPanel::OnShow() {
    EventManager::addEventListener(EventType::DOWNLOADEFEEDBACKLIST, {this, &BackPanel::OnUpdateFeedBackListEvent});
    ShowList();
    if (m_replyList.empty())
        Ask();
}

void BackPanel::OnHide() {
    EventManager::removeEventListener(EventType::DOWNLOADEFEEDBACKLIST, {this, &BackPanel::OnUpdateFeedBackListEvent});
}

static void Write(Object& panel, const char* place, const std::string& text) {
    panel.At<Label>(place).SetPlainText(text);
}

// Longer than its window, it can be scrolled.
static void WriteLong(Object& panel, const char* place, const std::string& text) {
    constexpr float kEndless = 8000, kBelow = 8;
    auto paper = panel.Find(place);
    float width = paper->Size().x;
    // The paper is made very tall first so that the text is measured uncut, then shrunk to fit:
    // text 120 high leaves a paper of 128.
    paper->SetSize({width, kEndless});
    Write(panel, place, text);
    paper->SetSize({width, paper->Get<Label>()->TextSize().y + kBelow});
}

void BackPanel::Ask() {
    constexpr int kWaits = 67, kNone = 1480;
    nocontentobj->Find("retry")->SetActive(false);
    Write(Owner(), "none/text", Texts::Of(kWaits));
    NetManager::SendDownLoadQuestionList([self = Ref<BackPanel>(this)](NetResult result) {
        if (!self)
            return;
        bool good = result == NetResult::Good;
        // A good answer writes "none" even if letters have come; that does no harm, since ShowList
        // hides nocontentobj as soon as there are some.
        self->nocontentobj->Find("retry")->SetActive(!good);
        Write(self->Owner(), "none/text", Texts::Of(good ? kNone : Texts::serverIsAway));
    });
}

// The first page has the last entry: what is unread, or else the newest, comes before what was read long ago.
void BackPanel::ShowList() {
    m_replyList = CommondInfo::feedBackInfos;
    // False sorts before true, so unread replies go to the end, and ShowPage counts from there.
    // Letters of the times 10 (unread reply), 20 and 30 become 20, 30, 10: page 1 shows 10, page 2
    // shows 30 and page 3 shows 20.
    std::ranges::stable_sort(m_replyList, {}, [](const Rec<FeedBackInfo>& letter) {
        return std::pair(letter->is_reply == 1 && letter->is_read == 0, letter->create_time);
    });
    contentobj->SetActive(!m_replyList.empty());
    nocontentobj->SetActive(m_replyList.empty());
    ShowPage(1);
}

void BackPanel::ShowPage(int page) {
    int pages = int(m_replyList.size());
    // Catches page 1 of an empty list as well as steps beyond either end.
    if (page < 1 || page > pages)
        return;
    currentpage = page;
    contentobj->Find("left")->SetActive(page != 1);
    contentobj->Find("right")->SetActive(page != pages);
    contentobj->Find("last")->SetActive(page == pages && pages > 1);
    Write(*contentobj, "page", ToText(page) + "/" + ToText(pages));
    m_feedBackInfo = m_replyList[size_t(pages - page)];
    ShowEntry();
}

void BackPanel::ShowEntry() {
    constexpr int kSentOn = 1483, kNoReply = 1487;
    FeedBackInfo& letter = *m_feedBackInfo;
    bool replied = letter.is_reply == 1;
    WriteLong(*contentobj, "question/list/content/text", letter.question);
    WriteLong(*contentobj, "reply/list/content/text", replied ? letter.content : Texts::Of(kNoReply));
    Write(*contentobj, "time", Texts::Of(kSentOn) + TimeUtil::TimeToStr(letter.create_time));
    // Places without a picture are called too, with an empty url, because that hides what the
    // letter before has left there.
    for (size_t i = 0; i < kPictures; ++i)
        ShowPicture("img" + ToText(int(i) + 1), i < letter.images.size() ? letter.images[i] : "");
    ShowPicture("backimg", replied ? letter.image_url : "");
    // Being shown is enough to count as read. The mark is set before the server is told, so paging
    // back does not report it again.
    if (replied && letter.is_read == 0) {
        letter.is_read = 1;
        NetManager::UpdateReadFeedBackState(letter.id);
    }
}

void BackPanel::ShowPicture(const std::string& place, const std::string& url) {
    auto frame = contentobj->Find(place);
    frame->SetActive(false);
    if (url.empty())
        return;
    NetManager::LoadPicture(url, [=, self = Ref<BackPanel>(this), of = m_feedBackInfo](const std::string& picture) {
        // The player may have turned the page while the picture was loading; one that belongs to
        // another letter is dropped.
        if (!self || self->m_feedBackInfo != of || picture.empty())
            return;
        frame->SetActive(true);
        frame->Get<Button>()->argument = picture;
        auto shown = frame->Find("Image");
        shown->SetSize(frame->Size() - Vec2(14, 14));
        shown->Get<Image>()->SetPicture(picture);
        shown->Get<Image>()->Fit();
    });
}

void BackPanel::ClickShowPhoto(const std::string& picture) { Owner().SendUp("ShowFeedPanel", picture); }

void BackPanel::ClickDeleteMsg() {
    constexpr int kDelete = 1484, kQuestion = 1486;
    QuestionDlg::Warn(kDelete, Texts::Of(kQuestion), Texts::no, Texts::yes, [self = Ref<BackPanel>(this)] {
        if (self)
            self->DeleteConfig();
    });
}

void BackPanel::DeleteConfig() {
    Platfrom::ShowTopMask();
    // The id is kept with the request, so the answer removes the letter that was asked about,
    // whichever is on show by then.
    NetManager::SendDeleteQuestion(m_feedBackInfo->id, [self = Ref<BackPanel>(this), id = m_feedBackInfo->id](NetResult result) {
        Platfrom::HideTopMask();
        if (result != NetResult::Good)
            return Hooks::showTip(Texts::serverIsAway);
        // The shared list loses the letter even if the panel has gone; a panel that is still there
        // starts again at page 1.
        std::erase_if(CommondInfo::feedBackInfos, [=](const auto& letter) { return letter->id == id; });
        if (self)
            self->ShowList();
    });
}
