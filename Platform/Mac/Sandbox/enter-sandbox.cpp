// enter-sandbox PROGRAM [ARGUMENT…]: runs a program for the person at the Mac as macOS runs an app from the App Store.
// README.md tells what that one sees.

#include "SandboxMounts.h"
#include "SandboxService.h"

#include <Files/Attributes.h>
#include <Files/Mounts.h>
#include <Files/Path.h>
#include <Files/Trash.h>
#include <Services/Bundle.h>
#include <Services/SandboxAccess.h>

#include <cstdio>
#include <cstdlib>
#include <fcntl.h>
#include <filesystem>
#include <grp.h>
#include <pwd.h>
#include <sys/prctl.h>
#include <unistd.h>

using namespace mac;

struct Person {
    std::string name, home;
    uid_t user = 501;
    gid_t group = 0;
};

static void endUnless(bool isDone, const std::string& what) {
    if (isDone) return;
    std::perror(("enter-sandbox: " + what).c_str());
    std::exit(EXIT_FAILURE);
}

static Person personAtMac() {
    Person person;
    const passwd* entry = ::getpwuid(person.user);
    endUnless(entry != nullptr, "user");
    return {.name = entry->pw_name, .home = entry->pw_dir, .group = entry->pw_gid};
}

/// User 0 can act as himself again while `saved` is 0.
static void actAs(const Person& person, uid_t saved) {
    endUnless(::initgroups(person.name.c_str(), person.group) == 0 &&
                  ::setresgid(person.group, person.group, saved) == 0 &&
                  ::setresuid(person.user, person.user, saved) == 0,
              person.name);
}

/// The app's own folder in "Library/Containers".
static std::string containerOf(const std::string& program, const Person& person) {
    const Bundle app(parent(parent(parent(program)))); // above "Contents/MacOS"
    return person.home + "/Library/Containers/" + app.identifier().value_or(lastComponent(program));
}

/// What stays open to the app under the covers. Missing folders are made, so this is for the person to call.
static std::vector<std::string> openFolders(const std::string& container, const Person& person) {
    std::error_code error; // told when the container is to be opened
    std::filesystem::create_directories(container + "/Data/Library", error);
    std::filesystem::create_directories(container + "/Data/tmp", error);
    std::vector<std::string> folders{container};
    for (const auto& volume : mountedVolumes())
        if (const auto trash = trashFor(volume.isRoot ? person.home : volume.path, person.home))
            folders.push_back(*trash);
    if (const std::string screens = "/private/tmp/.X11-unix"; folderExists(screens)) folders.push_back(screens);
    return folders;
}

int main(int argc, char** argv) {
    endUnless(argc > 1, "a program is needed");
    const Person person = personAtMac();
    const std::string container = containerOf(argv[1], person);
    // Opened now, it keeps its path when the cover over "/Applications" comes off.
    const int program = ::open(argv[1], O_PATH | O_CLOEXEC);
    endUnless(program >= 0, argv[1]);

    actAs(person, 0);
    const auto folders = openFolders(container, person);
    endUnless(::setresuid(0, 0, 0) == 0 && ::setresgid(0, 0, 0) == 0, "user 0");

    sandbox::SandboxMounts mounts;
    for (const auto& folder : folders)
        endUnless(mounts.open(folder).has_value(), folder);
    const int service = sandbox::startService(mounts);
    endUnless(service >= 0, "service");
    ::setenv(sandboxSocketVariable, std::to_string(service).c_str(), 1);
    ::setenv("APP_SANDBOX_CONTAINER_ID", lastComponent(container).c_str(), 1);
    ::setenv("HOME", (container + "/Data").c_str(), 1);
    ::setenv("TMPDIR", (container + "/Data/tmp").c_str(), 1);

    actAs(person, person.user);
    endUnless(::chdir("/") == 0 && ::prctl(PR_SET_NO_NEW_PRIVS, 1, 0, 0, 0) == 0, "rights");
    ::fexecve(program, argv + 1, environ);
    endUnless(false, argv[1]);
}
