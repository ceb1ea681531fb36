#pragma once

#include "SampleSession.h"

/// What the sample tells the user. Pure functions, so that a test can read every sentence.
namespace norvale::SampleTexts {

std::string searching(std::int64_t filesSeen);
/// "12 files · 3.4 GB"
std::string summary(const std::vector<SampleFile>& files);
std::string marked(const std::vector<SampleFile>& files);

} // namespace norvale::SampleTexts
