/*
 * Turns the text files of the figures folder into shared figures and clips, finds the nearest
 * match for a name, and works out a pose at a given part of a clip's time. Questions about figures
 * and clips first see to it that the folder has been read. Each file passes line by line through a
 * FigureReader into one common state, after which imitators receive their model's clips. Figure
 * keeps its answers in that same state, and Forget empties it, so that the next question reads the
 * folder again.
 */
#include "engine/anim/Clips.h"

#include <filesystem>
#include <utility>

#include "engine/core/Log.h"
#include "engine/core/Strings.h"
#include "engine/core/Written.h"
#include "engine/data/Files.h"
#include "engine/draw/Pictures.h"

// Poses and curves

Affine Pose::Bend(float height) const {
    // The lean stands on the right, so it acts first, on the unbent figure; scale, turn and shift
    // follow. Only the shift needs the height, since lean and scale are ratios.
    return Affine::Of(shift * height, turn, scale) * Affine{1, 0, lean, 1, 0, 0};
}

// Part 0 gives the first pose and 1 the second. Angles are mixed as plain numbers: halfway from
// 350 to 10 degrees is 180, not 0.
Pose Mix(const Pose& from, const Pose& to, float part) {
    auto mix = [part](auto a, auto b) { return a + (b - a) * part; };
    return {mix(from.shift, to.shift), mix(from.scale, to.scale), mix(from.turn, to.turn), mix(from.lean, to.lean),
            mix(from.alpha, to.alpha)};
}

// Marks must come in rising time, because Rise divides by the time between neighbours. A new mark
// changes the slopes of those before it, so all are worked out again.
void Curve::Add(float at, float value, bool hard) {
    m_marks.push_back({at, value, hard});
    for (size_t i = 0; i < m_marks.size(); ++i)
        Soften(i);
    // This needs a pass of its own: a hard mark takes its slope from its soft neighbours, which
    // must be finished by then.
    for (size_t i = 0; i < m_marks.size(); ++i)
        Harden(i);
}

float Curve::Rise(size_t from) const {
    const Mark &a = m_marks[from], &b = m_marks[from + 1];
    return (b.value - a.value) / (b.at - a.at);
}

// It passes a mark on its way at a middle speed and stands still where it turns.
void Curve::Soften(size_t i) {
    // The first and last marks lack a neighbour, so their slope is 0 and the curve starts and ends
    // at rest, unless they are hard.
    float before = i > 0 ? Rise(i - 1) : 0, after = i + 1 < m_marks.size() ? Rise(i) : 0;
    // The harmonic mean stays near the gentler slope: 1 and 3 give 2 * 3 / 4 = 1.5. Slopes of
    // opposite signs, or a flat one, give 0, which also avoids dividing by zero.
    m_marks[i].arrives = m_marks[i].leaves = before * after > 0 ? 2 * before * after / (before + after) : 0;
}

// Thrown up or falling down, its speed changes evenly all the way.
void Curve::Harden(size_t i) {
    if (!m_marks[i].hard)
        return;
    // With evenly changing speed, the mean of both end slopes is the rise. From a soft 0:0 to a
    // hard 1:10 the rise is 10 and the start 0, so it arrives at 2 * 10 - 0 = 20. Between two hard
    // marks the line is straight.
    if (i > 0)
        m_marks[i].arrives = m_marks[i - 1].hard ? Rise(i - 1) : 2 * Rise(i - 1) - m_marks[i - 1].leaves;
    if (i + 1 < m_marks.size())
        m_marks[i].leaves = m_marks[i + 1].hard ? Rise(i) : 2 * Rise(i) - m_marks[i + 1].arrives;
}

// Needs at least one mark; Motion::At asks Empty first. Before the first mark and after the last,
// the value stays as it is there.
float Curve::At(float part) const {
    if (part <= m_marks.front().at)
        return m_marks.front().value;
    for (size_t i = 1; i < m_marks.size(); ++i) {
        if (part > m_marks[i].at)
            continue;
        const Mark &a = m_marks[i - 1], &b = m_marks[i];
        float length = b.at - a.at, t = (part - a.at) / length, u = 1 - t;
        // A cubic Hermite curve that meets both values and both slopes. From 0:0 to 1:10 the
        // middle is 5 if both marks are soft; if the last is hard it arrives with 20, and the
        // middle is 0.25 * (20 - 10) = 2.5, as in a fall.
        return u * u * ((1 + 2 * t) * a.value + t * length * a.leaves) +
               t * t * ((1 + 2 * u) * b.value - u * length * b.arrives);
    }
    return m_marks.back().value;
}

