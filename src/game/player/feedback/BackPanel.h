#pragma once

#include "game/core/EventManager.h"
#include "game/core/ServerRecords.h"
#include "game/ui/BaseDialog.h"

// The player's letters with their replies, a page each, the newest first. Seeing a reply marks it as read.
class BackPanel : public Component {
public:
    void OnShow() override;
    void OnHide() override;
    void ClickLeftBtn() { ShowPage(currentpage - 1); }
    void ClickRightBtn() { ShowPage(currentpage + 1); }
    void ClickDeleteMsg();
    void ClickShowPhoto(const std::string& picture);
    void ClickRetry() { Ask(); }

private:
    void Ask();
    void OnUpdateFeedBackListEvent(const EventData&) { ShowList(); }
    void ShowList();
    void ShowPage(int page);
    void ShowEntry();
    void ShowPicture(const std::string& place, const std::string& url);
    void DeleteConfig();

    std::vector<Rec<FeedBackInfo>> m_replyList;
    int currentpage = 1;
    Rec<FeedBackInfo> m_feedBackInfo;  // the letter that is shown
    Ref<Object> contentobj = Child("letter"), nocontentobj = Child("none");
};
