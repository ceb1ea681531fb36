/*
 * Runs a message listener on a socket in a temporary folder and lets separate peer programs call
 * it, since the service judges a caller by the signed program behind the connection. The fixture's
 * socket already listens when a test begins, but nothing is answered until the test calls
 * `listener->resume()`. A peer prints what came of its call, and the test compares that text. The
 * last two tests need no service: they check the form of a message and of a requirement directly.
 */
#include <Messages/CodeSignature.h>
#include <Messages/MessageConnection.h>
#include <Messages/MessageListener.h>
#include <Messages/SigningKey.h>
#include <Services/Process.h>
#include <Support/TempFolder.h>

#include <atomic>
#include <fcntl.h>
#include <filesystem>
#include <fstream>
#include <gtest/gtest.h>
#include <sys/socket.h>
#include <sys/un.h>
#include <thread>

using namespace std::chrono_literals;
using namespace mac;
namespace fs = std::filesystem;

namespace {

std::string requirement(const std::string& identifier) {
    return "anchor apple generic and identifier \"" + identifier + "\" and certificate leaf[subject.OU] = \"" +
           CodeSignature::own()->teamID + "\"";
}

std::string copy(const std::string& program, const std::string& path) {
    fs::copy_file(program, path);
    return path;
}

struct Handler : MessageHandler {
    std::atomic<int>& closed;
    std::vector<MessageReply> kept;
    explicit Handler(std::atomic<int>& count) : closed(count) {}

    // False stands for an unknown selector: the connection then ends and the caller sees
    // `interrupted`, while the listener goes on.
    bool receive(const std::string& selector, MessageValues values, MessageReply reply) override {
        if (selector == "ping")
            reply({"pong"});
        else if (selector == "echo")
            reply(std::move(values));
        else if (selector == "silence")
            kept.push_back(std::move(reply));
        else
            return false;
        return true;
    }
    void connectionClosed() override { ++closed; }
};

class Messages : public testing::Test {
protected:
    TempFolder folder;
    std::string path = folder / "service";
    // Declared before `listener` and so destroyed after it, because handlers count through a
    // reference to it.
    std::atomic<int> closed = 0;
    std::unique_ptr<MessageListener> listener;
    std::atomic<uid_t> caller = 0;

    /// The service is there, and connections wait until `answer`.
    void SetUp() override {
        ASSERT_TRUE(CodeSignature::own()) << "the build signs this program";
        sockaddr_un address{.sun_family = AF_UNIX, .sun_path = {}};
        // `copy` writes no final zero; the zeroed `sun_path` supplies it, so the path has to be
        // shorter than that array.
        path.copy(address.sun_path, path.size());
        Descriptor socket(::socket(AF_UNIX, SOCK_STREAM | SOCK_CLOEXEC, 0));
        ASSERT_EQ(bind(socket.get(), reinterpret_cast<sockaddr*>(&address), sizeof(address)), 0);
        ASSERT_EQ(listen(socket.get(), 10), 0);
        listener =
            std::make_unique<MessageListener>(std::move(socket), requirement("org.example.app"), [&](Sender sender) {
                caller = sender.user;
                return std::make_shared<Handler>(closed);
            });
    }

