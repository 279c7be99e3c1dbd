#pragma once

#include "engine/draw/Image.h"
#include "engine/draw/Label.h"
#include "game/core/GameModelManager.h"
#include "game/life/book/TuJIanItem.h"

// A family in the picture book: its name with how much of it has been found, and its things along a winding path, each
// grander than the one before. Rows come and go while the page scrolls, and keep the things that they have made.
class TuJianTypeItem : public Component {
public:
    using Family = GameModelManager::List<TuJianInfo>;

    void UpdateTypeItem(const Family& family, int number);
    static float HeightOf(const Family& family);
    static int Found(const Family& family);
    // Friends whom the story doesn't know yet. The next one can be guessed.
    static bool IsYetToCome(const Family& family);
    // A table gives it as the number of a text, or as it is.
    static std::string NameOf(const Family& family);
    static Color ColourOf(int number);
    // As it looks on the page, for what is only hinted at.
    static Color Pale(Color colour, float part);

private:
    Ref<Object> m_items = Child("items");
    Ref<Label> m_name = Child("name/text");
    Ref<Image> m_plate = Child("name");
    Ref<Line> m_path = Child("path");
};
