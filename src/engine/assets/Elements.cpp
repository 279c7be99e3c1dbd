// The elements that layouts are made of, each filling an object with the engine's widgets.

#include <map>

#include "engine/assets/Layouts.h"
#include "engine/core/Elements.h"
#include "engine/core/Strings.h"
#include "engine/draw/Image.h"
#include "engine/draw/Label.h"
#include "engine/draw/Particles.h"
#include "engine/draw/Plate.h"
#include "engine/draw/SoftEdges.h"
#include "engine/draw/View.h"
#include "engine/widgets/Arrange.h"
#include "engine/widgets/Button.h"
#include "engine/widgets/FitText.h"
#include "engine/widgets/InputField.h"
#include "engine/widgets/RecyclingList.h"
#include "engine/widgets/ScrollView.h"
#include "engine/widgets/Slider.h"
#include "engine/widgets/Toggle.h"
#include "engine/widgets/Veil.h"

// The words that a layout may write in a "layer" attribute. They must match exactly, capitals
// included.
static const std::map<std::string, Layer> kLayers{
    {"zuidiceng", Layer::zuidiceng}, {"Default", Layer::Default}, {"feiji", Layer::feiji}, {"panel", Layer::panel}};
// Image::Fill::Whole has no word here: it is what AddPicture falls back to when the word is
// unknown.
static const std::map<std::string, Image::Fill> kFills{
    {"horizontal", Image::Fill::Horizontal}, {"vertical", Image::Fill::Vertical}, {"clock", Image::Fill::Clock},
    {"counterclock", Image::Fill::CounterClock}, {"tiled", Image::Fill::Tiled}};
// Look::Normal has no word either; leaving the attribute out gives it.
static const std::map<std::string, Look> kLooks{
    {"grey", Look::Grey}, {"seethrough", Look::SeeThrough}, {"glow", Look::Glow}, {"blink", Look::Blink},
    {"sheen", Look::Sheen}};
// Each place is a fraction of the box: x runs from 0 at the left to 1 at the right, y from 0 at
// the bottom to 1 at the top.
static const std::map<std::string, Vec2> kAligns{
    {"center", {.5f, .5f}}, {"left", {0, .5f}}, {"right", {1, .5f}}, {"top", {.5f, 1}}, {"bottom", {.5f, 0}},
    {"top left", {0, 1}}, {"top right", {1, 1}}, {"bottom left", {0, 0}}, {"bottom right", {1, 0}}};

// Turns an attribute's word into a value of the table. A missing or empty attribute quietly gives
// the fallback; an unknown word gives it too, but is told as a doubt. So look="gray" is reported
// and drawn as Look::Normal.
template <class T>
static T Choose(const std::map<std::string, T>& words, const Attributes& given, const char* name, T otherwise) {
    const std::string word = given.Text(name);
    auto at = words.find(word);
    if (at != words.end())
        return at->second;
    if (!word.empty())
        given.Doubt(name, "is no word that is known here");
    return otherwise;
}

// Sets what all visuals have in common. A layer is set only when one is named, so a visual without
// the attribute keeps the layer it has.
static void Dress(Visual& visual, const Attributes& given) {
    visual.SetTint(given.Colour("tint"));
    visual.SetLook(Choose(kLooks, given, "look", Look::Normal));
    // One end is enough to ask for a gradient; the other then takes the colour that a missing
    // attribute gives.
    if (given.Has("top") || given.Has("bottom"))
        visual.SetGradient(given.Colour("top"), given.Colour("bottom"));
    if (given.Has("layer"))
        visual.SetLayer(Choose(kLayers, given, "layer", Layer::Default));
    visual.SetOrder(given.Whole("order"));
}

// Adds the picture but leaves the object's size alone. Arranged calls this directly for its
// backgrounds, while AddImage goes on to settle the size.
static Image& AddPicture(Object& object, const Attributes& given) {
    Image& image = object.Add<Image>();
    image.SetPicture(given.Text("picture"));
    Dress(image, given);
    image.touch = given.Truth("touch", true);
    image.SetFlip(given.Truth("flip"));
    // The amount is read only together with a fill. During a check an attribute that nobody has
    // read is told as unknown, so "amount" without "fill" is reported.
    if (given.Has("fill"))
        image.SetFill(Choose(kFills, given, "fill", Image::Fill::Whole), given.Number("amount", 1));
    return image;
}

static Image& AddImage(Object& object, const Attributes& given) {
    Image& image = AddPicture(object, given);
    // Builder::Place has set the size from "w" and "h" before this runs. The picture's own size
    // may replace it only when neither was given; with just one of them the other side stays as
    // Place left it.
    if (!given.Has("w") && !given.Has("h"))
        image.SetNativeSize();
    if (given.Truth("fit"))
        image.Fit();
    return image;
}