Pose Motion::At(float part) const {
    auto value = [&](Channel channel, float otherwise) {
        return curves[channel].Empty() ? otherwise : curves[channel].At(part);
    };
    constexpr Vec2 kMiddle{0, 0.5f};
    const float squash = value(Squash, 0), roll = value(Roll, 0);
    // A pose turns around the feet, so a roll also needs a shift that puts the middle back. At 180
    // degrees the middle goes from 0.5 to -0.5, and the shift is one whole height upwards. Squash
    // 0.2 makes the width 1.2 times and the height 0.8 times as large.
    return {Vec2(value(X, 0), value(Y, 0)) + kMiddle - Affine::Of({}, roll, {1, 1}) * kMiddle,
            {value(ScaleX, 1) * (1 + squash), value(ScaleY, 1) * (1 - squash)},
            value(Turn, 0) + roll,
            value(Lean, 0),
            std::clamp(value(Alpha, 1), 0.f, 1.f)};
}

// What has been read

namespace {
struct ClipState {
    bool read = false;
    std::map<std::string, std::shared_ptr<const Clip>> clips;  // known to every figure
    std::map<std::string, std::string> words;  // a word within a clip's name, and which clip is meant
    // Several names may share one figure. Figure also stores here what it has found for names that
    // no file describes.
    std::map<std::string, std::shared_ptr<const FigureData>> figures;
    std::vector<std::pair<std::shared_ptr<FigureData>, std::string>> alike;  // who moves as somebody else does
};
}

static ClipState& State() {
    static ClipState state;
    return state;
}

namespace {
// A line that begins without a space closes the open figure and clip; indented lines add to what
// is open. A clip that isn't indented is known to every figure, an indented one belongs to the
// figure above it.
class FigureReader {
public:
    explicit FigureReader(std::string file) : m_file(std::move(file)) {}

    void Read(const std::string& text) {
        for (const std::string& line : Split(text, '\n')) {
            ++m_line;
            std::vector<std::string> words;
            for (const std::string& word : Split(line.substr(0, line.find('#')), ' '))
                if (!Trim(word).empty())
                    words.emplace_back(Trim(word));
            // Take notes a bad number here and goes on, so such a line still counts and is only
            // reported. Blank lines and mere comments never reach Take, and close nothing.
            m_noNumber.clear();
            if (!words.empty() && !Take(words, line[0] == ' '))
                LogWarn("figures/%s:%d: can't be understood", m_file.c_str(), m_line);
            else if (!m_noNumber.empty())
                LogWarn("figures/%s:%d: \"%s\" is no number", m_file.c_str(), m_line, m_noNumber.c_str());
        }
    }

private:
    bool Take(const std::vector<std::string>& words, bool inside) {
        if (!inside) {
            m_figure = nullptr;
            m_clip = nullptr;
        }
        if (words.size() < 2)
            return false;
        if (words[0] == "clip")
            return words.size() > 2 && BeginClip(words);
        if (words[0] == "figure" && !inside) {
            // It is registered while still empty, and the lines that follow fill it through
            // m_figure.
            m_figure = std::make_shared<FigureData>();
            for (size_t i = 1; i < words.size(); ++i)
                State().figures[words[i]] = m_figure;
            return true;
        }
        // Once a clip has begun, only an unindented line ends it, so a figure's parts, person and
        // model must be written before its clips.
        if (words[0] == "part" && m_figure && !m_clip)
            return AddPart(words, m_figure->parts);
        if (words[0] == "person" && m_figure && !m_clip)
            return AddPerson(words);
        if (words[0] == "moves" && m_figure && !m_clip) {
            State().alike.emplace_back(m_figure, words[1]);
            return true;
        }
        if (words[0] == "bring" && m_clip)
            return AddPart(words, m_clip->brings);
        if (words[0] == "mood" && m_clip) {
            m_clip->mood = words[1];
            return true;
        }
        return m_clip && AddCurve(words);
    }

