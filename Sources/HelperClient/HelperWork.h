#pragma once

#include "HelperCalls.h"

#include <SafeDelete/DeletionReport.h>

#include <optional>

/// What the calls that carry work have in common.
namespace norvale::HelperWork {

/// Waits for the update gate, then asks for a sign of life.
mac::Task<HelperCallOutcome<std::string>> ping(HelperAddress helper);

/// Waits for the update gate, then sends the request and reads the reply's JSON. Whatever goes wrong is a text: the
/// call's, the helper's own, or `unreadable`. Readable data counts, also when a text came with it.
template <class Result, class Request>
mac::Task<HelperCallOutcome<Result>> ask(HelperAddress helper, HelperXPC::Selector selector, Request request,
                                         std::string unreadable, HelperCalls::CancelAction cancel = {});

/// The same with the request's and the reply's JSON as bytes.
mac::Task<HelperCallOutcome<HelperDataReply>> askWithGate(HelperAddress helper, HelperXPC::Selector selector,
                                                          std::string request, HelperCalls::CancelAction cancel);

/// Every request failed for the same reason.
inline DeletionReport failed(const std::vector<DeletionRequest>& requests, const std::string& text, bool dryRun) {
    return DeletionReport::same(requests, DeletionResult::failure(0, text), dryRun);
}

template <class Result, class Request>
mac::Task<HelperCallOutcome<Result>> ask(HelperAddress helper, HelperXPC::Selector selector, Request request,
                                         std::string unreadable, HelperCalls::CancelAction cancel) {
    auto bytes = co_await mac::onWorker([&] { return encodePayload(request); });
    auto reply = co_await askWithGate(std::move(helper), selector, std::move(bytes), std::move(cancel));
    if (!reply) co_return std::unexpected(reply.error());
    if (reply->data) {
        auto result = co_await mac::onWorker([&] { return decodePayload<Result>(*reply->data); });
        if (result) co_return std::move(*result);
    }
    co_return std::unexpected(HelperCallError{reply->error.value_or(unreadable)});
}

} // namespace norvale::HelperWork
