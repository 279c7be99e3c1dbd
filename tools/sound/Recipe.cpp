/*
 * Turns a recipe's text into instruments and timed notes in two passes. ReadLine first takes in
 * settings and gathers bars as plain words; at the end PlaySong, or PlayEffect if no song was
 * named, turns the words into notes. Tempo, beats and an instrument's settings therefore count as
 * they stand at the end of the text, even for bars above them. Both passes report faults by
 * m_line, which the second one sets back to the line of the bar it is playing.
 */
#include "Recipe.h"
#include "Chord.h"
#include <algorithm>
#include <charconv>
#include <fstream>
#include <map>
#include <optional>
#include <sstream>
#include <stdexcept>

using Words = std::vector<std::string>;
using Numbers = std::vector<float>;

namespace {
// The line is kept because wrong notes and chords come to light in the second pass, when reading
// is long over.
struct Bar {
    int line = 0;
    Words words;
};

// What one instrument plays: bars that are divided evenly by their words, or in effects words at a fixed distance.
struct Part {
    // An index, since the list of instruments may still grow and move. A later instrument of the
    // same name doesn't change it.
    size_t instrument = 0;
    double start = 0;
    double every = 0.1;
    std::vector<Bar> bars;
};

// The number of chord bars is the section's length; parts have to fit into it.
struct Section {
    std::vector<Bar> chords;
    std::vector<Part> parts;
};

struct Range {
    float low, high;
};

// The list of ranges also says how many numbers the setting takes. ReadNumbers checks both first,
// so the functions may index their numbers without a test.
struct InstrumentSetting {
    std::vector<Range> numbers;
    void (*set)(Instrument&, const Numbers&);
};
}

template <Instrument::Source::Kind kind>
static void AddSource(Instrument& instrument, const Numbers& numbers) {
    // Adds where other settings replace: several source lines sound together, and after "like"
    // they join the sources copied from the other instrument.
    instrument.sources.push_back({kind, numbers[0], numbers[1], numbers[2]});
}

// Pitches count semitones with C4 at 60, so 12 is "C0" and 132 is "B#9", the highest that
// ParsePitch can give.
constexpr Range strengths{0, 10}, seconds{0, 10}, pitches{12, 132};

static const std::map<std::string, InstrumentSetting> instrumentSettings = {
    {"tone", {{{0.1f, 40}, strengths, seconds}, AddSource<Instrument::Source::Tone>}},
    {"noise", {{{0.1f, 100}, strengths, seconds}, AddSource<Instrument::Source::Noise>}},
    {"string", {{{0.01f, 1}, strengths, seconds}, AddSource<Instrument::Source::String>}},
    {"attack", {{seconds}, [](Instrument& i, const Numbers& n) { i.attack = n[0]; }}},
    {"damp", {{seconds}, [](Instrument& i, const Numbers& n) { i.damp = n[0]; }}},
    {"slide", {{{-48, 48}, seconds}, [](Instrument& i, const Numbers& n) {
        i.slideFrom = n[0];
        i.slideSeconds = n[1];
    }}},
    {"vibrato", {{{0, 50}, {0, 12}}, [](Instrument& i, const Numbers& n) {
        i.vibratoSpeed = n[0];
        i.vibratoDepth = n[1];
    }}},
    {"lowpass", {{{50, 20000}}, [](Instrument& i, const Numbers& n) { i.lowpass = n[0]; }}},
    {"volume", {{strengths}, [](Instrument& i, const Numbers& n) { i.volume = n[0]; }}},
    {"pan", {{{-1, 1}}, [](Instrument& i, const Numbers& n) { i.pan = n[0]; }}},
    {"strum", {{{0, 1}}, [](Instrument& i, const Numbers& n) { i.strum = n[0]; }}},
    {"pitch", {{pitches}, [](Instrument& i, const Numbers& n) { i.pitch = n[0]; }}},
    {"low", {{pitches}, [](Instrument& i, const Numbers& n) { i.low = n[0]; }}},
};

