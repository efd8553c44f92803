/*
 * Packs and unpacks gzip in memory with zlib. Gzip fills one buffer that is large enough from the
 * start; Gunzip unpacks block by block, because the size is not known beforehand, and checks the
 * limit before it keeps a block.
 */
#include "engine/files/Packing.h"

#include <stdexcept>
#include <zlib.h>

namespace Purrfold {

namespace {

// 15 is zlib's largest window, and adding 16 asks for the gzip wrapping instead of zlib's own.
constexpr int GzipFormat = 15 + 16;

struct Stream : z_stream {
    explicit Stream(std::string_view data)
        : z_stream{} {
        // The data is not copied, so it must outlive the stream. The const_cast is there for
        // zlib's field type; the input is only read.
        next_in = reinterpret_cast<Bytef*>(const_cast<char*>(data.data()));
        avail_in = uInt(data.size());
    }
    void WriteTo(std::string& block) {
        next_out = reinterpret_cast<Bytef*>(block.data());
        avail_out = uInt(block.size());
    }
};

} // namespace

std::string Gzip(std::string_view data) {
    Stream stream(data);
    if (deflateInit2(&stream, Z_DEFAULT_COMPRESSION, Z_DEFLATED, GzipFormat, 8, Z_DEFAULT_STRATEGY) != Z_OK)
        throw std::runtime_error("[Gzip] out of memory");
    // deflateBound gives the most that can come out, so a single deflate call finishes the job;
    // `total_out` is the true length.
    std::string packed(deflateBound(&stream, data.size()), '\0');
    stream.WriteTo(packed);
    deflate(&stream, Z_FINISH);
    packed.resize(stream.total_out);
    deflateEnd(&stream);
    return packed;
}

Result<std::string> Gunzip(std::string_view data, UnpackLimit limit) {
    Stream stream(data);
    if (inflateInit2(&stream, GzipFormat) != Z_OK) return Failure{"no memory to unpack gzip"};
    const std::unique_ptr<Stream, void (*)(Stream*)> end(&stream, [](Stream* s) { inflateEnd(s); });
    std::string text;
    std::string block(65536, '\0');
    for (;;) {
        stream.WriteTo(block);
        const int state = inflate(&stream, Z_NO_FLUSH);
        const std::size_t got = block.size() - stream.avail_out;
        // The text never outgrows the limit, so the subtraction cannot wrap. With a limit of
        // 100000 and 65536 bytes kept, a further 40000 exceed the 34464 left and fail.
        if (got > limit.bytes - text.size()) return Failure{"the gzip data unpacks to more than is allowed"};
        text.append(block, 0, got);
        if (state == Z_STREAM_END) {
            if (stream.avail_in == 0) return text;
            // The reset leaves the place in the input as it is, so the next turn reads the next
            // part; the limit counts all parts together.
            inflateReset(&stream); // gzip files may be joined end to end
        } else if (state != Z_OK) {
            return Failure{state == Z_BUF_ERROR ? "the gzip data ends too early"
                                                : "this is no sound gzip data"};
        }
    }
}

} // namespace Purrfold
