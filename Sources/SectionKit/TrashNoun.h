#pragma once

namespace norvale {

/// What a section removes: it decides the wording of the removal and of its history.
enum class TrashNoun { file, item, copy };

} // namespace norvale