    bool BeginClip(const std::vector<std::string>& words) {
        m_clip = std::make_shared<Clip>();
        m_clip->name = words[1];
        // A length below 0.05 is raised to it, so a clip that was read never has length 0.
        m_clip->seconds = std::max(0.05f, Number(words[2]));
        (m_figure ? m_figure->clips : State().clips)[words[1]] = m_clip;
        // The name and the words after the length all lead to this clip: "clip walk .8 run" enters
        // "walk" and "run", both meaning "walk". A figure's own clips are found by exact name
        // alone.
        if (!m_figure)
            for (size_t i = 1; i < words.size(); ++i)
                if (i != 2)
                    State().words[words[i]] = words[1];
        return true;
    }

    float Number(const std::string& text) {
        if (!IsNumber(text))
            m_noNumber = text;
        return float(ToDouble(text));
    }
    // A single number serves for both: "0.5" is 0.5 across and 0.5 up.
    Vec2 PairOf(const std::string& text) {
        auto parts = Split(text, ',');
        return {Number(parts[0]), Number(parts.back())};
    }

    // Serves a figure's parts and the things a clip brings. An unknown setting refuses the whole
    // line, and no part is added.
    bool AddPart(const std::vector<std::string>& words, std::vector<FigurePart>& parts) {
        if (words.size() < 3)
            return false;
        FigurePart part{words[1], words[2]};
        for (size_t i = 3; i < words.size(); ++i) {
            auto setting = Split(words[i], '=');
            if (setting[0] == "at")
                part.place = PairOf(setting.back());
            else if (setting[0] == "pivot")
                part.pivot = PairOf(setting.back());
            else if (setting[0] == "height")
                part.height = Number(setting.back());
            else if (setting[0] == "skin")
                part.skin = setting.back();
            else if (setting[0] == "behind")
                part.behind = true;
            else if (setting[0] == "turn")
                part.turn = Number(setting.back());
            else if (setting[0] == "flip")
                part.flip = true;
            else
                return false;
        }
        parts.push_back(std::move(part));
        return true;
    }

    // What is drawn over a head of this skin and size, centred so high above the feet. It turns around the head's neck.
    void AddMoods(const std::string& skin, Vec2 middle, float height) {
        // The head must be the part added last. Its place is copied, since adding parts may move
        // the others in memory.
        const Vec2 neck = m_figure->parts.back().place;
        for (const char* mood : {"blink", "happy", "sad", "oh"}) {
            // The pivot is set so that the face turns at the neck yet is centred on the middle.
            // With neck 107, middle 202 and height 134 it is 0.5 - 95 / 134, about -0.21: below
            // the picture's edge.
            FigurePart face{"head", "people/" + skin + "_" + mood, neck, {0.5f, 0.5f - (middle.y - neck.y) / height}, height};
            face.mood = mood;
            m_figure->parts.push_back(std::move(face));
        }
    }

    // "person red fair people/little_red holds=people/basket back=people/cape face=112": from back to front what hangs
    // down their back, legs, far arm, body, near arm with its thing, head, mood. Who is seen from behind ("away") has no
    // face, and what hangs down their back is in front of it.
    bool AddPerson(const std::vector<std::string>& words) {
        if (words.size() < 4)
            return false;
        const std::string &clothes = words[1], &skin = words[2];
        std::string holds, back;
        float face = 134;
        bool away = false;
        for (size_t i = 4; i < words.size(); ++i) {
            auto setting = Split(words[i], '=');
            if (setting[0] == "holds")
                holds = setting.back();
            else if (setting[0] == "back")
                back = setting.back();
            else if (setting[0] == "face")
                face = Number(setting.back());
            else if (setting[0] == "away")
                away = true;
            else
                return false;
        }
        auto& parts = m_figure->parts;
        const FigurePart load{"back", back, {0, 12}, {0.5f, 0}, 256};
        const Vec2 shoulder(-22, 134), middle(0, 202);
        if (!back.empty() && !away)
            parts.push_back(load);
        for (auto [name, side] : {std::pair("left", -14.f), {"right", 14.f}})
            parts.push_back({name, "people/" + clothes + "_leg", {side, 98}, {0.5f, 0.844f}, 128});
        FigurePart arm{"far", "people/" + clothes + "_arm_" + skin, shoulder, {0.5f, 0.844f}, 128};
        arm.turn = -16;
        arm.flip = true;
        parts.push_back(arm);
        parts.push_back({"body", "people/" + clothes + "_body", {0, 12}, {0.5f, 0}, 256});
        // The near arm is the far one changed, keeping its picture, pivot and shoulder height of
        // 134. What it holds takes its name, place and turn from it.
        arm.name = "arm";
        arm.place.x = 23;
        arm.turn = 16;
        arm.flip = false;
        parts.push_back(arm);
        if (!holds.empty()) {
            FigurePart thing{"arm", holds, arm.place, {0.5f, 0.5f}, 128};
            thing.turn = arm.turn;
            thing.hangs = true;
            parts.push_back(std::move(thing));
        }
        if (!back.empty() && away)
            parts.push_back(load);
        // The pivot is the lower edge, at 202 - 95 = 107. With a height of 190 the head is then
        // centred at 202, where AddMoods puts the faces. It must directly precede them.
        parts.push_back({"head", words[3], middle - Vec2(0, 95), {0.5f, 0}, 190});
        if (!away)
            AddMoods(skin, middle, face);
        return true;
    }