// Separators in a row leave no empty words between them, so "C | | G" split at "|" and then at
// blanks has two bars with something in them.
static Words Split(std::string_view text, std::string_view separators = " \t\r") {
    Words words;
    while ((text = text.substr(std::min(text.find_first_not_of(separators), text.size()))).size()) {
        const size_t end = std::min(text.find_first_of(separators), text.size());
        words.emplace_back(text.substr(0, end));
        text.remove_prefix(end);
    }
    return words;
}

// A remark starts with # at the line's start or after a blank: the # of "F#5" is none.
static std::string_view WithoutRemark(std::string_view line) {
    for (size_t i = 0; i < line.size(); ++i)
        if (line[i] == '#' && (i == 0 || line[i - 1] == ' ' || line[i - 1] == '\t'))
            return line.substr(0, i);
    return line;
}

static std::optional<float> ParsePitch(std::string_view text) {
    // Looked at before TakeTone takes the letters off. It gives a tone from 0 to 11 and so loses
    // the step into the next octave: "Cb4" is 11 + 12 * 4 = 59, just below C4, and "B#3" is 0 + 12
    // * 5 = 60, C4 itself.
    const bool flatC = text.starts_with("Cb"), sharpB = text.starts_with("B#");
    const std::optional<int> tone = TakeTone(text);
    if (!tone || text.size() != 1 || text[0] < '0' || text[0] > '9')
        return std::nullopt;
    return static_cast<float>(*tone + 12 * (text[0] - '0' + 1 - flatC + sharpB));
}

namespace {
// Turns the lines of one recipe into notes. Tunes are played out section by section at the end.
class RecipeReader {
public:
    RecipeReader(const std::string& file, const std::vector<Instrument>& shared) : m_file(file) {
        // Shared instruments come first, so the recipe's own are newer and win in FindInstrument.
        m_recipe.instruments = shared;
    }

    Recipe Read(std::istream& text) {
        for (std::string line; std::getline(text, line);) {
            ++m_line;
            ReadLine(WithoutRemark(line));
        }
        if (m_song.empty())
            PlayEffect();
        else
            PlaySong();
        // The result is moved out, so a reader is good for one text.
        return std::move(m_recipe);
    }

private:
    [[noreturn]] void Fail(const std::string& text) const {
        throw std::runtime_error(m_file + ":" + std::to_string(m_line) + ": " + text);
    }

    void ReadLine(std::string_view line) {
        const Words words = Split(line);
        if (words.empty())
            return;
        const size_t colon = line.find(':');
        // Asked before the colon, so a line that starts with "|" goes on with the current part
        // whatever else it holds.
        if (words[0][0] == '|')
            AddBars(line);
        else if (colon != std::string_view::npos)
            StartPart(Split(line.substr(0, colon)), line.substr(colon + 1));
        else
            ReadSetting(words);
    }

    void ReadSetting(const Words& words) {
        const std::string& name = words[0];
        if (name == "instrument")
            return StartInstrument(words);
        if (name == "section")
            return StartSection(words);
        if (name == "song") {
            m_song.assign(words.begin() + 1, words.end());
            m_songLine = m_line;
            return;
        }
        if (const auto setting = instrumentSettings.find(name); setting != instrumentSettings.end()) {
            // The setting goes to the last instrument in the list. Without this test, a line below
            // a section or part could change an instrument that was finished long before, or reach
            // into an empty list.
            if (!m_inInstrument)
                Fail("\"" + name + "\" belongs below an instrument");
            return setting->second.set(m_recipe.instruments.back(), ReadNumbers(words, setting->second.numbers));
        }
        if (name == "room") {
            const Numbers room = ReadNumbers(words, {{0, 1}, {0.05f, 5}});
            m_recipe.room = room[0], m_recipe.roomSeconds = room[1];
        } else if (name == "level") {
            m_recipe.level = ReadNumbers(words, {{-40, 20}})[0];
        } else if (name == "tempo") {
            // Seconds for one beat: 120 gives 0.5.
            m_beatSeconds = 60 / ReadNumbers(words, {{20, 400}})[0];
        } else if (name == "beats") {
            m_beats = ReadNumbers(words, {{1, 16}})[0];
        } else {
            Fail("unknown word \"" + name + "\"");
        }
    }

