/*
 * Checks which paths each scope leaves alone and which it lets go. Rules for the home folder, the
 * system and the Trash are tried with path texts; rules that depend on owners, links or kinds of
 * folders get real ones in a temporary folder. A recurring rule is that a root itself stays
 * protected while things inside it may be removed, in some scopes at every depth and in others
 * only directly below.
 */
#include <SafeDelete/ApplicationRoots.h>
#include <SafeDelete/DeletionScope.h>
#include <SafeDelete/SystemItemRoots.h>
#include <SafeDelete/SystemRoots.h>
#include <SafeDelete/UserTempRoots.h>
#include <SafeDelete/UserTrash.h>

#include <Files/Attributes.h>

#include "Support/TempFolder.h"

#include <gtest/gtest.h>
#include <unistd.h>

using namespace norvale;

namespace {

// True means that the scope must refuse the path, false that it may be removed.
struct Case {
    const char* path;
    bool isProtected;
};

void expectRule(const DeletionScope& scope, std::initializer_list<Case> cases, const PathList& extraTrees = {}) {
    for (auto [path, isProtected] : cases)
        EXPECT_EQ(scope.isProtected(path, extraTrees), isProtected) << path;
}

} // namespace

TEST(Scope, home) {
    // The root of the caches is protected with and without a slash at its end, what lies in it is
    // not. /Users/uu/x only begins like the home folder, and /Users/u/../v/x leaves it once the
    // dots are resolved. The extra tree at the end protects the app's own log, while the log
    // beside it can go.
    expectRule(DeletionScope::Home{"/Users/u"},
               {
                   {"/Users/u", true},
                   {"/Users/uu/x", true},
                   {"/etc/passwd", true},
                   {"/Users/u/../v/x", true},
                   {"/Users/u/Library/Caches", true},
                   {"/Users/u/Library/Caches/", true},
                   {"/Users/u/Library/Caches/x", false},
                   {"/Users/u/Library/Audio/Plug-Ins", true},
                   {"/Users/u/Library/Audio/Plug-Ins/y", false},
                   {"/Users/u/Downloads/z/w", true},
                   {"/Users/u/Library/Mobile Documents/a", true},
                   {"/Users/u/.ssh/id", true},
                   {"/Users/u/Library/Logs/Norvale/app.log", true},
                   {"/Users/u/Library/Logs/Other/app.log", false},
               },
               {"/Users/u/Library/Logs/Norvale/"});
}

TEST(Scope, applications) {
    TempFolder disk;
    disk.makeFolder("Applications/Tool.app/Contents/Inner.app");
    disk.makeFolder("Applications/Suite/Part.app");
    disk.makeFolder("Applications/a/b/Deep.app");
    disk.makeFolder("Applications/Folder");
    // The target is relative to the folder of the link, so this leads to the app next to it. Even
    // so, the link does not count as an app that can be removed.
    std::filesystem::create_symlink("Tool.app", disk / "Applications/Link.app");
    auto restricted = disk.makeFolder("Applications/System.app");
    // Where the flag can't be set, the path is emptied and the last check is left out.
    if (!mac::setExtraAttributes(restricted, {.flags = mac::FileFlags::restricted})) restricted.clear();

    // The 2 is the greatest depth for an app: Tool.app lies at 1, Suite/Part.app at 2, and
    // a/b/Deep.app at 3 is protected.
    ApplicationRoots::Roots roots = {{disk / "Applications", 2}};
    // Gone.app does not exist and is still allowed, so a missing app is judged by its place and
    // name. An app inside another one is refused, as is a plain folder.
    const Case cases[] = {
        {"Applications/Tool.app", false}, {"Applications/Suite/Part.app", false},
        {"Applications/Gone.app", false}, {"Applications/a/b/Deep.app", true},
        {"Applications/Folder", true},    {"Applications/Tool.app/Contents/Inner.app", true},
        {"Applications/Link.app", true},  {"Applications", true},
        {"Elsewhere/Tool.app", true},
    };
    for (auto [path, isProtected] : cases)
        EXPECT_EQ(ApplicationRoots::isProtected(disk / path, roots, {}), isProtected) << path;
    if (!restricted.empty()) EXPECT_FALSE(ApplicationRoots::isRemovableApp(restricted, roots));
}

TEST(Scope, systemItems) {
    // Only what lies directly in a root can go: /Library/Caches/a/b is one level too deep. Apple's
    // own names are kept in capitals as well, and a folder that is both an item and a root is kept
    // as a root.
    expectRule(DeletionScope::SystemItems{SystemItemRoots::roots()},
               {
                   {"/Library/Caches/com.example.cache", false},
                   {"/Library/Caches/COM.APPLE.xyz", true},
                   {"/Library/Caches/a/b", true},
                   {"/Library/Caches", true},
                   {"/Library/Logs/DiagnosticReports", true}, // directly in a root, and a root itself
                   {"/Library/Audio/Plug-Ins/HAL/Driver", false},
                   {"/var/db/receipts/com.example.plist", false},
                   {"/Library/Fonts/a", true},
                   {"/", true},
               });
}

