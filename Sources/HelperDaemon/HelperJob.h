#pragma once

#include <HelperProtocol/HelperActivity.h>
#include <HelperProtocol/HelperXPC.h>
#include <Messages/MessageListener.h>

#include <expected>
#include <memory>
#include <mutex>
#include <optional>
#include <string>
#include <string_view>

namespace norvale {

/// One message that carries work, from its arrival to its reply. It counts as running until it is answered, which
/// happens exactly once. Copies speak of the same job.
class HelperJob {
public:
    /// Nothing when the helper takes no more jobs: the message is then answered already.
    static std::optional<HelperJob> begin(std::string_view name, std::shared_ptr<HelperActivity> activity,
                                          mac::MessageReply reply);

    /// Reads the request. Nothing when it can't be read: the message is then answered already.
    template <class Request>
    std::optional<Request> request(const mac::MessageValues& values) const {
        auto request = [&]() -> std::expected<Request, std::string> {
            std::lock_guard lock(reading());
            bool isThere = !values.empty() && values.front();
            auto bytes = isThere ? std::string_view(*values.front()) : std::string_view();
            if (hasTooManyValues(bytes)) return std::unexpected("too many values");
            return decodePayload<Request>(bytes);
        }();
        if (request) return std::move(*request);
        refuse(request.error());
        return std::nullopt;
    }

    template <class Result>
    void answer(const Result& result) const {
        answer(HelperDataReply{.data = encodePayload(result)});
    }
    void answer(const HelperDataReply& reply) const;

private:
    struct State;
    explicit HelperJob(std::shared_ptr<State> state) : state_(std::move(state)) {}
    void refuse(const std::string& fault) const;
    /// Large requests take many times their size while they are read, so it is done for one at a time.
    static std::mutex& reading();
    static bool hasTooManyValues(std::string_view json);

    std::shared_ptr<State> state_;
};

} // namespace norvale