    Numbers ReadNumbers(const Words& words, const std::vector<Range>& ranges) const {
        const size_t count = ranges.size();
        if (words.size() != count + 1)
            Fail("\"" + words[0] + "\" takes " + std::to_string(count) + (count == 1 ? " number" : " numbers"));
        Numbers numbers;
        for (size_t i = 0; i < count; ++i)
            numbers.push_back(ReadNumber(words[i + 1], ranges[i]));
        return numbers;
    }

    float ReadNumber(const std::string& word, Range range) const {
        float number = 0;
        const char* end = word.data() + word.size();
        // from_chars takes no leading plus, so it is skipped here. "held" can't be read and leaves
        // the number at 0, which for a source means that it sounds as long as the note.
        const auto [stop, error] = std::from_chars(word.data() + word.starts_with('+'), end, number);
        if (const std::optional<float> pitch = ParsePitch(word))
            number = *pitch;
        else if (word != "held" && (error != std::errc() || stop != end))
            Fail("\"" + word + "\" is no number");
        // Put as a negation so that "nan", which from_chars accepts, is refused too: it fails each
        // comparison.
        if (!(number >= range.low && number <= range.high)) {
            std::ostringstream text;
            text << '"' << word << "\" isn't between " << range.low << " and " << range.high;
            Fail(text.str());
        }
        return number;
    }

    void StartInstrument(const Words& words) {
        if (words.size() != 2 && (words.size() != 4 || words[2] != "like"))
            Fail("write \"instrument NAME\" or \"instrument NAME like OTHER\"");
        Instrument instrument;
        // Copied before the new one joins the list, so "instrument bell like bell" builds on the
        // older bell.
        if (words.size() == 4)
            instrument = m_recipe.instruments[FindInstrument(words[3])];
        instrument.name = words[1];
        m_recipe.instruments.push_back(instrument);
        m_inInstrument = true;
    }

    // The newest one of a name counts, so a recipe can replace a shared instrument.
    size_t FindInstrument(const std::string& name) const {
        for (size_t i = m_recipe.instruments.size(); i-- > 0;)
            if (m_recipe.instruments[i].name == name)
                return i;
        Fail("unknown instrument \"" + name + "\"");
    }

    void StartSection(const Words& words) {
        if (words.size() != 2 || m_sections.contains(words[1]))
            Fail("a section needs a name of its own");
        // Elements of a map stay where they are when others are added, so this pointer holds.
        // Clearing m_bars keeps a "|" line from going on with a part of the section before.
        m_section = &m_sections[words[1]];
        m_bars = nullptr;
        m_inInstrument = false;
    }

    // "chords: C | G7", "harp: 1 2 3 2", or in effects "bell at 0.1 every 0.05: C5 E5".
    void StartPart(const Words& head, std::string_view text) {
        m_inInstrument = false;
        if (head.empty())
            Fail("an instrument's name belongs before the colon");
        if (head[0] == "chords" && head.size() == 1) {
            m_bars = &m_section->chords;
        } else {
            Part part;
            part.instrument = FindInstrument(head[0]);
            // After the name come pairs of word and value, allowed only outside sections, where no
            // chords give the time.
            for (size_t i = 1; i < head.size(); i += 2) {
                if (m_section != &m_effect || i + 1 == head.size() || (head[i] != "at" && head[i] != "every"))
                    Fail("\"" + head[i] + "\" isn't understood here");
                if (head[i] == "at")
                    part.start = ReadNumber(head[i + 1], seconds);
                else
                    part.every = ReadNumber(head[i + 1], {0.005f, 10});
            }
            // Adding a part may move the others, so m_bars is set anew right afterwards.
            m_section->parts.push_back(part);
            m_bars = &m_section->parts.back().bars;
        }
        AddBars(text);
    }

