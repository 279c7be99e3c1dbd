#include "engine/anim/Clips.h"

#include <filesystem>
#include <utility>

#include "engine/core/Log.h"
#include "engine/core/Strings.h"
#include "engine/data/Files.h"
#include "engine/draw/Pictures.h"

struct ClipState {
    bool read = false;
    std::map<std::string, Clip> clips;  // known to every figure
    std::map<std::string, std::shared_ptr<FigureData>> figures;
};

static ClipState& State() {
    static ClipState state;
    return state;
}

// Smooth between two marks, and still at each: a motion has weight.
static float ValueAt(const std::vector<Clip::Mark>& marks, float part) {
    if (part <= marks.front().at)
        return marks.front().value;
    for (size_t i = 1; i < marks.size(); ++i) {
        if (part > marks[i].at)
            continue;
        const Clip::Mark &a = marks[i - 1], &b = marks[i];
        float t = b.at > a.at ? (part - a.at) / (b.at - a.at) : 1;
        return a.value + (b.value - a.value) * t * t * (3 - 2 * t);
    }
    return marks.back().value;
}

Pose Clip::At(float part) const {
    Pose pose;
    for (const auto& [channel, marks] : channels) {
        float value = ValueAt(marks, part);
        if (channel == "x")
            pose.shift.x = value;
        else if (channel == "y")
            pose.shift.y = value;
        else if (channel == "sx")
            pose.scale.x = value;
        else if (channel == "sy")
            pose.scale.y = value;
        else if (channel == "turn")
            pose.turn = value;
        else if (channel == "alpha")
            pose.alpha = value;
    }
    return pose;
}

// Reads the files of content/figures:
//     clip stand 2.4            a motion and its seconds; indented lines are channels
//       sy 0:1 .5:1.03 1:1      marks, time:value
//     figure 10 20              names; indented lines are parts and clips of its own
//       part body figure/10 height=150
//       part axe itemIcon/77 at=30,40 pivot=.5,.1 height=60 skin=wood
//       clip work:axe 0.8
//         turn 0:0 .5:-60 1:0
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
            if (!words.empty())
                Take(words, line[0] == ' ');
        }
    }

private:
    void Take(const std::vector<std::string>& words, bool inside) {
        if (words[0] == "clip" && words.size() == 3) {
            if (!inside)
                m_figure = nullptr;
            auto& clips = m_figure ? m_figure->clips : State().clips;
            m_clip = &clips[words[1]];
            m_clip->name = words[1];
            m_clip->seconds = std::max(0.05f, float(ToDouble(words[2])));
        } else if (words[0] == "figure" && words.size() > 1) {
            m_figure = std::make_shared<FigureData>();
            m_clip = nullptr;
            for (size_t i = 1; i < words.size(); ++i)
                State().figures[words[i]] = m_figure;
        } else if (words[0] == "part" && words.size() > 2 && m_figure) {
            m_figure->parts.push_back(PartOf(words));
        } else if (inside && m_clip) {
            auto& marks = m_clip->channels[words[0]];
            for (size_t i = 1; i < words.size(); ++i) {
                auto mark = Split(words[i], ':');
                marks.push_back({float(ToDouble(mark[0])), float(ToDouble(mark.back()))});
            }
        } else {
            LogWarn("%s:%d: can't be understood", m_file.c_str(), m_line);
        }
    }

    static Vec2 PairOf(const std::string& text) {
        auto parts = Split(text, ',');
        return {float(ToDouble(parts[0])), float(ToDouble(parts.back()))};
    }

    FigureData::Part PartOf(const std::vector<std::string>& words) {
        FigureData::Part part{words[1], words[2]};
        for (size_t i = 3; i < words.size(); ++i) {
            auto setting = Split(words[i], '=');
            if (setting[0] == "at")
                part.place = PairOf(setting.back());
            else if (setting[0] == "pivot")
                part.pivot = PairOf(setting.back());
            else if (setting[0] == "height")
                part.height = float(ToDouble(setting.back()));
            else if (setting[0] == "skin")
                part.skin = setting.back();
            else
                LogWarn("%s:%d: a part has no \"%s\"", m_file.c_str(), m_line, setting[0].c_str());
        }
        return part;
    }

    std::string m_file;
    int m_line = 0;
    std::shared_ptr<FigureData> m_figure;
    Clip* m_clip = nullptr;
};

static void ReadAll() {
    if (std::exchange(State().read, true))
        return;
    std::error_code none;
    for (const auto& entry : std::filesystem::directory_iterator(ContentFolder() + "/figures", none)) {
        std::string text;
        if (entry.path().extension() == ".txt" && ReadFile(entry.path().string(), text))
            FigureReader(entry.path().filename().string()).Read(text);
    }
}

// "speekid_10_SkeletonData" may be described as "10", or be the picture of item 10.
static std::string Core(std::string name) {
    if (name.ends_with("_SkeletonData"))
        name.resize(name.size() - 13);
    size_t bar = name.rfind('_');
    return bar != std::string::npos && IsInt(name.substr(bar + 1)) ? name.substr(bar + 1) : name;
}

std::shared_ptr<const FigureData> Clips::Figure(const std::string& name) {
    ReadAll();
    auto& figures = State().figures;
    if (auto at = figures.find(name); at != figures.end())
        return at->second;
    std::string core = Core(name);
    if (auto at = figures.find(core); at != figures.end())
        return figures[name] = at->second;
    auto figure = std::make_shared<FigureData>();
    for (const std::string& picture : {name, "figure/" + core, "itemIcon/" + core, std::string("skin/halo")}) {
        if (!Pictures::Find(picture))
            continue;
        figure->parts.push_back({"body", picture});
        break;
    }
    return figures[name] = figure;
}

bool Clips::Has(const FigureData& figure, const std::string& clip) {
    ReadAll();
    return figure.clips.contains(clip) || State().clips.contains(clip);
}

const Clip& Clips::Find(const FigureData& figure, const std::string& clip) {
    ReadAll();
    if (auto at = figure.clips.find(clip); at != figure.clips.end())
        return at->second;
    auto& known = State().clips;
    if (auto at = known.find(clip); at != known.end())
        return at->second;
    // An unknown one moves like the known one whose name it begins with, or stands; it ends all the same.
    std::string name = clip;
    while (!name.empty() && !known.contains(name))
        name.pop_back();
    Clip like = name.empty() ? known["stand"] : known[name];
    like.name = clip;
    return known[clip] = like;
}

void Clips::Forget() { State() = {}; }
