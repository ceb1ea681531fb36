/*
 * Sets the string tables of the app's bundle before the first test runs; gtest owns the registered
 * object.
 */
#include <Services/Bundle.h>

#include <gtest/gtest.h>

namespace {

struct AppTexts : testing::Environment {
    void SetUp() override { mac::setStringTables(mac::Bundle(NORVALE_APP).stringTables()); }
};

[[maybe_unused]] const auto* appTexts = testing::AddGlobalTestEnvironment(new AppTexts);

} // namespace
