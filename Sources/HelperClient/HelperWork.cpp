/*
 * Puts the update gate in front of the helper calls. Both functions await checkOnce and then
 * either return its error without making the call or pass the call on to HelperCalls.
 */
#include "HelperWork.h"

#include "HelperUpdateGate.h"

namespace norvale {

mac::Task<HelperCallOutcome<std::string>> HelperWork::ping(HelperAddress helper) {
    // The gate gets a copy of the address, as the call below still needs it. Its error is the one
    // case in which the ping isn't sent.
    if (auto error = co_await HelperUpdateGate::shared().checkOnce(helper)) co_return std::unexpected(*error);
    co_return co_await HelperCalls::callPing(std::move(helper));
}

mac::Task<HelperCallOutcome<HelperDataReply>> HelperWork::askWithGate(HelperAddress helper,
                                                                      HelperXPC::Selector selector, std::string request,
                                                                      HelperCalls::CancelAction cancel) {
    if (auto error = co_await HelperUpdateGate::shared().checkOnce(helper)) co_return std::unexpected(*error);
    co_return co_await HelperCalls::callWithData(std::move(helper), selector, std::move(request), std::move(cancel));
}

} // namespace norvale
