/*
 * Finds its way through a property list whose objects refer to one another by their index in
 * `$objects`. read() checks that this list exists, and the other methods rely on it without asking
 * again. Lookups pass through follow(), which replaces a reference by the object it numbers. The
 * pointers handed out lead into `archive_`, and setField() turns such an address back into an
 * index.
 */
#include "KeyedArchive.h"

namespace mac {
namespace {

/// How often a URL may be relative to another one.
constexpr int mostBases = 4;

bool isAbsolute(std::string_view url) { return url.starts_with('/') || url.substr(0, url.find('/')).contains(':'); }

} // namespace

std::optional<KeyedArchive> KeyedArchive::read(std::string_view bytes) {
    auto list = PropertyList::parse(bytes);
    if (!list || list->text("$archiver") != "NSKeyedArchiver") return std::nullopt;
    const PropertyList* objects = list->find("$objects");
    if (!objects || !objects->array()) return std::nullopt;
    return KeyedArchive(std::move(*list));
}

const PropertyList* KeyedArchive::follow(const PropertyList* value) const {
    // Plain values stand for themselves. A reference is followed by one step, so objects that
    // refer to each other can't cause a loop here.
    if (!value || !value->uid()) return value;
    const auto number = *value->uid();
    // The first object stands for nothing.
    return number == 0 || number >= objects().size() ? nullptr : &objects()[number];
}

const PropertyList* KeyedArchive::root(std::string_view name) const {
    const PropertyList* roots = archive_.find("$top");
    return roots ? field(*roots, name) : nullptr;
}

const PropertyList* KeyedArchive::field(const PropertyList& object, std::string_view key) const {
    return follow(object.find(key));
}

std::string KeyedArchive::className(const PropertyList& object) const {
    const PropertyList* description = field(object, "$class");
    return description ? description->text("$classname").value_or("") : "";
}

std::optional<std::string> KeyedArchive::text(const PropertyList& object) const {
    if (object.string()) return *object.string();
    const std::string name = className(object);
    return name == "NSString" || name == "NSMutableString" ? object.text("NS.string") : std::nullopt;
}

std::optional<std::string> KeyedArchive::url(const PropertyList& object) const {
    std::string url;
    const PropertyList* part = &object;
    // Walks from the URL to its bases until the text is absolute or no base is left. The limit
    // ends a chain that leads back to itself.
    for (int bases = 0; part && !isAbsolute(url); part = field(*part, "NS.base")) {
        const PropertyList* relative = field(*part, "NS.relative");
        if (++bases > mostBases || className(*part) != "NSURL" || !relative || !relative->string()) return std::nullopt;
        url =
            url.empty() ? *relative->string() : relative->string()->substr(0, relative->string()->rfind('/') + 1) + url;
    }
    return url;
}

std::optional<std::vector<const PropertyList*>> KeyedArchive::list(const PropertyList& object) const {
    const std::string name = className(object);
    const PropertyList* numbers = object.find("NS.objects");
    if ((name != "NSArray" && name != "NSMutableArray") || !numbers || !numbers->array()) return std::nullopt;
    std::vector<const PropertyList*> elements;
    for (const PropertyList& number : *numbers->array()) {
        const PropertyList* element = follow(&number);
        // One reference to nothing refuses the whole list, so callers get no null elements.
        if (!element) return std::nullopt;
        elements.push_back(element);
    }
    return elements;
}

void KeyedArchive::setField(const PropertyList& object, const std::string& key, PropertyList value) {
    auto& objects = *archive_.dictionary()->find("$objects")->second.array();
    // `object` must be an element of `$objects` itself, as field() returns for a reference,
    // because its distance from the start is its index. The list keeps its size, so pointers to
    // other objects stay good.
    auto& changed = objects.at(static_cast<std::size_t>(&object - objects.data()));
    if (changed.dictionary()) changed.dictionary()->insert_or_assign(key, std::move(value));
}

} // namespace mac
