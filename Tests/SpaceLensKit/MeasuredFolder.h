/*
 * Lets the Space Lens tests write files, scan them and then look up items of the tree by their
 * relative paths. Call measure after writing and before any lookup, since the lookups go through
 * the tree of the last scan.
 */
#pragma once

#include <FileScanKit/TreeScanner.h>
#include <Files/Path.h>
#include <SpaceLensKit/SpaceSelection.h>
#include <Support/TempFolder.h>
#include <stdexcept>

namespace norvale {

/// A folder and what a scan found in it.
struct MeasuredFolder : TempFolder {
    std::shared_ptr<const DiskTree> tree;

    // Whole blocks of 4096 bytes make the allocated size predictable.
    void writeBlocks(std::string_view name, std::size_t blocks) const { write(name, std::string(blocks * 4096, 'x')); }
    void measure() { tree = TreeScanner().scan(path()).value(); }

    DiskTree::Directory folder(std::string_view name) const {
        if (name.empty()) return DiskTree::root;
        return tree->directoryAtPath(*this / name).value();
    }
    SpaceSelection item(const std::string& name) const {
        auto parent = folder(mac::parent(name));
        for (auto each : tree->sortedChildren(parent))
            if (tree->nameBytes(each) == mac::lastComponent(name)) return {each, parent};
        // A misspelled name ends the test here instead of handing out a wrong item.
        throw std::out_of_range(name);
    }
    std::vector<std::string> names(const std::vector<DiskTree::Item>& items) const {
        std::vector<std::string> names;
        for (auto each : items)
            names.push_back(tree->itemName(each));
        return names;
    }
};

} // namespace norvale