    // "turn 0:0 .5:20 1:0", or "hammer.turn …" for a part's own.
    bool AddCurve(const std::vector<std::string>& words) {
        // The order must be that of Motion::Channel, because the position found here is the index
        // of the curve.
        static const std::string kNames[Motion::Channels] = {"x", "y", "sx", "sy", "squash", "turn", "roll", "lean", "alpha"};
        size_t dot = words[0].rfind('.');
        Motion& motion = dot == std::string::npos ? m_clip->whole : m_clip->parts[words[0].substr(0, dot)];
        // Without a dot, npos + 1 wraps to 0 and the whole word is the channel's name.
        auto name = std::find(std::begin(kNames), std::end(kNames), words[0].substr(dot + 1));
        if (name == std::end(kNames))
            return false;
        Curve& curve = motion.curves[size_t(name - std::begin(kNames))];
        float last = -1;
        for (size_t i = 1; i < words.size(); ++i) {
            auto mark = Split(words[i], ':');
            float at = Number(mark[0]);
            // Times must rise along the line. Marks before a refused one stay in the curve.
            if (mark.size() != 2 || at <= last)
                return false;
            // A "!" after the value makes the mark hard: "1:10!" is 10 at time 1, hit at speed.
            curve.Add(at, Number(mark[1].substr(0, mark[1].find('!'))), mark[1].ends_with('!'));
            last = at;
        }
        return true;
    }

    std::string m_file;
    int m_line = 0;
    std::string m_noNumber;  // where this line should have one
    // Either may be null: a clip known to every figure has no figure, and a figure has no clip
    // until one begins.
    std::shared_ptr<FigureData> m_figure;
    std::shared_ptr<Clip> m_clip;
};
}

// Whoever is imitated may stand in a file that comes later.
static void Imitate() {
    // Runs after each file. Pairs whose model is known are settled and dropped, the others wait
    // for later files. As insert keeps what is there, a figure's own clip wins over the model's of
    // the same name.
    std::erase_if(State().alike, [](const auto& pair) {
        const auto model = State().figures.find(pair.second);
        const bool isKnown = model != State().figures.end();
        if (isKnown)
            pair.first->clips.insert(model->second->clips.begin(), model->second->clips.end());
        return isKnown;
    });
}

void Clips::Read(const std::string& file, const std::string& text) {
    FigureReader(file).Read(text);
    Imitate();
}

static void ReadAll() {
    // The flag is set before reading, so the folder is read once until Forget clears it.
    if (std::exchange(State().read, true))
        return;
    // With an error code, a missing folder gives an empty list instead of an exception.
    std::error_code none;
    for (const auto& entry : std::filesystem::directory_iterator(ContentFolder() + "/figures", none)) {
        std::string text;
        if (entry.path().extension() == ".txt" && ReadFile(entry.path().string(), text))
            Clips::Read(entry.path().filename().string(), text);
    }
    // Whoever still waits after the last file names a model that doesn't exist.
    for (const auto& [figure, model] : State().alike)
        LogWarn("figures: there is no \"%s\" to move like", model.c_str());
}

