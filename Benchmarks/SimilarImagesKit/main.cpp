/*
 * Times four stages of the search for similar photos on invented input and prints the figures for
 * the reader to judge: no limit is tested here. Matching and the cache come first, on 50,000
 * made-up records, then real pictures are encoded as JPEG and HEIC and analysed. Each measurement
 * builds its input before the clock starts and keeps its own state, so their order doesn't matter.
 * They share the clock in timeOf, and the two with real pictures share inventPhoto.
 */
#include "Support/Measuring.h"

#include <SimilarImagesKit/ImageAnalyzer.h>
#include <SimilarImagesKit/ImageMatcher.h>
#include <SimilarImagesKit/SimilarImageCache.h>

#include <Data/CaseNames.h>
#include <Pictures/PictureFile.h>
#include <Tasks/Workers.h>

#include <QImage>
#include <QPainter>

#include <algorithm>
#include <atomic>
#include <chrono>
#include <cstdio>
#include <cstring>
#include <ctime>
#include <filesystem>
#include <memory>
#include <random>
#include <ranges>
#include <string>
#include <vector>

#include <libheif/heif.h>

// Measures how quickly photos are analysed and compared. Four workers must analyse 40 JPEGs of 12 megapixels a second,
// a HEIC may take a fifth longer than its decoder alone, and 50,000 photos must be compared within 10 seconds.
namespace norvale {
namespace {

// 12 million pixels, the size that the printed lines name. Change both together.
constexpr int width = 4000, height = 3000;

/// In seconds. On a busy machine the processor's own time says more.
struct Time {
    double real = 0, processor = 0;
};

// The processor's time is that of the whole process, summed over its threads: four workers that
// are busy for one second give about 4 s of it against 1 s of real time.
Time timeOf(auto work) {
    const auto start = std::chrono::steady_clock::now();
    const std::clock_t processorStart = std::clock();
    work();
    return {std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count(),
            double(std::clock() - processorStart) / CLOCKS_PER_SEC};
}

/// Soft shapes with grain, which take as long to decode as a photograph.
QImage inventPhoto(int seed) {
    // Four bytes a pixel, which lets the loop below treat a row as an array of QRgb.
    QImage photo(width, height, QImage::Format_RGB32);
    // The generator starts from the seed, so different seeds give different pictures while a
    // repeated run works on the same ones.
    std::mt19937 random(seed);
    photo.fill(QColor(int(random() % 256), 120, 160));
    QPainter painter(&photo);
    for (int i = 0; i < 60; ++i) {
        painter.setBrush(QColor::fromHsv(int(random() % 360), int(random() % 200), 60 + int(random() % 190), 190));
        painter.drawEllipse(int(random() % width), int(random() % height), int(random() % 1500), int(random() % 1500));
    }
    // Painting must be over before the pixels are changed directly below.
    painter.end();
    for (int row = 0; row < height; ++row)
        for (auto* pixels = reinterpret_cast<QRgb*>(photo.scanLine(row)); int column : std::views::iota(0, width)) {
            // From -8 to 7. One value serves all three channels of a pixel, so the grain changes
            // its lightness rather than its colour.
            const int grain = int(random() & 15) - 8;
            // Without the clamp a channel of 250 with a grain of 7 would be 257, which doesn't fit
            // in its byte.
            const auto light = [&](int value) { return std::clamp(value + grain, 0, 255); };
            pixels[column] =
                qRgb(light(qRed(pixels[column])), light(qGreen(pixels[column])), light(qBlue(pixels[column])));
        }
    return photo;
}

// A view, not a copy: the text must outlive it and stay unchanged meanwhile.
std::span<const std::byte> bytesOf(const std::string& text) { return std::as_bytes(std::span(text)); }

void measureJpegs() {
    // With eight different photos, each is used 25 times in a run.
    constexpr int photoCount = 200;
    std::vector<std::string> photos;
    // Drawing and encoding are slow and happen here, outside the timed part.
    for (int seed = 0; seed < 8; ++seed)
        photos.push_back(mac::Picture::fromImage(inventPhoto(seed)).jpeg(90));
    ImageAnalyzer analyzer;
    // Runs one kind of work over all the photos and prints its rate. Both kinds go through the
    // same loop, so their figures can be set side by side.
    const auto run = [&](const char* what, auto look) {
        // The workers draw numbers from this counter, so each photo is handled once and a fast
        // worker simply takes more of them. At the end each worker draws one number past the last
        // and stops.
        std::atomic<int> next = 0;
        const Time time = timeOf([&] {
            mac::parallel(4, [&](int) {
                for (int photo; (photo = next++) < photoCount;)
                    look(bytesOf(photos[std::size_t(photo) % photos.size()]));
            });
        });
        // The rate comes from real time, the cost of one photo from processor time: 4 s of it for
        // 200 photos are 20 ms each.
        std::printf("JPEGs of 12 megapixels, %s by 4 workers: %.0f a second, %.0f ms of processor time each\n", what,
                    photoCount / time.real, time.processor / photoCount * 1e3);
    };
    run("read", [](auto bytes) { mac::PictureFile::read(bytes, mac::Eyes::bestPixels); });
    run("analysed", [&](auto bytes) { analyzer.analyze(bytes); });
}

// Encodes the picture in memory. The answer is empty if libheif has no HEVC encoder at hand.
std::string heicOf(const QImage& photo) {
    auto* context = heif_context_alloc();
    heif_encoder* encoder = nullptr;
    if (heif_context_get_encoder_for_format(context, heif_compression_HEVC, &encoder).code) return {};
    heif_encoder_set_lossy_quality(encoder, 60);
    // Encoding is only preparation, so speed matters more here than a small file.
    heif_encoder_set_parameter(encoder, "preset", "ultrafast");
    heif_image* image = nullptr;
    heif_image_create(photo.width(), photo.height(), heif_colorspace_RGB, heif_chroma_interleaved_RGB, &image);
    heif_image_add_plane(image, heif_channel_interleaved, photo.width(), photo.height(), 24);
    // libheif chooses how many bytes a row takes and may pad it beyond the 12,000 that 4000 pixels
    // need. Hence the copy row by row, with each side's own row start.
    int stride = 0;
    auto* plane = heif_image_get_plane(image, heif_channel_interleaved, &stride);
    // Three bytes a pixel in the order red, green, blue, as the interleaved plane expects. The
    // invented photo has four.
    const QImage plain = photo.convertToFormat(QImage::Format_RGB888);
    for (int row = 0; row < photo.height(); ++row)
        std::memcpy(plane + std::ptrdiff_t(row) * stride, plain.constScanLine(row), std::size_t(photo.width()) * 3);
    heif_context_encode_image(context, image, encoder, nullptr, nullptr);
    std::string bytes;
    // libheif calls this C function with the finished file. It can't capture anything, so the
    // string arrives through the last argument, which heif_context_write passes on.
    heif_writer writer{1, [](heif_context*, const void* data, std::size_t size, void* into) {
                           static_cast<std::string*>(into)->assign(static_cast<const char*>(data), size);
                           return heif_error{heif_error_Ok, heif_suberror_Unspecified, ""};
                       }};
    heif_context_write(context, &writer, &bytes);
    heif_image_release(image);
    heif_encoder_release(encoder);
    heif_context_free(context);
    return bytes;
}

// The yardstick for the analysis: decodes the primary image and drops it.
void decodeOnly(const std::string& file) {
    auto* context = heif_context_alloc();
    // The context reads straight from the string, which must therefore live until the context is
    // freed.
    heif_context_read_from_memory_without_copy(context, file.data(), file.size(), nullptr);
    heif_image_handle* handle = nullptr;
    heif_context_get_primary_image_handle(context, &handle);
    heif_image* image = nullptr;
    // Undefined colour space and chroma let libheif keep the format that the decoder delivers, so
    // no conversion to RGB is counted.
    heif_decode_image(handle, &image, heif_colorspace_undefined, heif_chroma_undefined, nullptr);
    heif_image_release(image);
    heif_image_handle_release(handle);
    heif_context_free(context);
}

void measureHeic() {
    const std::string file = heicOf(inventPhoto(1));
    ImageAnalyzer analyzer;
    // An untimed first pass, so that work done only once doesn't burden the first round.
    analyzer.analyze(bytesOf(file));
    std::vector<double> decoderTimes, wholeTimes;
    // The two take turns, so a change in the machine's load touches both, and the medians drop
    // single outliers.
    for (int round = 0; round < 7; ++round) {
        decoderTimes.push_back(timeOf([&] { decodeOnly(file); }).processor);
        wholeTimes.push_back(timeOf([&] { analyzer.analyze(bytesOf(file)); }).processor);
    }
    // Both are medians of seven, so a round's two times needn't come from the same round.
    const double decoder = median(decoderTimes), whole = median(wholeTimes);
    // The last figure is what the analysis adds: 120 ms against 100 ms for the decoder gives +20%,
    // the fifth that is allowed.
    std::printf("a HEIC of 12 megapixels (%.1f MB): %.0f ms of processor time, its decoder alone %.0f ms: %+.0f%%\n",
                double(file.size()) / 1e6, whole * 1e3, decoder * 1e3, (whole / decoder - 1) * 100);
}

void measureMatching() {
    // Four shots of each scene make 12,500 scenes.
    constexpr int photoCount = 50'000, shotsOfOne = 4;
    std::vector<ImageAnalysis> photos(photoCount);
    std::mt19937 random(1);
    std::normal_distribution<float> usual;
    std::array<float, ImageAnalysis::printLength> scene{}, shot{};
    for (int photo = 0; photo < photoCount; ++photo) {
        // A new scene every fourth photo. The three photos after it reuse the scene, so similar
        // photos stand next to each other.
        if (photo % shotsOfOne == 0) std::ranges::generate(scene, [&] { return usual(random); });
        // Noise with a fifth of the scene's spread. Two shots of one scene then have a cosine of
        // about 1 / (1 + 0.04) = 0.96, while unrelated scenes lie near 0.
        std::ranges::transform(scene, shot.begin(), [&](float value) { return value + usual(random) * 0.2F; });
        photos[std::size_t(photo)].print = *quantizedPrint(shot);
        // Capture times rise by one from photo to photo, so the shots of a scene are also
        // neighbours in time.
        photos[std::size_t(photo)].captureTime = photo;
    }
    // Declared outside the timed work because the grouping below reads the result.
    std::optional<std::vector<ImagePair>> pairs;
    const Time matching = timeOf([&] { pairs = ImageMatcher::match(photos); });
    std::size_t groupCount = 0;
    const Time grouping = timeOf([&] {
        // The time covers every level, but the count is overwritten each time, so the printed one
        // belongs to the last level.
        for (const SimilarityLevel level : mac::allCases<SimilarityLevel>)
            groupCount = ImageMatcher::groups(*pairs, level).size();
    });
    std::printf(
        "%d photos: compared in %.2f s (%.1f s of processor time), %zu pairs; %zu groups, all levels in %.2f s\n",
        photoCount, matching.real, matching.processor, pairs->size(), groupCount, grouping.real);
}

void measureCache() {
    constexpr int photoCount = 50'000;
    const auto path = std::filesystem::temp_directory_path() / "norvale-benchmark-photos.plist";
    std::vector<AnalyzedFile> photos(photoCount);
    // Only path and date are filled in, and the paths differ by number, so there are 50,000
    // separate entries.
    for (int number = 0; number < photoCount; ++number)
        photos[std::size_t(number)].file = {.path =
                                                "/Users/ann/Pictures/Holiday/IMG_" + std::to_string(number) + ".jpg",
                                            .modificationDate = mac::now()};
    SimilarImageCache cache;
    // Filling the cache isn't timed, only saving it.
    cache.update("/", {}, photos);
    const Time saving = timeOf([&] { cache.save(path); });
    bool isKnown = false;
    // Loading includes one lookup, that of the last photo, which shows that the saved file can be
    // read again. The loaded cache is a temporary, so the pointer is only compared and not kept.
    const Time loading =
        timeOf([&] { isKnown = SimilarImageCache::load(path).analysis(photos.back().file) != nullptr; });
    std::printf("%d analyses: saved in %.2f s (%.1f s of processor time, %.0f MB), %s in %.2f s\n", photoCount,
                saving.real, saving.processor, double(std::filesystem::file_size(path)) / 1e6,
                isKnown ? "loaded" : "NOT loaded", loading.real);
    // Only now, since the line above still asks for the file's size.
    std::filesystem::remove(path);
}

} // namespace
} // namespace norvale

int main() {
    norvale::measureMatching();
    norvale::measureCache();
    norvale::measureJpegs();
    norvale::measureHeic();
}
