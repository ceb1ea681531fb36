#pragma once

#include <HelperProtocol/HelperPayloads.h>
#include <SafeDelete/DeletionReport.h>

#include <functional>

namespace norvale {

/// Removes system items for good and writes every outcome into the journal. Blocks.
DeletionReport runSystemClean(const SystemCleanRequest& request, std::function<bool()> isCancelled);

} // namespace norvale
