/*
 * Recognizes HEIF data and decodes its primary image with libheif into a QImage that is scaled to
 * fit the wanted size. `decodeHeif` checks the dimensions, takes its turn, decodes to interleaved
 * RGBA and then adds the Exif block and the colour space. An empty result stands for failure,
 * while missing Exif data or an unknown colour space leaves the picture usable. Each libheif
 * object has an owner that frees it on every way out.
 */
#include "Decoding.h"

#include <QColorSpace>
#include <QtEndian>

#include <memory>

#include <libheif/heif.h>

namespace mac {
namespace {

// Makes a deleter out of a C function. The function is part of the type, so the owner needn't
// store a pointer to it.
template <auto release>
struct Release {
    void operator()(auto* thing) const { release(thing); }
};
using Context = std::unique_ptr<heif_context, Release<heif_context_free>>;
using Handle = std::unique_ptr<heif_image_handle, Release<heif_image_handle_release>>;
using Pixels = std::unique_ptr<heif_image, Release<heif_image_release>>;
using Options = std::unique_ptr<heif_decoding_options, Release<heif_decoding_options_free>>;
using Profile = std::unique_ptr<heif_color_profile_nclx, Release<heif_nclx_color_profile_free>>;

// An embedded ICC profile goes first. Without a readable one, the named colours count, but only P3
// primaries are translated; otherwise the colour space stays invalid.
QColorSpace colorSpace(const heif_image_handle* handle) {
    if (const auto size = heif_image_handle_get_raw_color_profile_size(handle)) {
        QByteArray profile(qsizetype(size), '\0');
        if (heif_image_handle_get_raw_color_profile(handle, profile.data()).code == heif_error_Ok)
            return QColorSpace::fromIccProfile(profile);
    }
    heif_color_profile_nclx* named = nullptr;
    if (heif_image_handle_get_nclx_color_profile(handle, &named).code != heif_error_Ok) return {};
    const Profile profile(named);
    if (profile->color_primaries != heif_color_primaries_SMPTE_EG_432_1) return {};
    return {QColorSpace::Primaries::DciP3D65, QColorSpace::TransferFunction::SRgb};
}

/// Exiv2 finds it in some HEICs only.
QByteArray exif(const heif_image_handle* handle) {
    heif_item_id block = 0;
    if (heif_image_handle_get_list_of_metadata_block_IDs(handle, "Exif", &block, 1) != 1) return {};
    QByteArray bytes(qsizetype(heif_image_handle_get_metadata_size(handle, block)), '\0');
    if (heif_image_handle_get_metadata(handle, block, bytes.data()).code) return {};
    constexpr int offsetSize = 4; // it begins with the place of the TIFF header behind it
    if (bytes.size() < offsetSize) return {};
    // If the four bytes hold 6, as with "Exif" and two zeros before the header, 4 + 6 = 10 bytes
    // are dropped. A place beyond the end gives an empty array.
    return bytes.mid(offsetSize + qsizetype(qFromBigEndian<quint32>(bytes.constData())));
}

} // namespace

bool isHeif(std::span<const std::byte> data) {
    const auto kind = heif_check_filetype(reinterpret_cast<const std::uint8_t*>(data.data()),
                                          int(std::min(data.size(), std::size_t{64})));
    return kind == heif_filetype_yes_supported || kind == heif_filetype_maybe;
}

DecodedPicture decodeHeif(std::span<const std::byte> data, int maxPixels) {
    const Context context(heif_context_alloc());
    // The context reads from the caller's bytes without a copy, so they must stay in place until
    // it is freed at the end of this function.
    if (heif_context_read_from_memory_without_copy(context.get(), data.data(), data.size(), nullptr).code) return {};
    heif_image_handle* found = nullptr;
    if (heif_context_get_primary_image_handle(context.get(), &found).code) return {};
    const Handle handle(found);
    const std::int64_t width = heif_image_handle_get_width(found), height = heif_image_handle_get_height(found);
    // Checked before decoding, at four bytes a pixel: 4000 by 3000 would take 48,000,000 bytes.
    if (width <= 0 || height <= 0 || width * height * 4 > mostPictureBytes) return {};

    // Held until the function returns, so the scaling belongs to the turn as well.
    const auto turn = takeTurn(QSize(int(width), int(height)));
    const Options options(heif_decoding_options_alloc());
    options->convert_hdr_to_8bit = true;
    heif_image* decoded = nullptr;
    if (heif_decode_image(found, &decoded, heif_colorspace_RGB, heif_chroma_interleaved_RGBA, options.get()).code)
        return {};
    const Pixels pixels(decoded);
    int stride = 0;
    const std::uint8_t* plane = heif_image_get_plane_readonly(decoded, heif_channel_interleaved, &stride);
    if (!plane) return {};
    const bool hasAlpha = heif_image_handle_has_alpha_channel(found);
    // Wraps the decoder's memory without copying it. Rows may be padded, hence the stride. Without
    // alpha, the fourth byte is ignored.
    const QImage whole(plane, heif_image_get_primary_width(decoded), heif_image_get_primary_height(decoded), stride,
                       hasAlpha ? QImage::Format_RGBA8888 : QImage::Format_RGBX8888);
    // A copy in any case: the pixels go with the decoder's picture.
    DecodedPicture result{
        whole.scaled(fittingSize(whole.size(), maxPixels), Qt::IgnoreAspectRatio, Qt::SmoothTransformation)
            .convertToFormat(QImage::Format_ARGB32_Premultiplied),
        heif_image_handle_get_ispe_width(found), heif_image_handle_get_ispe_height(found), exif(found)};
    // Only labels the pixels with their colour space; their values stay as decoded.
    result.image.setColorSpace(colorSpace(found));
    return result;
}

} // namespace mac
