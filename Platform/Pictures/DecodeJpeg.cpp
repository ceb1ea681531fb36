#include "Decoding.h"

#include <QColorSpace>

#include <algorithm>
#include <csetjmp>
#include <cstdio>
#include <cstdlib>
#include <memory>

#include <jpeglib.h>

#include <jerror.h>

namespace mac {
namespace {

/// libjpeg reports a file that breaks off as a warning only, and fills the rest with gray.
struct JpegErrors : jpeg_error_mgr {
    std::jmp_buf giveUp;

    JpegErrors() {
        jpeg_std_error(this);
        error_exit = [](j_common_ptr file) { std::longjmp(static_cast<JpegErrors*>(file->err)->giveUp, 1); };
        emit_message = [](j_common_ptr file, int) {
            if (file->err->msg_code == JWRN_HIT_MARKER) file->err->error_exit(file);
        };
        output_message = [](j_common_ptr) {};
    }
};

/// A file that builds up its picture in many passes takes time for each. Real ones have about ten; an evil one of a few
/// megabytes could go on for hours.
struct JpegPasses : jpeg_progress_mgr {
    JpegPasses() : jpeg_progress_mgr{} {
        progress_monitor = [](j_common_ptr file) {
            constexpr int most = 200;
            if (reinterpret_cast<j_decompress_ptr>(file)->input_scan_number > most) file->err->error_exit(file);
        };
    }
};

struct JpegFile : jpeg_decompress_struct {
    JpegErrors errors;
    JpegPasses passes;
    std::unique_lock<std::mutex> turn;

    JpegFile() {
        err = &errors;
        jpeg_create_decompress(this);
        progress = &passes;
        mem->max_memory_to_use = long(mostPictureBytes);
    }
    ~JpegFile() { jpeg_destroy_decompress(this); }
};

/// Leaving out detail while decoding costs a tenth of decoding it all. But it blurs: twice the size is decoded, at
/// least.
void chooseScale(JpegFile& file, int maxPixels) {
    const unsigned longer = std::max(file.image_width, file.image_height);
    file.scale_denom = 8;
    file.scale_num = 8;
    while (maxPixels > 0 && file.scale_num > 1 && longer * (file.scale_num / 2) >= unsigned(maxPixels) * 16)
        file.scale_num /= 2;
}

/// Printers' pictures. Those with Adobe's mark, which is nearly all of them, store how much ink is left out.
void mixInks(QImage& image, bool isInverted) {
    for (int row = 0; row < image.height(); ++row) {
        auto* pixels = reinterpret_cast<QRgb*>(image.scanLine(row));
        for (int column = 0; column < image.width(); ++column) {
            const auto* inks = reinterpret_cast<const std::uint8_t*>(pixels + column);
            const auto light = [&](int ink) { return isInverted ? inks[ink] : 255 - inks[ink]; };
            pixels[column] = qRgb(light(0) * light(3) / 255, light(1) * light(3) / 255, light(2) * light(3) / 255);
        }
    }
}

/// Nothing here may need a destructor: an error leaves it by a jump.
bool readPixels(JpegFile& file, std::span<const std::byte> data, int maxPixels, DecodedPicture& decoded,
                QByteArray& profile) {
    if (setjmp(file.errors.giveUp)) return false;
    jpeg_mem_src(&file, reinterpret_cast<const unsigned char*>(data.data()), data.size());
    jpeg_save_markers(&file, JPEG_APP0 + 2, 0xFFFF); // the colour profile
    jpeg_read_header(&file, TRUE);
    decoded.storedWidth = int(file.image_width);
    decoded.storedHeight = int(file.image_height);
    const bool hasInks = file.num_components == 4;
    file.out_color_space = hasInks ? JCS_CMYK : JCS_EXT_BGRX;
    chooseScale(file, maxPixels);
    jpeg_calc_output_dimensions(&file);
    if (jpeg_has_multiple_scans(&file)) // all of it is kept until the last one
        file.turn = takeTurn(QSize(int(file.image_width), int(file.image_height)));
    if (std::int64_t(file.output_width) * file.output_height * 4 > mostPictureBytes) return false;

    JOCTET* bytes = nullptr;
    unsigned count = 0;
    if (!hasInks && jpeg_read_icc_profile(&file, &bytes, &count)) {
        profile = QByteArray(reinterpret_cast<const char*>(bytes), count);
        std::free(bytes);
    }
    jpeg_start_decompress(&file);
    decoded.image = QImage(int(file.output_width), int(file.output_height), QImage::Format_RGB32);
    if (decoded.image.isNull()) return false;
    while (file.output_scanline < file.output_height) {
        JSAMPROW row = decoded.image.scanLine(int(file.output_scanline));
        jpeg_read_scanlines(&file, &row, 1);
    }
    if (hasInks) mixInks(decoded.image, file.saw_Adobe_marker);
    return true;
}

} // namespace

bool isJpeg(std::span<const std::byte> data) {
    return data.size() > 3 && data[0] == std::byte{0xFF} && data[1] == std::byte{0xD8} && data[2] == std::byte{0xFF};
}

DecodedPicture decodeJpeg(std::span<const std::byte> data, int maxPixels) {
    const auto file = std::make_unique<JpegFile>();
    DecodedPicture decoded;
    QByteArray profile;
    if (!readPixels(*file, data, maxPixels, decoded, profile)) return {};
    if (!profile.isEmpty()) decoded.image.setColorSpace(QColorSpace::fromIccProfile(profile));
    return decoded;
}

} // namespace mac
