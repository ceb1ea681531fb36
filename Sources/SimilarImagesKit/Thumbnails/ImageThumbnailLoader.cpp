/*
 * Makes thumbnails on workers, a few at a time, and keeps recent ones in memory up to a byte
 * limit. A request looks for a kept picture, waits for a slot, looks again, and only then reads
 * the photo. Only the free function read runs on the worker, and it touches no members. After each
 * wait the loader may be gone, so life is checked before members are used.
 */
#include "ImageThumbnailLoader.h"

#include <FileScanKit/ContentReader.h>

#include <utility>

#include <fmt/format.h>

namespace norvale {
namespace {

constexpr int slotCount = 4;
constexpr std::size_t mostKeptBytes = 200'000'000;

/// A photo that changed never meets its old picture.
std::string keyOf(const SimilarImageFile& file, int pixels) {
    const auto modified = file.modificationDate.value_or(mac::Date()).time_since_epoch().count();
    return fmt::format("{} {} {} {}", pixels, file.fileID, modified, file.path);
}

mac::Picture read(const SimilarImageFile& file, int pixels) {
    auto results = ContentReader{.workerCount = 1}.map({file.readRequest()}, {}, [&](std::span<const std::byte> bytes) {
        return mac::Picture::fromData(bytes, pixels);
    });
    // A failed read and a failed decoding both give an empty picture, which thumbnail doesn't
    // keep.
    auto* picture = results ? results->front().value() : nullptr;
    return picture ? std::move(*picture) : mac::Picture();
}

} // namespace

mac::Task<mac::Picture> ImageThumbnailLoader::thumbnail(SimilarImageFile file, int pixels, bool keeps) {
    const std::string key = keyOf(file, pixels);
    if (auto picture = find(key)) co_return picture;
    const std::weak_ptr<void> life = life_; // a photo may take longer to read than the loader lives
    co_await takeSlot();
    // The slot count went with the loader, so there is nothing to release.
    if (life.expired()) co_return {};
    mac::Picture picture = find(key); // somebody else may have made it meanwhile
    if (!picture && !mac::isCancelled()) {
        picture = co_await mac::onWorker([&] { return read(file, pixels); });
        if (life.expired()) co_return picture;
        if (picture && keeps) keep(key, picture);
    }
    // Reached also after a hit or a cancellation: each slot taken must be given back once.
    releaseSlot();
    co_return picture;
}

mac::Picture ImageThumbnailLoader::find(const std::string& key) {
    const auto found = places_.find(key);
    if (found == places_.end()) return {};
    // Moves the entry to the front as the latest used. splice keeps iterators valid, so places_
    // needs no change.
    kept_.splice(kept_.begin(), kept_, found->second);
    return found->second->picture;
}

void ImageThumbnailLoader::keep(const std::string& key, const mac::Picture& picture) {
    if (places_.contains(key)) return;
    kept_.push_front({key, picture});
    places_[key] = kept_.begin();
    keptBytes_ += picture.byteCount();
    // Drops the longest unused first, but leaves the newest even if it alone exceeds the limit.
    while (keptBytes_ > mostKeptBytes && kept_.size() > 1) {
        keptBytes_ -= kept_.back().picture.byteCount();
        places_.erase(kept_.back().key);
        kept_.pop_back();
    }
}

mac::Task<> ImageThumbnailLoader::takeSlot() {
    if (running_ < slotCount) {
        ++running_;
        co_return;
    }
    const mac::Reply<void> turn;
    waiting_.push_back(turn);
    co_await turn;
}

void ImageThumbnailLoader::releaseSlot() {
    if (waiting_.empty()) {
        --running_;
        return;
    }
    // The latest request goes first. Its slot is handed over, so running_ stays the same.
    const auto next = std::move(waiting_.back());
    waiting_.pop_back();
    next.give();
}

} // namespace norvale
