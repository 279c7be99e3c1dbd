/*
 * Encodes a sound as Ogg Vorbis in memory and writes the file at the end, so a failure in encoding
 * leaves no half file. Samples go through the encoder in pieces, which come out as blocks, then
 * packets, then pages.
 */
#include "Sound.h"
#include <memory>
#include <vorbis/vorbisenc.h>

constexpr float kQuality = 0.35f;   // of -0.1 to 1; quiet tunes on a phone's loudspeaker need no more
constexpr int kPiece = 4096;

namespace {
// Frees what the library put into a state before the state itself goes. The holders in WriteOgg
// are destroyed in reverse order, so the block goes before the encoder state, and that before the
// info it was set up with.
template <auto Clear>
struct Ends {
    template <class State>
    void operator()(State* state) const {
        Clear(state);
        delete state;
    }
};
template <class State, auto Clear>
using Held = std::unique_ptr<State, Ends<Clear>>;
}

static void Append(std::string& bytes, const ogg_page& page) {
    bytes.append(reinterpret_cast<char*>(page.header), static_cast<size_t>(page.header_len));
    bytes.append(reinterpret_cast<char*>(page.body), static_cast<size_t>(page.body_len));
}

void WriteOgg(const Sound& sound, const std::filesystem::path& file) {
    const Held<vorbis_info, vorbis_info_clear> info(new vorbis_info);
    vorbis_info_init(info.get());
    if (vorbis_encode_init_vbr(info.get(), sound.channels, sound.rate, kQuality) != 0)
        throw std::runtime_error(file.string() + ": can't be made an Ogg");
    const Held<vorbis_comment, vorbis_comment_clear> comment(new vorbis_comment);
    vorbis_comment_init(comment.get());
    const Held<vorbis_dsp_state, vorbis_dsp_clear> state(new vorbis_dsp_state);
    vorbis_analysis_init(state.get(), info.get());
    const Held<vorbis_block, vorbis_block_clear> block(new vorbis_block);
    vorbis_block_init(state.get(), block.get());
    const Held<ogg_stream_state, ogg_stream_clear> stream(new ogg_stream_state);
    ogg_stream_init(stream.get(), 1);

    std::string bytes;
    ogg_page page;
    ogg_packet heads[3];
    vorbis_analysis_headerout(state.get(), comment.get(), &heads[0], &heads[1], &heads[2]);
    for (ogg_packet& head : heads)
        ogg_stream_packetin(stream.get(), &head);
    // Flushing closes the page after the headers, because Vorbis wants the sound to begin on a
    // fresh one.
    while (ogg_stream_flush(stream.get(), &page))
        Append(bytes, page);

    const int frames = static_cast<int>(sound.samples.size()) / sound.channels;
    // The encoder is told of the end exactly once. 8192 frames take two full pieces and an empty
    // third; 5000 take 4096 and 904, and the short piece is followed by the end at once.
    for (int from = 0; from <= frames; from += kPiece) {
        // An empty piece ends it.
        const int count = std::min(kPiece, frames - from);
        float** buffer = vorbis_analysis_buffer(state.get(), kPiece);
        // Samples lie interleaved: in stereo, i = 5 is frame 2 of channel 1.
        for (int i = 0; i < count * sound.channels; ++i)
            buffer[i % sound.channels][i / sound.channels] = sound.samples[static_cast<size_t>(from * sound.channels + i)];
        vorbis_analysis_wrote(state.get(), count);
        if (count > 0 && count < kPiece)
            vorbis_analysis_wrote(state.get(), 0);
        ogg_packet packet;
        while (vorbis_analysis_blockout(state.get(), block.get()) == 1) {
            vorbis_analysis(block.get(), nullptr);
            vorbis_bitrate_addblock(block.get());
            while (vorbis_bitrate_flushpacket(state.get(), &packet)) {
                ogg_stream_packetin(stream.get(), &packet);
                while (ogg_stream_pageout(stream.get(), &page))
                    Append(bytes, page);
            }
        }
    }
    WriteWhole(bytes, file);
}
