#include "PrintMaker.h"

#include <opencv2/imgproc.hpp>

#include <algorithm>
#include <cmath>
#include <numeric>
#include <random>

namespace mac {
namespace {

using Numbers = std::vector<float>;

/// A constant last element of the print shrinks all distances to this.
constexpr float distanceScale = 0.8F;

float length(std::span<const float> numbers) {
    return std::sqrt(std::inner_product(numbers.begin(), numbers.end(), numbers.begin(), 0.0F));
}

/// Adding `least` to the length keeps the noise of plain pictures small.
void divideByLength(std::span<float> numbers, float least = 1e-9F) {
    const float divisor = length(numbers) + least;
    for (float& number : numbers)
        number /= divisor;
}

/// How the numbers differ from the usual ones, with the length 1.
Numbers difference(Numbers numbers, std::span<const float> usual) {
    for (std::size_t i = 0; i < numbers.size(); ++i)
        numbers[i] -= usual[i];
    divideByLength(numbers);
    return numbers;
}

/// Averages in 4 x 4 cells with soft borders.
cv::Mat cells(const cv::Mat& plane) {
    cv::Mat small, soft, result;
    cv::resize(plane, small, {16, 16}, 0, 0, cv::INTER_AREA);
    cv::GaussianBlur(small, soft, {}, 1.25);
    cv::resize(soft, result, {4, 4}, 0, 0, cv::INTER_AREA);
    return result;
}

/// The edges of each of 8 directions in 4 x 4 cells: 128 numbers. An edge is shared out between the two nearest.
Numbers edges(const cv::Mat& lightness) {
    cv::Mat soft, across, down, strength, angle;
    cv::GaussianBlur(lightness, soft, {}, 1);
    cv::Sobel(soft, across, CV_32F, 1, 0);
    cv::Sobel(soft, down, CV_32F, 0, 1);
    cv::cartToPolar(across, down, strength, angle);

    cv::Mat planes[8];
    for (cv::Mat& plane : planes)
        plane = cv::Mat::zeros(strength.size(), CV_32F);
    for (int i = 0; i < int(strength.total()); ++i) {
        const float direction = angle.ptr<float>()[i] * float(8 / CV_PI); // 8 apart are the two sides of a line
        const int nearest = int(direction);
        const float rest = direction - float(nearest);
        planes[nearest % 8].ptr<float>()[i] = strength.ptr<float>()[i] * (1 - rest);
        planes[(nearest + 1) % 8].ptr<float>()[i] = strength.ptr<float>()[i] * rest;
    }
    Numbers result;
    for (const cv::Mat& plane : planes)
        for (const float average : cv::Mat_<float>(cells(plane)))
            result.push_back(std::sqrt(std::max(0.0F, average)));
    return result;
}

/// Where the picture shows what: edges (128 numbers), lightness (16) and colours (32).
Numbers layout(const cv::Mat& picture) {
    cv::Mat small, lab;
    cv::resize(picture, small, {128, 128}, 0, 0, cv::INTER_AREA);
    small.convertTo(small, CV_32F, 1 / 255.0);
    cv::cvtColor(small, lab, cv::COLOR_BGR2Lab);
    cv::Mat planes[3];
    cv::split(lab, planes);

    Numbers result = edges(planes[0]), lightness, colours;
    for (const cv::Vec3f& cell : cv::Mat_<cv::Vec3f>(cells(lab))) {
        lightness.push_back(cell[0]);
        colours.insert(colours.end(), {cell[1], cell[2]});
    }
    const float mean = std::accumulate(lightness.begin(), lightness.end(), 0.0F) / float(lightness.size());
    for (float& cell : lightness)
        cell -= mean;
    divideByLength(result, 0.18F);
    divideByLength(lightness, 10);
    divideByLength(colours, 30);
    result.insert(result.end(), lightness.begin(), lightness.end());
    result.insert(result.end(), colours.begin(), colours.end());
    return result;
}

/// How much of a picture is only sky, darkness or paper: has one tone, or one that changes slowly.
float plainShare(const cv::Mat& tones, const cv::Mat& details) {
    Numbers sorted(tones.begin<float>(), tones.end<float>());
    const auto middle = sorted.begin() + std::ssize(sorted) / 2;
    std::ranges::nth_element(sorted, middle);
    const int count =
        std::max(cv::countNonZero(cv::abs(tones - *middle) <= 4), cv::countNonZero(cv::abs(details) <= 1));
    return float(count) / float(tones.total());
}

/// Adds the details up to a few numbers, with random places and signs that are the same for all pictures: so the sums
/// of two pictures are about as far apart as their details.
Numbers randomSums(const cv::Mat& details, std::size_t count) {
    Numbers sums(count);
    std::mt19937 random(1);
    for (const float detail : cv::Mat_<float>(details)) {
        const auto number = random();
        sums[number / 2 % count] += number % 2 == 1 ? detail : -detail;
    }
    divideByLength(sums, 20);
    return sums;
}

/// To what was learned, all pages look alike, and so do small things in the dark. The more a picture is one of those,
/// the more of its print comes from its pixels themselves.
void addDetails(std::span<float> print, const cv::Mat& picture, float documentSureness) {
    cv::Mat small, tones, surroundings;
    cv::resize(picture, small, {128, 128}, 0, 0, cv::INTER_AREA);
    cv::cvtColor(small, small, cv::COLOR_BGR2GRAY);
    small.convertTo(tones, CV_32F);
    cv::blur(tones, surroundings, {32, 32});
    const cv::Mat details = tones - surroundings;

    const float likePhotos = (1 - documentSureness) * (1 - plainShare(tones, details));
    const float share = (1 - likePhotos) * (1 - likePhotos); // next to nothing for most photos
    const Numbers sums = randomSums(details, print.size());
    const float rest = 1 - share * length(sums);
    for (std::size_t i = 0; i < print.size(); ++i)
        print[i] = print[i] * rest + sums[i] * share;
    divideByLength(print);
}

} // namespace

std::array<float, Sight::printLength> PrintMaker::print(Numbers content, const cv::Mat& picture) const {
    const float sureness = documentSureness(content);
    Numbers both = difference(std::move(content), learned_.content);
    const Numbers places = difference(layout(picture), learned_.layout);
    both.insert(both.end(), places.begin(), places.end());

    // The matrix keeps what tells pictures apart, not what changes between shots.
    std::array<float, Sight::printLength> print{};
    const auto learnedPart = std::span(print).first(print.size() - 1);
    for (std::size_t row = 0; row < both.size(); ++row)
        for (std::size_t column = 0; column < learnedPart.size(); ++column)
            learnedPart[column] += both[row] * learned_.matrix[row * learnedPart.size() + column];
    divideByLength(learnedPart);
    addDetails(learnedPart, picture, sureness);
    for (float& element : learnedPart)
        element *= distanceScale;
    print.back() = std::sqrt(1 - distanceScale * distanceScale);
    return print;
}

float PrintMaker::documentSureness(Numbers content) const {
    const Numbers shown = difference(std::move(content), learned_.content);
    const float sum =
        std::inner_product(shown.begin(), shown.end(), learned_.document.begin(), learned_.documentOffset);
    return 1 / (1 + std::exp(-sum));
}

} // namespace mac
