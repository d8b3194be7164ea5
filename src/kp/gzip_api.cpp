/*
 * Packs and unpacks gzip data in memory with zlib. Both directions prepare a stream over the
 * caller's bytes, let a `StreamEnd` free zlib's state on every way out, and cut the output to the
 * length really written. Compression needs one call because its largest output is known
 * beforehand, while decompression enlarges its buffer until the stream ends or passes the limit.
 */
#include "kp/gzip_api.h"

#define ZLIB_CONST
#include <zlib.h>

#include "engine/engine.h"

namespace Kp {
namespace {

// Adding 16 to the window bits makes zlib write and expect a gzip header and trailer instead of
// its own.
constexpr int kGzipWindow = MAX_WBITS + 16;
constexpr int kMemoryLevel = 8;

using StreamEnd = std::unique_ptr<z_stream, int (*)(z_stream*)>;

// The stream points into `input` without copying it, so those bytes must outlive it. The size
// check also keeps the length within `uInt`.
z_stream StreamOver(std::string_view input) {
    if (input.size() > GZipApi::kMaxOutput) throw DataError("the gzip data is too large");
    z_stream stream{};
    stream.next_in = reinterpret_cast<const Bytef*>(input.data());
    stream.avail_in = static_cast<uInt>(input.size());
    return stream;
}

// Resizing may move the buffer, so the write position is worked out anew from `total_out`, the
// bytes already written.
void GrowOutput(z_stream& stream, Bytes& output, std::size_t size) {
    output.resize(size);
    stream.next_out = reinterpret_cast<Bytef*>(output.data()) + stream.total_out;
    stream.avail_out = static_cast<uInt>(size - stream.total_out);
}

}  // namespace

Bytes GZipApi::Compress(std::string_view bytes) {
    auto stream = StreamOver(bytes);
    if (deflateInit2(&stream, Z_DEFAULT_COMPRESSION, Z_DEFLATED, kGzipWindow, kMemoryLevel, Z_DEFAULT_STRATEGY) != Z_OK)
        throw std::bad_alloc();
    const StreamEnd end(&stream, deflateEnd);
    Bytes output;
    // `deflateBound` gives room for the worst case, so a single `Z_FINISH` call can complete the
    // stream.
    GrowOutput(stream, output, deflateBound(&stream, bytes.size()));
    if (deflate(&stream, Z_FINISH) != Z_STREAM_END) throw DataError("the data cannot be compressed");
    output.resize(stream.total_out);
    return output;
}

Bytes GZipApi::Decompress(std::string_view bytes, std::size_t limit) {
    auto stream = StreamOver(bytes);
    if (inflateInit2(&stream, kGzipWindow) != Z_OK) throw std::bad_alloc();
    const StreamEnd end(&stream, inflateEnd);
    Bytes output;
    for (std::size_t size = bytes.size() * 8 + 1024;; size *= 2) {
        // The one byte beyond the limit tells output that just fits from output that is too long.
        // For 100 bytes of input the buffer has 1,824 bytes, then 3,648, and so on up to that cap.
        GrowOutput(stream, output, std::min(size, limit + 1));
        const int status = inflate(&stream, Z_NO_FLUSH);
        if (stream.total_out > limit) throw DataError("the gzip stream inflates beyond the limit");
        if (status == Z_STREAM_END) break;
        // Room left over without the end of the stream means that the input ran out early. Only a
        // full buffer is a reason to go round again.
        if (status != Z_OK || stream.avail_out != 0) throw DataError("the gzip stream is damaged");
    }
    output.resize(stream.total_out);
    return output;
}

std::string GZipApi::ConvertByteArrayToString(std::string_view data) {
    std::string dump;
    for (std::size_t i = 0; i < data.size(); ++i) {
        // Each row begins with its line break, so a dump that is not empty starts with one.
        if (i % 16 == 0) dump += '\n';
        dump += "0x" + ToHex(data.substr(i, 1)) + ", ";
    }
    return dump;
}

}  // namespace Kp
