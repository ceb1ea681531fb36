#pragma once

#include <functional>
#include <optional>
#include <string>

#include "State.h"
#include "View.h"

namespace mac {

struct TextFieldOptions {
    /// Follows the keyboard and moves it: setting it to true puts the cursor into the field.
    std::optional<Binding<bool>> isFocused;
    /// Return was pressed.
    std::function<void()> submit;
    /// Escape empties the field, as in a search.
    bool clearsOnEscape = false;
};

/// One line of text to edit, without a frame: what is around it gives it its look. Font and colour are those of the
/// texts there.
///
///     TextField("Search", session.searchText, {.clearsOnEscape = true}).padding(6).background(Capsule().fill(…))
struct TextField : View {
    TextField(std::string placeholder, Binding<std::string> text, TextFieldOptions options = {});
};

/// The platform's text field: white, with an edge and a ring while it has the keyboard.
struct BorderedTextField : View {
    BorderedTextField(std::string placeholder, Binding<std::string> text, TextFieldOptions options = {});
};

} // namespace mac
