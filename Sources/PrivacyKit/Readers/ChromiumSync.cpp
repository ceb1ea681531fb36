/*
 * Works out from Chrome's settings whether a kind of data goes to an account. state first settles
 * what can't be known and who isn't signed in, then reads the choices by one of two rules,
 * depending on "is_consented_primary_account". The lookups go through find, which accepts null and
 * values that are no objects, so they can be chained. The pointers they give lead into the JSON
 * that was passed in and live no longer than it does.
 */
#include "ChromiumSync.h"

#include <Data/Json.h>

#include <algorithm>

namespace norvale::ChromiumSync {
namespace {

using mac::Json;

const Json* find(const Json* json, std::string_view key) {
    if (!json || !json->is_object()) return nullptr;
    const auto value = json->find(key);
    return value == json->end() ? nullptr : &*value;
}

bool isTrue(const Json* json, std::string_view key) {
    const auto* value = find(json, key);
    return value && value->is_boolean() && value->get<bool>();
}

bool isSignedIn(const Json& info, const Json& preferences) {
    const auto* accounts = find(&preferences, "account_info");
    if (accounts && accounts->is_array() && !accounts->empty()) return true;
    const auto* user = find(&info, "user_name");
    return user && user->is_string() && !user->get_ref<const std::string&>().empty();
}

bool syncsWithProfile(const Json& sync, std::string_view kind) {
    const auto* everything = find(&sync, "keep_everything_synced");
    // Without the switch, or with one that is no boolean, everything counts as synced. Once it is
    // false, the kind needs its own true: with only "autofill" true, forms sync and "typed_urls"
    // doesn't.
    return !everything || !everything->is_boolean() || everything->get<bool>() || isTrue(&sync, kind);
}

/// An account that is signed in only for websites syncs what was chosen for it, and never forms.
bool syncsWithAccount(const Json& sync, std::string_view kind) {
    const auto* accounts = object(&sync, "selected_types_per_account");
    // One account with the key set to true is enough. The dot is part of the key, not a path.
    return kind == "typed_urls" && accounts && std::ranges::all_of(*accounts, &Json::is_object) &&
           std::ranges::any_of(*accounts, [](const Json& types) { return isTrue(&types, "sync.typed_urls"); });
}

} // namespace

const Json* object(const Json* json, std::string_view key) {
    const auto* value = find(json, key);
    return value && value->is_object() ? value : nullptr;
}

TraceSync state(std::string_view kind, const Json& info, const Json& preferences) {
    // Comes before the question of signing in: without the preferences, finding no account proves
    // nothing.
    if (!preferences.is_object()) return TraceSync::unknown;
    if (!isSignedIn(info, preferences)) return TraceSync::off;
    const auto* sync = object(&preferences, "sync");
    if (!sync) return TraceSync::unknown;
    const bool isOn =
        isTrue(&info, "is_consented_primary_account") ? syncsWithProfile(*sync, kind) : syncsWithAccount(*sync, kind);
    return isOn ? TraceSync::on : TraceSync::off;
}

} // namespace norvale::ChromiumSync
