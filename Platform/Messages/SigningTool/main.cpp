// codesign [--key FILE] --identifier IDENTIFIER [--developer NAME] [--group GROUP]… PROGRAM…
// codesign [--key FILE] BUNDLE…
// codesign [--key FILE] --public-key
//
// Signs programs; then the bundles around them, each with a list of all that it holds. Or prints the key's public half.
// Without --key it takes the key in ~/.local/share/codesign/, which it makes when there is none.

#include <Data/Base64.h>
#include <Files/Attributes.h>
#include <Messages/BundleSeal.h>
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
    std::vector<std::string> groups, items;
    bool printsKey = false;
    for (int i = 1; i < count; ++i) {
        std::string word = values[i];
        if (word == "--public-key") {
            printsKey = true;
            continue;
        }
        if (!word.starts_with("--")) {
            items.push_back(word);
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
    if (items.empty() && !printsKey) return fail("name a program or a bundle");

    auto key = mac::SigningKey::kept(keyFile);
    if (!key) return fail(key.error());
    if (printsKey) std::puts(mac::encodeBase64(key->publicKey()).c_str());
    for (const auto& item : items) {
        bool isBundle = mac::folderExists(item);
        if (!isBundle && identifier.empty()) return fail("a program needs an --identifier");
        auto done =
            isBundle ? mac::sealBundle(item, *key) : mac::signProgram(item, *key, identifier, developer, groups);
        if (!done) return fail(done.error());
    }
}