static void AddText(Object& object, const Attributes& given) {
    Label& label = object.Add<Label>();
    Dress(label, given);
    // A number is looked up in the game's texts first, and the two characters \n become a line
    // break afterwards, so texts from the table can have breaks too.
    label.SetText(Replace(Layouts::TextOf(given.Text("text")), "\\n", "\n"));
    label.SetFontSize(given.Number("size", 20));
    label.SetColor(given.Colour("color", Color(0x6B, 0x3F, 0x1D)));
    if (given.Has("outline"))
        label.SetOutline(given.Colour("outline"), given.Number("rim", 2));
    if (given.Has("shadow"))
        label.SetShadow(given.Colour("shadow"), given.Number("below", 3));
    Vec2 align = Choose(kAligns, given, "align", {0.5f, 0.5f});
    // The fractions are compared exactly, which works because they come straight from kAligns.
    // "top left" is {0, 1} and gives Left and Top; "bottom" is {0.5, 0} and gives Centre and
    // Bottom.
    label.SetAlign(align.x == 0 ? Label::Across::Left : align.x == 1 ? Label::Across::Right : Label::Across::Centre,
                   align.y == 1 ? Label::Along::Top : align.y == 0 ? Label::Along::Bottom : Label::Along::Middle);
    label.SetWrap(given.Truth("wrap"));
    if (given.Truth("fit"))
        object.Add<FitText>();
}

// A button is an image with a Button beside it on the same object, so every attribute of an image
// works here too. "click" names an operation; the layout check looks for it on this object, on
// those above it and in the layout's owner.
static void AddButton(Object& object, const Attributes& given) {
    AddImage(object, given);
    Button& button = object.Add<Button>();
    button.click = given.Text("click");
    button.argument = given.Text("arg");
    button.sound = given.Text("sound");
    button.greys = given.Truth("greys", true);
    button.gives = given.Truth("gives", true);
    // Switched off last, when "greys" and "gives" already have their values.
    if (given.Truth("off"))
        button.SetInteractive(false);
}

static void AddToggle(Object& object, const Attributes& given) {
    AddImage(object, given);
    Toggle& toggle = object.Add<Toggle>();
    toggle.change = given.Text("change");
    toggle.argument = given.Text("arg");
    // The object has no parent and no scripts of its layout yet, so none of those could answer a
    // change at this point. Only the starting state is set.
    toggle.SetQuietly(given.Truth("on"));
}

static void AddScroll(Object& object, const Attributes& given) {
    // An unseen picture takes the touches between the rows.
    AddImage(object, given).touch = true;
    object.Add<Mask>();
    // Soft edges are there unless the layout says soft="0".
    if (given.Truth("soft", true))
        object.Add<SoftEdges>();
    ScrollView& scroll = object.Add<ScrollView>();
    scroll.horizontal = given.Truth("horizontal");
    scroll.centred = given.Truth("centred");
    // These attributes are read only for a recycling list. On an ordinary scroll a "columns" or
    // "gap" would stay unread, and the check would tell it as unknown.
    if (given.Truth("recycle")) {
        RecyclingList& list = object.Add<RecyclingList>();
        list.columns = given.Whole("columns", 1);
        list.gap = given.Number("gap");
        list.margin = given.Number("margin");
        list.upwards = given.Truth("upwards");
        list.reach = given.Number("reach");
    }
}

// Makes the filler for "row", "column" and "grid", which differ in nothing but the way. The way is
// captured by value because the filler is kept and called long after this function has returned.
static Elements::Fill Arranged(Arrange::Way way) {
    return [way](Object& object, const Attributes& given) {
        // The background is optional and keeps the size that the layout gives it, even when
        // neither "w" nor "h" is written.
        if (given.Has("picture"))
            AddPicture(object, given);
        Arrange& arrange = object.Add<Arrange>();
        arrange.way = way;
        arrange.gap = given.Number("gap");
        // Lines are as far apart as the items unless told otherwise: gap="8" alone gives 8 both
        // ways, and linegap="12" changes only the space between lines.
        arrange.lineGap = given.Number("linegap", arrange.gap);
        arrange.padding = given.Number("padding");
        arrange.columns = given.Whole("columns");
        arrange.even = given.Truth("even");
        arrange.fit = given.Truth("fit");
        arrange.shrink = given.Truth("shrink");
        arrange.stretch = given.Truth("stretch");
        arrange.reversed = given.Truth("reversed");
        arrange.align = Choose(kAligns, given, "align", {0.5f, 0.5f});
    };
}

// Makes either a canvas that fills the screen, which is the default, or one that stands in the
// world, with screen="0".
static void AddCanvas(Object& object, const Attributes& given) {
    Canvas& canvas = object.Add<Canvas>();
    canvas.onScreen = given.Truth("screen", true);
    if (given.Has("layer"))
        canvas.SetLayer(Choose(kLayers, given, "layer", Layer::panel));
    if (given.Has("order"))
        canvas.SetOrder(given.Whole("order"));
    // Layouts are drawn for this size; widgets keep their distance to the edges when the window has another.
    if (canvas.onScreen)
        object.SetSize(Canvas::designSize);
    // A canvas in the world is laid out in canvas units too, so it is scaled by View::unit. A
    // scale in the layout has been set by Place before this and would be lost if it weren't asked
    // for here.
    if (!canvas.onScreen && !given.Has("scale"))
        object.SetLocalScale(View::unit);
}