    void AddBars(std::string_view text) {
        if (!m_bars)
            Fail("there is no line to go on with");
        // Bars without words are dropped. PlaySection relies on it when it divides a bar's time by
        // the number of its words.
        for (const std::string& bar : Split(text, "|"))
            if (const Words words = Split(bar); !words.empty())
                m_bars->push_back({m_line, words});
    }

    void PlayEffect() {
        for (const Part& part : m_effect.parts) {
            // Each part starts with nothing ringing, or a "-" at its beginning would lengthen the
            // last notes of the part before.
            m_ringing = m_recipe.notes.size();
            double start = part.start;
            for (const Bar& bar : part.bars) {
                PlayBar(part, bar, start, part.every, {});
                // Bars follow one another without a gap: "bell at 0.1 every 0.05: C5 E5 | G5"
                // strikes at 0.1, 0.15 and 0.2.
                start += part.every * static_cast<double>(bar.words.size());
            }
        }
    }

    void PlaySong() {
        for (const std::string& name : m_song) {
            m_line = m_songLine;
            const auto section = m_sections.find(name);
            if (section == m_sections.end() || section->second.chords.empty())
                Fail("the song needs a section \"" + name + "\" with chords");
            PlaySection(section->second);
            // While playing, loop is the time at which the next section starts; after the last one
            // it is the length of the tune. Eight bars of 4 beats at 0.5 seconds add 16. A section
            // named twice is played twice.
            m_recipe.loop += m_beats * m_beatSeconds * static_cast<double>(section->second.chords.size());
        }
    }

    void PlaySection(const Section& section) {
        const std::vector<std::vector<Chord>> chords = ReadChords(section);
        const double barSeconds = m_beats * m_beatSeconds;
        for (const Part& part : section.parts) {
            // A short part is repeated to fill the section: 2 bars go four times into 8, while 3
            // are refused. The test for an empty part has to come first, as it prevents a division
            // by zero.
            if (part.bars.empty() || chords.size() % part.bars.size() != 0) {
                m_line = part.bars.empty() ? m_songLine : part.bars.back().line;
                Fail(std::to_string(part.bars.size()) + " bars don't fill the section's "
                     + std::to_string(chords.size()));
            }
            // Set once for the part and not for each bar, so a "-" at the start of a bar holds the
            // notes from the bar before.
            m_ringing = m_recipe.notes.size();
            for (size_t i = 0; i < chords.size(); ++i) {
                const Bar& bar = part.bars[i % part.bars.size()];
                const double step = barSeconds / static_cast<double>(bar.words.size());
                PlayBar(part, bar, m_recipe.loop + barSeconds * static_cast<double>(i), step, chords[i]);
            }
        }
    }

    std::vector<std::vector<Chord>> ReadChords(const Section& section) {
        std::vector<std::vector<Chord>> bars;
        for (const Bar& bar : section.chords) {
            m_line = bar.line;
            bars.emplace_back();
            for (const std::string& word : bar.words) {
                const std::optional<Chord> chord = Chord::Parse(word);
                if (!chord)
                    Fail("unknown chord \"" + word + "\"");
                bars.back().push_back(*chord);
            }
        }
        return bars;
    }

    void PlayBar(const Part& part, const Bar& bar, double start, double step, const std::vector<Chord>& chords) {
        m_line = bar.line;
        for (size_t i = 0; i < bar.words.size(); ++i) {
            const std::string& word = bar.words[i];
            // Spreads the bar's chords evenly over its words: with 2 chords, 4 words take 0, 0, 1,
            // 1 and 3 words take 0, 0, 1. Multiplying comes first because the division drops the
            // rest. Effects have no chords and get a null pointer.
            const Chord* chord = chords.empty() ? nullptr : &chords[i * chords.size() / bar.words.size()];
            if (word == "-")
                Hold(step);
            else if (word == ".")
                m_ringing = m_recipe.notes.size();
            else
                Strike(part.instrument, word, start + step * static_cast<double>(i), step, chord);
        }
    }

