/*
 * Keeps a list of all living work objects, which join and leave through constructor and
 * destructor.
 */
#include "RunningWork.h"

#include <algorithm>
#include <vector>

namespace norvale {

// Built at first use, so even static objects can register.
static std::vector<RunningWork*>& members() {
    static std::vector<RunningWork*> list;
    return list;
}

RunningWork::RunningWork() { members().push_back(this); }
RunningWork::~RunningWork() { std::erase(members(), this); }

std::span<RunningWork* const> RunningWork::all() { return members(); }
bool RunningWork::isUnderWay() { return std::ranges::any_of(all(), &RunningWork::mustFinish); }

} // namespace norvale
