/*
 * Finds out from a job's property list which program it runs and which apps it belongs to.
 */
#include "LaunchdInfo.h"

#include <Files/PropertyListFile.h>

namespace norvale {
namespace {

/// Nothing unless every element is a text.
std::optional<std::vector<std::string>> textsIn(const mac::PropertyList* list) {
    if (!list || !list->array()) return {};
    std::vector<std::string> texts;
    for (const auto& element : *list->array()) {
        if (!element.string()) return {};
        texts.push_back(*element.string());
    }
    return texts;
}

} // namespace

LaunchdInfo LaunchdInfo::of(const mac::PropertyList& job) {
    LaunchdInfo info{.program = job.text("Program")};
    auto arguments = textsIn(job.find("ProgramArguments"));
    // Program comes first, then the first argument, then BundleProgram. Without Program, the
    // arguments "/usr/bin/env" and "tool" give "/usr/bin/env".
    if (!info.program && arguments && !arguments->empty()) info.program = arguments->front();
    if (!info.program) info.program = job.text("BundleProgram");

    constexpr std::string_view associated = "AssociatedBundleIdentifiers";
    // The key may hold one text or a list of them, so both forms are tried; a list with any other
    // element in it leaves the identifiers empty.
    if (auto identifier = job.text(associated)) info.associatedIdentifiers = {*identifier};
    if (auto identifiers = textsIn(job.find(associated))) info.associatedIdentifiers = std::move(*identifiers);
    return info;
}

LaunchdInfo LaunchdInfo::read(const std::string& file) { return of(mac::readPropertyList(file)); }

} // namespace norvale
