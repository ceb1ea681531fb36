#pragma once

#include <SimilarImagesKit/SimilarImageFinder.h>

#include <string>
#include <vector>

/// What the section tells the user of its groups and photos.
namespace norvale::SimilarImagesTexts {

std::string title(SimilarGroupKind kind);
/// One sentence on what such groups are.
std::string detail(SimilarGroupKind kind);
std::string_view symbol(SimilarGroupKind kind);
std::string title(SimilarityLevel level);

/// "4032 × 3024"
std::string dimensions(const SimilarImage& image);
/// "HEIC"; empty when the name has no extension.
std::string type(const SimilarImage& image);
/// "4032 × 3024 · HEIC · 2.1 MB"
std::string summaryLine(const SimilarImage& image);
/// When it was taken, by the camera's clock, or else when the file was changed.
std::string dateLine(const SimilarImage& image);
/// What else there is to know before removing it.
std::vector<std::string> notes(const SimilarImage& image);
/// Why it can't be removed here; empty when it can.
std::string lockReason(const SimilarImageFile& file);

/// "3 photos · 2 checked", or what the group can free while none is.
std::string groupLine(const SimilarImageGroup& group, std::size_t checkedCount);
std::string marked(std::size_t count, std::int64_t freedBytes);
/// The question before a removal.
std::string removalTitle(std::size_t photos, std::size_t copies);
/// Why there are no groups.
std::string nothingFound(std::size_t imageCount, bool hasLooserGroups);

} // namespace norvale::SimilarImagesTexts
