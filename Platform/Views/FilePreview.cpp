/*
 * Shows a file as a picture, as text, or as a summary with its icon and kind, in that order of
 * preference. The contents are read while the view is built and remembered between builds, and
 * they are read again only when the path differs from the remembered one. A change on disk under
 * the same path therefore does not show by itself.
 */
#include "FilePreview.h"

#include <fstream>

#include <Data/Utf8.h>
#include <Files/Attributes.h>
#include <Files/PackageTypes.h>
#include <Files/Path.h>
#include <Text/Bytes.h>

#include "Context.h"
#include "Describe.h"
#include "EnvironmentKeys.h"
#include "FileIcons.h"
#include "Image.h"
#include "ScrollArea.h"
#include "Shape.h"
#include "Stack.h"
#include "Symbol.h"
#include "Text.h"
#include "ViewTree.h"

namespace mac {
namespace {

/// What can be shown of a file, read once for each path.
struct Contents {
    std::string path;
    Picture picture;
    // Set only when there is no picture and the beginning passes as text.
    std::optional<std::string> text;
    std::string about;
};

/// The file's beginning when it is text: no zero bytes and whole characters.
std::optional<std::string> beginningAsText(const std::string& path) {
    constexpr std::size_t limit = 64 * 1024;
    std::ifstream file(path, std::ios::binary);
    std::string bytes(limit, '\0');
    file.read(bytes.data(), std::streamsize(limit));
    bytes.resize(std::size_t(file.gcount()));
    // An empty file counts as no text, so it gets the summary instead of a blank page.
    if (bytes.empty() || bytes.contains('\0')) return {};
    // The limit may cut the last character.
    for (int cut = 0; cut < 4 && !bytes.empty(); ++cut, bytes.pop_back())
        if (isValidText(bytes)) return bytes;
    // A character has at most four bytes, so a cut one leaves up to three behind. If dropping
    // three does not help, the bytes are not text.
    return {};
}

std::string kindOf(const std::string& path, const FileStatus& status) {
    // A package is a folder that passes for a file, so its kind comes from its ending, as with
    // "pdf", which becomes "PDF document".
    if (status.isFolder() && !isPackage(path)) return "Folder";
    std::string ending = extension(path);
    if (ending == "app") return "Application";
    for (char& letter : ending)
        letter = char(std::toupper(static_cast<unsigned char>(letter)));
    return ending.empty() ? "Document" : ending + " document";
}

void read(Contents& contents, const std::string& path) {
    // Clears what the previous file left. The path is set even if reading fails below, which keeps
    // a failure from being tried again at each build.
    contents = {.path = path};
    auto status = fileStatus(path);
    if (!status) {
        contents.about = "This item can’t be read.";
        return;
    }
    contents.about = kindOf(path, *status);
    if (!status->isFile()) return;
    contents.about += " · " + byteCount(status->size);
    constexpr int pixels = 2400;
    contents.picture = Picture::fromFile(path, pixels);
    if (!contents.picture) contents.text = beginningAsText(path);
}

View summary(const Contents& contents) {
    return HStack{
        {.spacing = 26},
        fileIcon(contents.path).frame(128, 128),
        VStack{
            {.alignment = HorizontalAlignment::leading, .spacing = 6},
            View(Text(repairText(lastComponent(contents.path)))).font(Font::system(20, Weight::bold)).lineLimit(3),
            View(Text(contents.about)).foreground(Color::secondary),
        },
    }
        .padding(30);
}

} // namespace

View FilePreview::body(Context&) const {
    // Works on a copy of the view, so the closure does not depend on this object's lifetime.
    return describe([*this](Context& context) {
        auto contents = context.remember<Contents>();
        if (contents->path != path) read(*contents, path);
        if (contents->picture) return context.build(Image(contents->picture).scaledToFit().padding(8), 1);
        if (!contents->text) return context.build(summary(*contents), 2);
        View text = View(Text(*contents->text))
                        .font(Font::system(11, Weight::regular, FontDesign::monospaced))
                        .frame({.maxWidth = infinity, .alignment = Alignment::leading})
                        .padding(16);
        return context.build(ScrollArea(text).id(path), 3);
    });
}

} // namespace mac
