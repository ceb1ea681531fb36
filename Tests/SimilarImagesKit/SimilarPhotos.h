#pragma once

#include <Pictures/Picture.h>
#include <SimilarImagesKit/SimilarImageFinder.h>
#include <Support/TestHome.h>

#include <QImage>
#include <QPainter>
#include <random>
#include <string>

namespace norvale {

/// A home folder with photos of invented scenes, and the search through it.
struct SimilarPhotos : TestHome {
    SimilarImageFinder finder{.minimumSize = 0, .cachePath = *this / "Library/Caches/similar.plist"};

    /// Shapes that no other scene has.
    static QImage scene(int seed) {
        QImage image(640, 480, QImage::Format_RGB32);
        std::mt19937 random{std::mt19937::result_type(seed)};
        image.fill(QColor::fromHsv(int(random() % 360), 120, 200));
        QPainter painter(&image);
        for (int i = 0; i < 12; ++i) {
            painter.setBrush(QColor::fromHsv(int(random() % 360), 200, 60 + int(random() % 190)));
            painter.drawEllipse(int(random() % 600), int(random() % 440), 30 + int(random() % 250),
                                30 + int(random() % 250));
        }
        return image;
    }
    /// Saved with another quality, a scene is another file that looks the same.
    std::string photo(const std::string& name, int sceneSeed, int quality = 90) const {
        return write(name, mac::Picture::fromImage(scene(sceneSeed)).jpeg(quality));
    }
    SimilarImageScan search() const { return *finder.find(path(), path()); }
};

inline const SimilarGroups& groupsOf(const SimilarImageScan& scan,
                                     SimilarityLevel level = SimilarityLevel::verySimilar) {
    return scan.groups[std::size_t(level)];
}

inline std::vector<std::string> paths(const SimilarImageGroup& group) {
    std::vector<std::string> paths;
    for (const auto& image : group.images())
        paths.push_back(image->id());
    return paths;
}

} // namespace norvale
