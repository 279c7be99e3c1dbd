#pragma once

#include <array>
#include <string>

#include "engine/draw/Label.h"
#include "engine/widgets/InputField.h"
#include "game/net/ServiceRecords.h"

// Where the player writes to support: a text, up to three pictures from the gallery, and where to answer. The pictures
// go first, one after another. Whatever fails on the way is told, and the letter stays as it was written.
class FeedPanel : public Component {
public:
    void OnCreate() override;
    void ClickPhoto();
    void ClickClosePhoto(int index);
    void ClickShowPhoto(int index);
    void ClickSubmitBtn();

    static constexpr int kPictures = 3;

private:
    // A picture file that the player has picked, and how the game shows it.
    struct Photo {
        std::string bytes, picture, ending;
    };
    void LoadImgByPath(const std::string& paths);
    void Add(const std::string& path);
    void ShowPhotos();
    void ShowLength();
    void OssSignatureBack(const Rec<OssConfig>& config);
    void Upload(size_t index, std::vector<std::string> addresses);
    void Send(const std::vector<std::string>& addresses);
    void UpLoadSucceed();
    static void Failed(int text);

    std::array<Photo, kPictures> imgs;
    Rec<OssConfig> m_ossconfig;
    double m_sent = -1e9;  // when the last letter had arrived
    Ref<InputField> contentInputtf = Child("content"), emailInputtf = Child("email");
    Ref<Label> contentfnum = Child("fnum");
};