TEST(Scope, system) {
    // Unlike the single items above, whatever lies below a root can go here, however deep.
    // /Library/CachesOld/x shows that a root ends at a whole folder name.
    expectRule(DeletionScope::System{}, {
                                            {"/Library/Caches", true},
                                            {"/Library/Caches/x/y/z", false},
                                            {"/private/var/log/system.log", false},
                                            {"/private/var/db/diagnostics/x", true},
                                            {"/Library/CachesOld/x", true},
                                        });
    // A slash at the end makes no difference, and a folder above a root is not one itself.
    EXPECT_TRUE(SystemRoots::isSystemRoot("/Library/Logs/"));
    EXPECT_FALSE(SystemRoots::isSystemRoot("/Library"));
}

TEST(Scope, userTrash) {
    // The dots are resolved before the path is judged: a/.. is the Trash itself and is kept, while
    // ../.Trash/a comes back to an item directly in it and can go.
    expectRule(DeletionScope::UserTrash{"/Users/u/.Trash", 501}, {
                                                                     {"/Users/u/.Trash", true},
                                                                     {"/Users/u/.Trash/a b", false},
                                                                     {"/Users/u/.Trash/a/b", true},
                                                                     {"/Users/u/.Trash/..", true},
                                                                     {"/Users/u/.Trash/a/..", true},
                                                                     {"/Users/u/.Trash/../.Trash/a", false},
                                                                 });
}

TEST(Scope, userTempKeepsOtherUsersItems) {
    if (::getuid() != 0) GTEST_SKIP() << "only root can give files away";
    TempFolder disk;
    // Both files start out with the user who runs the test; giving one away makes the owner the
    // one difference between them.
    auto mine = disk.write("s/mine", ""), others = disk.write("s/others", "");
    ASSERT_EQ(::chown(others.c_str(), 12345, 12345), 0);
    DeletionScope scope = DeletionScope::UserTemp{{disk / "s"}};
    EXPECT_FALSE(scope.isProtected(mine, {}));
    EXPECT_TRUE(scope.isProtected(others, {}));
    EXPECT_TRUE(scope.isProtected(disk / "s", {}));
}

/// In a folder where everyone may make folders and links.
TEST(UserTempRoots, mustBeTheUsersOwnFolders) {
    TempFolder tmp, documents;
    // When claude-501 becomes a link to this folder, claude-501/s still exists. Otherwise
    // canonical would throw, and nothing would be asked.
    documents.makeFolder("s");
    auto isAccepted = [&] {
        auto root = tmp / "claude-501/s";
        // The real path and the one asked for are both handed over, so that a link on the way can
        // be noticed.
        return DeletionScope(DeletionScope::UserTemp{{root}}).allowsRealRoot(std::filesystem::canonical(root), root);
    };
    tmp.makeFolder("claude-501/s");
    EXPECT_TRUE(isAccepted());
    // The root and the folder above it are tried in turn, as a stranger who owns or replaces
    // either one decides where the root leads.
    for (const char* name : {"claude-501", "claude-501/s"}) {
        if (::getuid() == 0) {
            ASSERT_EQ(::chown((tmp / name).c_str(), 12345, 12345), 0);
            EXPECT_FALSE(isAccepted()) << name << " belongs to someone else";
            // Given back first, so that the refusal below is due to the link and not to the owner.
            ASSERT_EQ(::chown((tmp / name).c_str(), 0, 0), 0);
        }
        std::filesystem::rename(tmp / name, tmp / "moved");
        std::filesystem::create_directory_symlink(documents.path(), tmp / name);
        EXPECT_FALSE(isAccepted()) << name << " is a link";
        // Removes just the link; the real folder then returns for the next round.
        std::filesystem::remove(tmp / name);
        std::filesystem::rename(tmp / "moved", tmp / name);
    }
    // Everything is as it was at the start and accepted again, so the refusals came from the
    // changes.
    EXPECT_TRUE(isAccepted());
}

TEST(UserTempRoots, expandsTemplates) {
    // The user number fills the template, and another folder can stand in for /private/tmp. Its
    // slash at the end is not doubled.
    EXPECT_EQ(UserTempRoots::roots(501), PathList{"/private/tmp/claude-501/s"});
    EXPECT_EQ(UserTempRoots::roots(501, "/Users/a/tmp/"), PathList{"/Users/a/tmp/claude-501/s"});
    // A template must still contain the placeholder; a path with the number filled in is not one.
    EXPECT_TRUE(UserTempRoots::isTempRootTemplate("/private/tmp/claude-{uid}/s"));
    EXPECT_FALSE(UserTempRoots::isTempRootTemplate("/private/tmp/claude-501/s"));
}