    void Hold(double step) {
        for (size_t i = m_ringing; i < m_recipe.notes.size(); ++i)
            m_recipe.notes[i].length += step;
    }

    // A word is one tone or several joined by "+"; "!" at its end plays louder, "?" softer.
    void Strike(size_t instrument, std::string word, double start, double length, const Chord* chord) {
        if (m_recipe.instruments[instrument].sources.empty())
            Fail("nothing sounds in \"" + m_recipe.instruments[instrument].name + "\"");
        // Set before the notes are added, so a following "-" lengthens all tones of this word
        // together.
        m_ringing = m_recipe.notes.size();
        const float force = word.ends_with('!') ? 1.3f : word.ends_with('?') ? 0.6f : 1;
        if (force != 1)
            word.pop_back();
        const Words tones = Split(word, "+");
        if (tones.empty())
            Fail("unknown note \"" + word + "\"");
        for (const std::string& tone : tones) {
            const float pitch = FindPitch(tone, m_recipe.instruments[instrument], chord);
            m_recipe.notes.push_back({instrument, pitch, force, start, length});
            // A strum of 0.02 starts three tones at 0, 0.02 and 0.04. Each keeps its full length,
            // so they also end one after another.
            start += m_recipe.instruments[instrument].strum;
        }
    }

    float FindPitch(const std::string& word, const Instrument& instrument, const Chord* chord) const {
        if (word == "x")
            return instrument.pitch;
        // Pitches by name work everywhere; "root", "fifth" and the steps 1 to 9 need a chord and
        // are unknown notes in an effect. A lone digit can't be mistaken for a pitch, which begins
        // with a letter.
        if (const std::optional<float> pitch = ParsePitch(word))
            return *pitch;
        const int low = static_cast<int>(instrument.low);
        if (chord && word == "root")
            return static_cast<float>(chord->Root(low));
        if (chord && word == "fifth")
            return static_cast<float>(chord->Fifth(low));
        if (chord && word.size() == 1 && word[0] >= '1' && word[0] <= '9')
            return static_cast<float>(chord->Step(word[0] - '0', low));
        Fail("unknown note \"" + word + "\"");
    }

    std::string m_file;
    int m_line = 0;
    Recipe m_recipe;
    bool m_inInstrument = false;
    Section m_effect;                       // what an effect plays stands in no section
    std::map<std::string, Section> m_sections;
    Section* m_section = &m_effect;
    std::vector<Bar>* m_bars = nullptr;     // where a line that starts with "|" goes on
    Words m_song;
    int m_songLine = 0;
    double m_beatSeconds = 0.5;
    double m_beats = 4;
    size_t m_ringing = 0;                   // the first of the notes that "-" makes longer
};
}

static std::ifstream Open(const std::filesystem::path& file) {
    std::ifstream text(file);
    if (!text)
        throw std::runtime_error(file.string() + ": can't be read");
    return text;
}

Recipe ReadRecipe(std::istream& text, const std::string& file, const std::vector<Instrument>& shared) {
    Recipe recipe = RecipeReader(file, shared).Read(text);
    // Tested here and not in the reader, because ReadInstruments uses the same reader for files
    // that may hold instruments alone.
    if (recipe.notes.empty())
        throw std::runtime_error(file + ": plays nothing");
    return recipe;
}

Recipe ReadRecipe(const std::filesystem::path& file, const std::vector<Instrument>& shared) {
    std::ifstream text = Open(file);
    return ReadRecipe(text, file.string(), shared);
}

std::vector<Instrument> ReadInstruments(const std::filesystem::path& file) {
    std::ifstream text = Open(file);
    return RecipeReader(file.string(), {}).Read(text).instruments;
}
