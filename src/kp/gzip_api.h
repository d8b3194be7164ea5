#pragma once

#include "kp/crypt.h"

namespace Kp {

class GZipApi {
public:
    static constexpr std::size_t kMaxOutput = std::size_t{128} << 20;

    static engine::Bytes Compress(std::string_view bytes);
    /// Ignores what follows the stream. Throws `DataError` when it is damaged, cut off or longer than `limit`.
    static engine::Bytes Decompress(std::string_view bytes, std::size_t limit = kMaxOutput);
    /// A hexadecimal dump, 16 bytes a line.
    static std::string ConvertByteArrayToString(std::string_view data);
};

}  // namespace Kp
