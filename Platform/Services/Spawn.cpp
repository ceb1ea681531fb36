/*
 * Starts another program, either as a child process or in place of the running one. Both ways
 * clear the signal mask, which would otherwise be inherited, and leave the new program no
 * descriptor above standard error.
 */
#include "Spawn.h"

#include <cerrno>
#include <csignal>
#include <spawn.h>
#include <unistd.h>

extern char** environ;

namespace mac {

/// As the system takes them: they point into the texts.
static std::vector<char*> wordsOf(const std::string& path, const std::vector<std::string>& arguments) {
    // The path is also the program's first argument, its own name by convention.
    std::vector<char*> words{const_cast<char*>(path.c_str())};
    for (const auto& argument : arguments)
        words.push_back(const_cast<char*>(argument.c_str()));
    // The system finds the end of the list by this null pointer.
    words.push_back(nullptr);
    return words;
}

int spawn(pid_t& pid, const std::string& path, const std::vector<std::string>& arguments, const SpawnOptions& options) {
    posix_spawn_file_actions_t files;
    posix_spawn_file_actions_init(&files);
    posix_spawn_file_actions_adddup2(&files, options.output, STDOUT_FILENO);
    posix_spawn_file_actions_adddup2(&files, options.error, STDERR_FILENO);
    // Has to follow the two copies above: the descriptors given in the options would be closed
    // before they were copied.
    posix_spawn_file_actions_addclosefrom_np(&files, STDERR_FILENO + 1);

    posix_spawnattr_t attributes;
    posix_spawnattr_init(&attributes);
    sigset_t none, all;
    sigemptyset(&none);
    sigfillset(&all);
    posix_spawnattr_setsigmask(&attributes, &none);
    // Signals that this program ignores would stay ignored in the new one.
    posix_spawnattr_setsigdefault(&attributes, &all);
    short session = options.hasOwnSession ? POSIX_SPAWN_SETSID : 0;
    posix_spawnattr_setflags(&attributes, POSIX_SPAWN_SETSIGMASK | POSIX_SPAWN_SETSIGDEF | session);

    int result = posix_spawn(&pid, path.c_str(), &files, &attributes, wordsOf(path, arguments).data(), environ);
    posix_spawnattr_destroy(&attributes);
    posix_spawn_file_actions_destroy(&files);
    return result;
}

int becomeProgram(const std::string& path, const std::vector<std::string>& arguments) {
    sigset_t none;
    sigemptyset(&none);
    sigprocmask(SIG_SETMASK, &none, nullptr);
    // Marked rather than closed, so the descriptors are still open if execv fails and the caller
    // goes on.
    close_range(STDERR_FILENO + 1, ~0U, CLOSE_RANGE_CLOEXEC);
    const auto words = wordsOf(path, arguments);
    execv(path.c_str(), words.data());
    return errno;
}

} // namespace mac
