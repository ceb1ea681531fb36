// codesign [--key FILE] --identifier IDENTIFIER [--developer NAME] [--group GROUP]… PROGRAM…
//
// Signs programs. Without --key it takes the key in ~/.local/share/codesign/, which it makes when there is none.

#include <Messages/CodeSignature.h>
#include <Messages/SigningKey.h>
#include <Services/Users.h>

#include <cstdio>
#include <cstdlib>

namespace {

int fail(const std::string& reason) {
    std::fprintf(stderr, "codesign: %s\n", reason.c_str());
    return 1;
}

} // namespace

int main(int count, char** values) {
    const char* home = std::getenv("HOME");
    std::string keyFile = (home && *home ? std::string(home) : mac::homeFolder()) + "/.local/share/codesign/key.pem";
    std::string identifier, developer;
    std::vector<std::string> groups, programs;
    for (int i = 1; i < count; ++i) {
        std::string word = values[i];
        if (!word.starts_with("--")) {
            programs.push_back(word);
            continue;
        }
        if (++i == count) return fail(word + " needs a value");
        if (word == "--key")
            keyFile = values[i];
        else if (word == "--identifier")
            identifier = values[i];
        else if (word == "--developer")
            developer = values[i];
        else if (word == "--group")
            groups.emplace_back(values[i]);
        else
            return fail("unknown option " + word);
    }
    if (identifier.empty() || programs.empty()) return fail("name an --identifier and a program");

    auto key = mac::SigningKey::kept(keyFile);
    if (!key) return fail(key.error());
    for (const auto& program : programs)
        if (auto done = mac::signProgram(program, *key, identifier, developer, groups); !done)
            return fail(done.error());
}
