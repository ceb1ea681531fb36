/*
 * Turns the bytes of one photo file into an ImageAnalysis: the picture is decoded and looked at,
 * and its print, labels, faces and date become small numbers that can be compared without the
 * file. The free functions convert one part each and hold no state. What threads share is the list
 * of idle Eyes; its mutex is held only while one is taken or put back, so pictures are looked at
 * in parallel. Without a readable picture or a usable print the result is empty, and the digest
 * isn't computed at all.
 */
#include "ImageAnalyzer.h"

#include <FileScanKit/Sha256.h>
#include <Pictures/PictureFile.h>
#include <Services/ProgramMemory.h>
#include <Text/Characters.h>

#include <algorithm>
#include <charconv>
#include <chrono>
#include <cmath>
#include <numeric>
#include <ranges>

namespace norvale {
namespace {

constexpr std::string_view documentLabels[] = {"document", "screenshot", "receipt", "printed_page", "handwriting"};

std::optional<float> meanQuality(const std::vector<mac::Sight::Face>& faces) {
    if (faces.empty()) return {};
    // A double holds the sum exactly, whichever face comes first.
    const double sum = std::accumulate(faces.begin(), faces.end(), 0.0,
                                       [](double quality, const auto& face) { return quality + face.quality; });
    return float(sum / double(faces.size()));
}

bool isDigits(std::string_view text) {
    // An empty text must be refused by itself, as all_of is true for it.
    return !text.empty() && std::ranges::all_of(text, [](char letter) { return letter >= '0' && letter <= '9'; });
}

} // namespace

// Reads the date by position and counts days from 1970. "2024:05:01 10:20:30" with "25" gives
// 19844 days and 37230 seconds, together 1714558830.25.
std::optional<double> captureTime(std::string_view taken, std::string_view fraction) {
    constexpr std::string_view form = "0000:00:00 00:00:00";
    if (taken.size() != form.size()) return {};
    std::array<int, 6> parts{}; // year, month, day, hour, minute, second
    for (std::size_t part = 0, place = 0; part < parts.size(); ++part) {
        const std::size_t length = part == 0 ? 4 : 2;
        const auto digits = taken.substr(place, length);
        if (!isDigits(digits)) return {};
        std::from_chars(digits.begin(), digits.end(), parts[part]);
        place += length;
        // Behind the last part the place is 19, the length of the form, so no separator is looked
        // for there.
        if (place < form.size() && taken[place] != form[place]) return {};
        ++place;
    }
    const auto [year, month, day, hour, minute, second] = parts;
    const std::chrono::year_month_day date{std::chrono::year(year), std::chrono::month(unsigned(month)),
                                           std::chrono::day(unsigned(day))};
    // This has to come before the conversion to days, which needs a real date: 30 February ends
    // here. The calendar of chrono knows a year 0, hence the test of its own.
    if (!date.ok() || year == 0 || hour > 23 || minute > 59 || second > 59) return {};

    const auto days = std::chrono::sys_days(date).time_since_epoch().count();
    const double whole = double(days) * 86'400 + hour * 3'600 + minute * 60 + second;
    double part = 0;
    // A missing or odd fraction counts as 0 and doesn't spoil the date. Putting "0." in front
    // keeps leading zeros in their place: "05" is 0.05.
    if (const auto digits = mac::trimmed(fraction, mac::Blanks::spaces); isDigits(digits)) {
        const std::string text = "0." + digits;
        std::from_chars(text.data(), text.data() + text.size(), part);
    }
    return whole + part;
}

bool looksLikeDocument(const std::map<std::string, float>& labels) {
    const auto sureness = [&](std::string_view label) {
        const auto found = labels.find(std::string(label));
        return found == labels.end() ? 0.0F : found->second;
    };
    const float surest = std::ranges::max(documentLabels | std::views::transform(sureness));
    // A tie with "people" still makes a document: 0.6 against 0.6 is one, 0.6 against 0.7 isn't.
    return surest >= 0.5F && surest >= sureness("people");
}

std::optional<ImageAnalysis::Print> quantizedPrint(std::span<const float, ImageAnalysis::printLength> values) {
    const float length = std::sqrt(std::inner_product(values.begin(), values.end(), values.begin(), 0.0F));
    // Written as a negation so that NaN fails too. A length of 0 would be divided by below.
    if (!(length > 0) || !std::isfinite(length)) return {};
    ImageAnalysis::Print print;
    // No value is greater than the length, so the results fit 16 bits. The values 3 and 4, with
    // zeros otherwise, have the length 5 and become 19660 and 26214.
    std::ranges::transform(values, print.begin(),
                           [&](float value) { return std::int16_t(std::lround(value / length * 32767)); });
    return print;
}

ImageAnalyzer::~ImageAnalyzer() {
    // The Eyes must be destroyed first, so that their memory is already free when it is given
    // back.
    freeEyes_.clear();
    mac::ProgramMemory::giveBack();
}

std::unique_ptr<mac::Eyes> ImageAnalyzer::takeEyes() {
    {
        // The inner block releases the lock before a new object is made, so loading doesn't hold
        // up other threads.
        std::lock_guard lock(mutex_);
        if (!freeEyes_.empty()) {
            auto eyes = std::move(freeEyes_.back());
            freeEyes_.pop_back();
            return eyes;
        }
    }
    return std::make_unique<mac::Eyes>();
}

std::optional<ImageAnalysis> ImageAnalyzer::analyze(std::span<const std::byte> data) {
    const auto file = mac::PictureFile::read(data, mac::Eyes::bestPixels);
    if (!file) return {};
    const mac::Picture picture = file->picture.opaque();
    auto eyes = takeEyes();
    const mac::Sight sight = eyes->look(picture);
    {
        // Put back as soon as the look is over: the rest of the analysis doesn't need them, and
        // another thread may.
        std::lock_guard lock(mutex_);
        freeEyes_.push_back(std::move(eyes));
    }
    const auto print = quantizedPrint(sight.print);
    if (!print) return {};

    Sha256 digest;
    digest.add(data);
    ImageAnalysis analysis{.digest = digest.finish(),
                           .pixelWidth = file->storedWidth,
                           .pixelHeight = file->storedHeight,
                           .captureTime = captureTime(file->taken, file->takenFraction),
                           .isDocument = looksLikeDocument(sight.labels),
                           .score = sight.score,
                           .faceQuality = meanQuality(sight.faces),
                           .print = *print};
    std::ranges::copy(picture.gray(ImageAnalysis::graySide, ImageAnalysis::graySide), analysis.gray.begin());
    return analysis;
}

} // namespace norvale