// What a figure may be known as, the most exact name first: "petspine/pet_cat_star_2_SkeletonData.asset" is
// "pet_cat_star_2", "2", "pet_cat_star", "pet_cat" and "pet".
static std::vector<std::string> NamesOf(const std::string& name) {
    std::string core = name.substr(name.rfind('/') + 1);
    // The order matters: "_SkeletonData" is at the end only once ".asset" is gone.
    for (std::string_view ending : {".asset", "_SkeletonData"})
        if (core.ends_with(ending))
            core.resize(core.size() - ending.size());
    std::vector<std::string> names{name, core};
    size_t bar = core.rfind('_');
    if (bar != std::string::npos && IsInt(core.substr(bar + 1)))
        names.push_back(core.substr(bar + 1));
    for (; bar != std::string::npos; bar = core.rfind('_'))
        names.push_back(core = core.substr(0, bar));
    return names;
}

static std::shared_ptr<FigureData> OnePicture(const std::string& picture) {
    auto figure = std::make_shared<FigureData>();
    figure->parts.push_back({"body", picture});
    return figure;
}

// There must be one single object, because Knows recognises it by its address.
static const std::shared_ptr<const FigureData>& Unknown() {
    static const std::shared_ptr<const FigureData> unknown = OnePicture("skin/halo");
    return unknown;
}

// Tries the name itself, then the two folders; empty if there is no such picture.
static std::string PictureOf(const std::string& name) {
    for (const std::string& picture : {name, "figure/" + name, "itemIcon/" + name})
        if (Pictures::Find(picture))
            return picture;
    return "";
}

// Families that are described by their clips alone lend them to all pictures of their name, the nearest first.
std::shared_ptr<const FigureData> Clips::Figure(const std::string& name) {
    static const auto nobody = std::make_shared<const FigureData>();
    if (name.empty())
        return nobody;
    ReadAll();
    auto& figures = State().figures;
    // Answers described names, and those already worked out, without a search.
    if (auto at = figures.find(name); at != figures.end() && !at->second->parts.empty())
        return at->second;
    std::string picture;
    std::map<std::string, std::shared_ptr<const Clip>> clips;
    for (const std::string& known : NamesOf(name)) {
        auto at = figures.find(known);
        bool whole = at != figures.end() && !at->second->parts.empty();
        // A described figure counts only if no nearer name had a picture. Each result is stored
        // under the name asked for, so the search happens once.
        if (whole && picture.empty())
            return figures[name] = at->second;
        if (picture.empty())
            picture = PictureOf(known);
        // Insert keeps the clip that is there, so "pet_cat" wins over "pet" when both have a
        // "walk".
        if (at != figures.end() && !whole)
            clips.insert(at->second->clips.begin(), at->second->clips.end());
    }
    if (picture.empty())
        return figures[name] = Unknown();
    auto figure = OnePicture(picture);
    figure->clips = std::move(clips);
    return figures[name] = figure;
}

bool Clips::Knows(const std::string& name) { return !name.empty() && Figure(name) != Unknown(); }

// Exact names only. Find returns a clip even where this says no.
bool Clips::Has(const FigureData& figure, const std::string& clip) {
    ReadAll();
    return figure.clips.contains(clip) || State().clips.contains(clip);
}

// Names are put together from words, the telling one last: "43walk2", "dakai_stand". Short ones must match exactly.
static const std::string* MeantBy(const std::string& clip) {
    const std::string* meant = nullptr;
    std::pair<size_t, size_t> best;  // where the word begins, and its length
    for (const auto& [word, means] : State().words) {
        // The word that begins last wins, and the longer one if two begin together. In
        // "dakai_stand", "stand" at 6 beats "dakai" at 0.
        std::pair found(clip.rfind(word), word.size());
        if (found.first == std::string::npos || (word.size() < 3 && clip != word) || (meant && found < best))
            continue;
        meant = &means;
        best = found;
    }
    return meant;
}

// Never null. The figure's own clip comes first, then a common one of that name, then one meant by
// a word, then "other", and at last an empty clip of one second.
std::shared_ptr<const Clip> Clips::Find(const FigureData& figure, const std::string& clip) {
    ReadAll();
    if (auto at = figure.clips.find(clip); at != figure.clips.end())
        return at->second;
    auto& known = State().clips;
    if (auto at = known.find(clip); at != known.end())
        return at->second;
    const std::string* meant = MeantBy(clip);
    auto like = known.find(meant ? *meant : "other");
    return like != known.end() ? like->second : std::make_shared<Clip>();
}

// Figures and clips already handed out live on with their holders.
void Clips::Forget() { State() = {}; }