    // `service` is the identifier the peer demands of this test program, not what the listener
    // demands of the peer. If the run fails, its error text is returned and fails the comparison.
    std::string ask(const std::string& program, const std::string& selector = "ping",
                    const std::string& service = "org.example.app.helper") {
        auto run = runProgram(program, {"ask", path, requirement(service), selector}, {.timeLimit = 10s});
        return run ? run->output : run.error();
    }
};

const std::string invalid = std::to_string(MessageError::invalid);

TEST_F(Messages, ServesTheRightProgramOnly) {
    listener->resume();
    EXPECT_EQ(ask(PEER_APP), "pong");
    EXPECT_EQ(caller, getuid());

    EXPECT_EQ(ask(PEER_STRANGER), invalid) << "another identifier";

    std::string otherKey = copy(PEER_APP, folder / "other-key");
    ASSERT_TRUE(signProgram(otherKey, SigningKey::random(), "org.example.app"));
    EXPECT_EQ(ask(otherKey), invalid) << "signed, but with another key";

    std::string changed = copy(PEER_APP, folder / "changed");
    // Opening with `in` and `out` keeps the rest of the file. The program still starts with this
    // byte changed, so it is the signature check that refuses it.
    std::fstream(changed, std::ios::in | std::ios::out | std::ios::binary).seekp(9) << 'x'; // padding that no one reads
    EXPECT_EQ(ask(changed), invalid) << "changed after signing";

    std::string copied = copy(PEER_STRANGER, folder / "copied");
    std::ifstream app(PEER_APP, std::ios::binary);
    std::string bytes(std::istreambuf_iterator<char>(app), {});
    // Appends the app's bytes from the last place where this text occurs up to the end. If it were
    // not found, `substr` would throw, so the test can't pass with nothing appended.
    std::ofstream(copied, std::ios::binary | std::ios::app) << bytes.substr(bytes.rfind("{\"certificate\""));
    EXPECT_EQ(ask(copied), invalid) << "the signature of another file";
}

TEST_F(Messages, RefusesWhoOnlyBecameTheRightProgram) {
    std::string output;
    // A thread, because `runProgram` waits for the peer to end while the peer waits for `resume`
    // below. `output` may be read only after `join`.
    std::thread attacker([&] {
        auto run = runProgram(PEER_STRANGER, {"disguise", path, PEER_APP}, {.timeLimit = 20s});
        output = run ? run->output : run.error();
    });
    // The service opens its door only then.
    for (int i = 0; i < 400 && !fs::exists(path + ".ready"); ++i)
        std::this_thread::sleep_for(50ms);
    listener->resume();
    attacker.join();
    EXPECT_EQ(output, "refused\n");
}

TEST_F(Messages, ServesAProcessOnlyWhileItRunsTheCheckedProgram) {
    listener->resume();
    // The peer is admitted as PEER_APP, then replaces itself by `program` and keeps the socket
    // open. The ping thus comes over an admitted connection, and only the program behind it
    // differs.
    auto become = [&](const char* program) {
        auto run =
            runProgram(PEER_APP, {"become", path, requirement("org.example.app.helper"), program}, {.timeLimit = 10s});
        return run ? run->output : run.error();
    };
    EXPECT_EQ(become(PEER_APP), "answered\n");
    EXPECT_EQ(become(PEER_STRANGER), "refused\n");
}

/// Whoever never answers the greeting would take the place of another caller. An admitted one may be silent for long.
TEST_F(Messages, LimitsTheTimeOfTheGreetingOnly) {
    listener->resume();
    auto run = runProgram(PEER_APP, {"dawdle", path, requirement("org.example.app.helper")}, {.timeLimit = 30s});
    EXPECT_EQ(run ? run->output : run.error(), "turned away, answered");
}

TEST_F(Messages, TheAppRefusesAnotherService) {
    listener->resume();
    EXPECT_EQ(ask(PEER_APP, "ping", "org.example.other"), std::to_string(MessageError::requirementNotMet));
}

TEST_F(Messages, AnUnknownSelectorEndsTheConnectionOnly) {
    listener->resume();
    EXPECT_EQ(ask(PEER_APP, "nonsense"), std::to_string(MessageError::interrupted));
    // The handler may hear of the end after the peer has already exited, so this waits up to 100 ×
    // 50 ms = 5 s.
    for (int i = 0; i < 100 && closed == 0; ++i)
        std::this_thread::sleep_for(50ms);
    EXPECT_EQ(closed, 1);
    EXPECT_EQ(ask(PEER_APP), "pong");
}

TEST(MessageForm, SurvivesTheRoad) {
    // The explicit length 3 keeps the zero byte inside the string. A missing value and an empty
    // one have to stay different.
    Message message{.id = 7, .selector = "save", .values = {std::string("a\0b", 3), std::nullopt, ""}};
    std::string bytes = message.encode();
    auto read = Message::decode(bytes);
    ASSERT_TRUE(read);
    EXPECT_EQ(read->values, message.values);
    EXPECT_EQ(read->selector, "save");
    for (size_t size = 0; size < bytes.size(); ++size)
        EXPECT_FALSE(Message::decode(bytes.substr(0, size))) << size;
    EXPECT_FALSE(Message::decode(bytes + "x"));
}

TEST(CodeRequirementText, OfAnotherFormIsMetByNobody) {
    Descriptor own(open("/proc/self/exe", O_RDONLY | O_CLOEXEC));
    const std::string good = requirement("org.example.app.helper");
    EXPECT_TRUE(CodeRequirement(good).isMetBy(own.get()));
    // `good.substr(27)` drops "anchor apple generic and " (25 characters) and the "id" of
    // "identifier". `requirement("org.example.app")` is well formed but names another program.
    for (const std::string& text : {std::string(), good + " ", good.substr(0, good.size() - 1), good.substr(27),
                                    requirement("org.example.app"), requirement("")})
        EXPECT_FALSE(CodeRequirement(text).isMetBy(own.get())) << text;
}

} // namespace
