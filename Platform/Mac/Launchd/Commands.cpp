#include "Commands.h"

#include "BackgroundItems.h"
#include "FinderTrash.h"
#include "OpenProgram.h"
#include "Overrides.h"

#include <Data/FileURL.h>
#include <Files/Attributes.h>
#include <Files/ErrorCodes.h>
#include <Files/Path.h>
#include <Services/UserRights.h>

#include <fmt/format.h>
#include <set>

namespace mac::launchd {
namespace {

constexpr int usage = 64;
constexpr int notFound = 113;
constexpr int noSuchProcess = 3;
const Reply badTarget{usage, "", "Unrecognized target specifier.\n"};

bool mayChange(const Request& request, const Domain& domain) {
    return request.user == 0 || request.user == domain.user;
}

Reply failure(std::string_view action, int status, std::string_view reason) {
    return {status, "", fmt::format("{} failed: {}: {}\n", action, status, reason)};
}

Reply notPermitted(std::string_view action) { return failure(action, 1, "Operation not permitted"); }

Reply missing(const Target& target) {
    return {notFound, "",
            fmt::format("Could not find service \"{}\" in domain for {}\n", target.label, target.domain.description())};
}

std::optional<Target> targetOf(const Request& request, size_t index = 1) {
    return index < request.arguments.size() ? Target::parse(request.arguments[index]) : std::nullopt;
}

/// The app that a program belongs to: the folder above "Contents/MacOS".
std::string bundleOf(const std::string& program) {
    size_t end = program.rfind(".app/Contents/MacOS/");
    return end == std::string::npos ? "" : program.substr(0, end + 4);
}

} // namespace

void Commands::perform(const Request& request, Answer answer) {
    using Verb = void (Commands::*)(const Request&, const Answer&);
    static const std::map<std::string_view, Verb> verbs{
        {"print", &Commands::print},
        {"bootstrap", &Commands::bootstrap},
        {"bootout", &Commands::bootout},
        {"kickstart", &Commands::kickstart},
        {"enable", &Commands::override},
        {"disable", &Commands::override},
        {"register", &Commands::registration},
        {"unregister", &Commands::registration},
        {"status", &Commands::registration},
        {"allow", &Commands::allow},
        {"refuse", &Commands::allow},
        {"registered", &Commands::listBackground},
        {"file-status", &Commands::fileStatus},
        {"open", &Commands::open},
        {"trash", &Commands::trash},
        {"put-back", &Commands::trash},
        {"trashed-from", &Commands::trash},
    };
    auto verb = request.arguments.empty() ? verbs.end() : verbs.find(request.arguments.front());
    if (verb == verbs.end()) return answer({usage, "", "Unrecognized subcommand.\n"});
    (this->*verb->second)(request, answer);
}

void Commands::print(const Request& request, const Answer& answer) {
    auto target = targetOf(request);
    if (!target) return answer(badTarget);
    if (!target->label.empty()) {
        const Job* job = jobs_.find(target->domain, target->label);
        return answer(job ? Reply{0, job->description(), ""} : missing(*target));
    }
    std::string text = target->domain.target() + " = {\n\tservices = {\n";
    for (const auto& [key, job] : jobs_.all())
        if (key.first == target->domain) text += fmt::format("\t\t{:>8}      - \t{}\n", job->pid, key.second);
    answer({0, text + "\t}\n}\n", ""});
}

void Commands::bootstrap(const Request& request, const Answer& answer) {
    auto target = targetOf(request);
    if (!target || request.arguments.size() < 3) return answer(badTarget);
    if (!mayChange(request, target->domain)) return answer(notPermitted("Bootstrap"));
    for (size_t i = 2; i < request.arguments.size(); ++i)
        if (auto loaded = jobs_.load(request.arguments[i], target->domain); !loaded)
            return answer(failure("Bootstrap", loaded.error().status, loaded.error().reason));
    answer({});
}

void Commands::bootout(const Request& request, const Answer& answer) {
    auto target = targetOf(request);
    if (!target || (target->label.empty() && request.arguments.size() < 3)) return answer(badTarget);
    if (target->label.empty()) // by the job's file instead of its label
        if (auto file = JobFile::read(request.arguments[2])) target->label = file->label;
    if (!mayChange(request, target->domain)) return answer(notPermitted("Boot-out"));
    Job* job = jobs_.find(target->domain, target->label);
    if (!job) return answer(failure("Boot-out", noSuchProcess, "No such process"));
    jobs_.unload(*job, [answer] { answer({}); });
}

void Commands::kickstart(const Request& request, const Answer& answer) {
    bool kills = false;
    size_t index = 1;
    for (; index < request.arguments.size() && request.arguments[index].starts_with('-'); ++index)
        kills = kills || request.arguments[index].contains('k');
    auto target = targetOf(request, index);
    if (!target) return answer(badTarget);
    if (!mayChange(request, target->domain)) return answer(notPermitted("Kickstart"));
    Job* job = jobs_.find(target->domain, target->label);
    if (!job) return answer(missing(*target));
    if (!job->isRunning()) {
        job->start();
        return answer({});
    }
    if (!kills) return answer({});
    job->whenEnded.push_back([this, target = *target, answer] {
        if (Job* ended = jobs_.find(target.domain, target.label); ended && !ended->isRunning()) ended->start();
        answer({});
    });
    job->askToEnd();
}

void Commands::override(const Request& request, const Answer& answer) {
    auto target = targetOf(request);
    if (!target || target->label.empty()) return answer(badTarget);
    bool disables = request.arguments.front() == "disable";
    if (!mayChange(request, target->domain)) return answer(notPermitted(disables ? "Disable" : "Enable"));
    bool isStored = setDisabled(target->domain, target->label, disables);
    answer(isStored ? Reply{} : failure(disables ? "Disable" : "Enable", 5, "Input/output error"));
}

void Commands::registration(const Request& request, const Answer& answer) {
    if (request.arguments.size() != 2) return answer({usage, "", "A job file's name is needed.\n"});
    const std::string &verb = request.arguments[0], &file = request.arguments[1];
    std::string bundle = bundleOf(request.program);
    auto answerStatus = [this, answer, bundle, file] { answer({0, registrations_.status(bundle, file), ""}); };
    if (verb == "unregister") {
        return registrations_.remove(bundle, file, [answer, answerStatus](bool wasRegistered) {
            wasRegistered ? answerStatus() : answer({1, "", "Operation not permitted"});
        });
    }
    if (verb == "register")
        if (auto added = registrations_.add(bundle, file, request.program, request.user); !added)
            return answer({added.error().status, "", added.error().reason});
    answerStatus();
}

/// What has no record yet may run, until the user says otherwise.
void Commands::fileStatus(const Request& request, const Answer& answer) {
    if (request.arguments.size() != 2) return answer({usage, "", "A job file is needed.\n"});
    const std::string& file = request.arguments[1];
    answer({0, isAllowed(file) == false ? "requiresApproval" : fileExists(file) ? "enabled" : "notFound", ""});
}

/// Apps in a sandbox have others opened this way, or these would be in it, too. The status is an errno.
void Commands::open(const Request& request, const Answer& answer) {
    if (request.arguments.size() < 2) return answer({usage, "", "A program is needed.\n"});
    answer({openProgram({request.arguments.begin() + 1, request.arguments.end()}, request.user), "", ""});
}

/// The Finder's requests, with a path or a file's URL: JSON can't hold every path. "trashed-from" prints where an item
/// of the Trash was, if it can be put back.
void Commands::trash(const Request& request, const Answer& answer) {
    if (request.arguments.size() != 2) return answer({usage, "", "A path is needed.\n"});
    const std::string &verb = request.arguments[0], &item = request.arguments[1];
    const std::string path = pathFromURL(item).value_or(item);
    if (verb == "trashed-from") {
        const auto place = originalPlace(path);
        return answer(place ? Reply{0, *place + "\n", ""} : Reply{.status = 1});
    }
    std::expected<void, int> moved = std::unexpected(ErrorCode::notPermitted);
    if (isAdministrator(request.user))
        moved = verb == "trash" ? moveToTrash(path, request.user) : putBack(path, request.user);
    answer(moved ? Reply{} : Reply{1, "", errorText(moved.error()) + "\n"});
}

/// One a line: "on " or "off", the label and, after a tab, the name if there is one. The service of an app has the
/// app's name.
void Commands::listBackground(const Request&, const Answer& answer) {
    auto line = [](bool isOn, const std::string& label, const std::string& name) {
        return fmt::format("{} {}{}{}\n", isOn ? "on " : "off", label, name.empty() ? "" : "\t", name);
    };
    std::string text;
    std::set<std::string> labels;
    for (const BackgroundItem& item : backgroundItems())
        if (labels.insert(item.label).second) text += line(item.isAllowed, item.label, item.name);
    for (const Registration& registration : registrations_.all())
        if (labels.insert(registration.label).second)
            text +=
                line(registration.isAllowed, registration.label, withoutExtension(lastComponent(registration.bundle)));
    answer({0, text, ""});
}

void Commands::allow(const Request& request, const Answer& answer) {
    if (request.arguments.size() != 2) return answer({usage, "", "A label is needed.\n"});
    const std::string& label = request.arguments[1];
    const bool allows = request.arguments.front() == "allow";
    auto items = backgroundItems();
    std::erase_if(items, [&](const BackgroundItem& item) { return item.label != label; });
    if (!items.empty() && !setAllowed(label, allows)) return answer(failure("Allow", 5, "Input/output error"));

    registrations_.allow(label, allows, [this, answer, label, allows, items](bool isRegistered) {
        if (items.empty() && !isRegistered)
            return answer({notFound, "", fmt::format("Nothing is registered as \"{}\"\n", label)});
        if (isRegistered || items.front().file.empty()) return answer({});
        const BackgroundItem& item = items.front();
        if (allows) {
            (void)jobs_.load(item.file, item.domain);
            return answer({});
        }
        Job* job = jobs_.find(item.domain, label);
        if (!job || job->origin.file != item.file) return answer({});
        jobs_.unload(*job, [answer] { answer({}); });
    });
}

} // namespace mac::launchd