static void AddSprite(Object& object, const Attributes& given) {
    Sprite& sprite = object.Add<Sprite>();
    sprite.SetPicture(given.Text("picture"));
    sprite.SetHeight(given.Number("height"));
    sprite.SetShadow(given.Truth("shadow"));
    sprite.SetFlip(given.Truth("flip"));
    Dress(sprite, given);
}

// Gathers a whole style first and hands it over once. Where a field of the style is passed as the
// second argument, ParticleStyle's own default stays in force when the attribute is missing.
static void AddParticles(Object& object, const Attributes& given) {
    ParticleStyle style;
    style.picture = given.Text("picture", style.picture);
    style.burst = given.Whole("burst", style.burst);
    style.perSecond = given.Number("persecond");
    style.duration = given.Number("duration");
    style.life = given.Number("life", style.life);
    style.lifeSpread = given.Number("lifespread", style.lifeSpread);
    style.speed = given.Number("speed", style.speed);
    style.speedSpread = given.Number("speedspread", style.speedSpread);
    style.angle = given.Number("angle", style.angle);
    style.angleSpread = given.Number("anglespread", style.angleSpread);
    style.gravity = given.Number("gravity", style.gravity);
    style.radius = given.Number("radius");
    style.width = given.Number("width");
    style.size = given.Number("size", style.size);
    style.sizeSpread = given.Number("sizespread", style.sizeSpread);
    style.endSize = given.Number("endsize");
    style.spin = given.Number("spin", style.spin);
    style.color = given.Text("color", style.color);
    style.endColor = given.Text("endcolor", style.endColor);
    style.shines = given.Truth("shines");
    style.begun = given.Truth("begun");
    Particles& particles = object.Add<Particles>();
    Dress(particles, given);
    particles.SetStyle(style);
}

static void AddVeil(Object& object, const Attributes& given) {
    Veil& veil = object.Add<Veil>();
    Dress(veil, given);
    // Dress has just set a tint even if none was written, so the veil's usual dark one must come
    // after it. It covers with an alpha of 0.62.
    if (!given.Has("tint"))
        veil.SetTint(Color(0x14, 0x16, 0x2A).WithAlpha(0.62f));
    veil.throughHole = given.Truth("through", true);
    veil.rim = given.Truth("rim", true);
}

// Registers the fillers while the program's statics are set up, so that Builder finds them by
// element name. The value itself means nothing; it is only there to have the function run once. A
// new element needs a line here, and its filler should read each attribute that it allows, or the
// check reports it.
static const bool s_added = [] {
    Elements::Add("image", [](Object& object, const Attributes& given) { AddImage(object, given); });
    Elements::Add("plate", [](Object& object, const Attributes& given) {
        PlateImage& image = object.Add<PlateImage>();
        image.touch = given.Truth("touch", true);
        if (given.Has("picture"))
            image.SetPicture(given.Text("picture"), given.Text("picture"));
    });
    Elements::Add("text", AddText);
    Elements::Add("button", AddButton);
    Elements::Add("toggle", AddToggle);
    // Only the group is added here; the toggles are children that the layout puts below it.
    Elements::Add("tabs", [](Object& object, const Attributes& given) {
        object.Add<ToggleGroup>().canBeOff = given.Truth("canbeoff");
    });
    // A slider shows a value and can't be moved unless the layout says interactive="1". Its
    // picture is optional.
    Elements::Add("slider", [](Object& object, const Attributes& given) {
        if (given.Has("picture"))
            AddImage(object, given);
        Slider& slider = object.Add<Slider>();
        slider.interactive = given.Truth("interactive");
        slider.SetValue(given.Number("value"));
    });
    Elements::Add("input", [](Object& object, const Attributes& given) {
        AddImage(object, given);
        // Without a limit in the layout the field takes 200.
        object.Add<InputField>().limit = given.Whole("limit", 200);
    });
    Elements::Add("scroll", AddScroll);
    Elements::Add("row", Arranged(Arrange::Way::Row));
    Elements::Add("column", Arranged(Arrange::Way::Column));
    Elements::Add("grid", Arranged(Arrange::Way::Grid));
    Elements::Add("mask", [](Object& object, const Attributes&) { object.Add<Mask>(); });
    Elements::Add("canvas", AddCanvas);
    Elements::Add("group", [](Object& object, const Attributes& given) {
        SortingGroup& group = object.Add<SortingGroup>();
        group.SetLayer(Choose(kLayers, given, "layer", Layer::Default));
        group.SetOrder(given.Whole("order"));
    });
    Elements::Add("view", [](Object& object, const Attributes& given) {
        object.Add<View>().SetSize(given.Number("half", View::normalSize));
    });
    Elements::Add("line", [](Object& object, const Attributes& given) {
        Line& line = object.Add<Line>();
        Dress(line, given);
        line.SetWidth(given.Number("width", 4));
    });
    Elements::Add("sprite", AddSprite);
    Elements::Add("particles", AddParticles);
    Elements::Add("veil", AddVeil);
    return true;
}();
