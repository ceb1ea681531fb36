#pragma once

#include <cstdint>
#include <expected>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace mac {

class SigningKey;

/// Who made a program, as written into its file and signed. Changing a single byte of the file breaks the signature.
struct CodeSignature {
    std::string identifier;
    /// Ten letters and digits that stand for the key.
    std::string teamID;
    /// The certificate's name: "Developer ID Application: Example Ltd (ABCDE12345)". Empty when there is none.
    std::string certificate;
    std::vector<std::string> applicationGroups;
    /// Tells two builds apart: 40 hexadecimal digits.
    std::string codeHash;
    /// The public key.
    std::string key;

    /// What a program, or the program of a bundle, says about itself. Proves nothing: the file isn't compared.
    static std::optional<CodeSignature> read(const std::string& path);

    /// The same for an open file, and only when the file is as it was signed.
    static std::optional<CodeSignature> verified(int file);

    /// That of the running program, read once.
    static const std::optional<CodeSignature>& own();
};

/// Signs a program, in place of an older signature. An error is a sentence.
std::expected<void, std::string> signProgram(const std::string& path, const SigningKey& key,
                                             std::string_view identifier, std::string_view developer = {},
                                             const std::vector<std::string>& applicationGroups = {});

/// What a program must be, in the system's requirement language:
/// `anchor apple generic and identifier "org.example.app" and certificate leaf[subject.OU] = "ABCDE12345"`.
/// A text that isn't of exactly this form is met by nobody.
class CodeRequirement {
public:
    explicit CodeRequirement(std::string_view text);

    /// Whether an open file is such a program, as it was signed. The anchor is the key of the running program itself:
    /// others can write any identifier and team into a file of theirs, but can't sign it with this key.
    bool isMetBy(int file) const;

private:
    std::string identifier_;
    std::string teamID_;
};

} // namespace mac
