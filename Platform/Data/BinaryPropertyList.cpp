#include <Data/PropertyListReaders.h>

#include <bit>

#include <Data/ReferenceDate.h>
#include <Data/Utf8.h>

namespace mac {

namespace {

constexpr size_t trailerSize = 32;

/// Thrown inside this file only.
struct Fault {
    std::string_view message;
};

class Reader {
public:
    explicit Reader(std::string_view bytes) : bytes_(bytes), budget_((size_t{64} << 20) + bytes.size() * valueCost) {
        if (bytes.size() < 8 + trailerSize) throw Fault("the binary property list is cut off");
        const size_t trailer = bytes.size() - trailerSize;
        offsetSize_ = number(trailer + 6, 1);
        referenceSize_ = number(trailer + 7, 1);
        objectCount_ = number(trailer + 8, 8);
        top_ = number(trailer + 16, 8);
        offsetTable_ = number(trailer + 24, 8);
        const bool isSound = offsetSize_ >= 1 && offsetSize_ <= 8 && referenceSize_ >= 1 && referenceSize_ <= 8 &&
                             offsetTable_ < trailer && objectCount_ <= (trailer - offsetTable_) / offsetSize_;
        if (!isSound) throw Fault("the binary property list's trailer is damaged");
    }

    PropertyList readTop() { return readObject(top_, 0); }

private:
    /// What a value counts for beside its text. A sound list has fewer values than bytes, so only lists that unfold
    /// from values used again and again exceed the budget.
    static constexpr size_t valueCost = 64;

    PropertyList readObject(uint64_t index, int depth) {
        if (depth > deepestPropertyList) throw Fault(PropertyList::tooLarge);
        if (index >= objectCount_) throw Fault("a value of the binary property list is missing");
        spend(valueCost);

        const uint64_t start = number(offsetTable_ + index * offsetSize_, offsetSize_);
        const uint64_t marker = number(start, 1);
        const uint64_t low = marker & 0x0F;
        switch (marker >> 4) {
        case 0x0: return readConstant(marker);
        case 0x1: return readInteger(start + 1, low);
        case 0x2: return readReal(start + 1, low);
        case 0x3: return dateSince2001(std::bit_cast<double>(number(start + 1, 8)));
        case 0x8: return PropertyList::Uid{number(start + 1, std::min<uint64_t>(low + 1, 8))};
        default: break;
        }

        const auto [count, contents] = readCount(start + 1, low);
        switch (marker >> 4) {
        case 0x4: return PropertyList::Data{std::string(slice(contents, count, 1))};
        case 0x5:
        case 0x7: return repairText(slice(contents, count, 1));
        case 0x6: return readWideText(slice(contents, count, 2));
        case 0xA:
        case 0xB:
        case 0xC: return readArray(contents, count, depth);
        case 0xD: return readDictionary(contents, count, depth);
        default: throw Fault("the binary property list has a value of an unknown kind");
        }
    }

    PropertyList readConstant(uint64_t marker) {
        if (marker == 0x08) return false;
        if (marker == 0x09) return true;
        if (marker == 0x00) return std::string(); // "null", which has no counterpart in the other forms
        throw Fault("the binary property list has a value of an unknown kind");
    }

    PropertyList readInteger(uint64_t start, uint64_t sizePower) {
        if (sizePower < 3) return number(start, uint64_t{1} << sizePower);
        if (sizePower == 3) return static_cast<int64_t>(number(start, 8));
        if (sizePower == 4) return number(start + 8, 8); // of sixteen bytes, only the lower half is in use
        throw Fault("the binary property list has a number of an unknown size");
    }

    PropertyList readReal(uint64_t start, uint64_t sizePower) {
        if (sizePower == 2) return double{std::bit_cast<float>(static_cast<uint32_t>(number(start, 4)))};
        if (sizePower == 3) return std::bit_cast<double>(number(start, 8));
        throw Fault("the binary property list has a number of an unknown size");
    }

    PropertyList readWideText(std::string_view units) {
        // The byte-order mark makes the shared decoder take the units for what they are.
        return propertyListText("\xFE\xFF" + std::string(units));
    }

    PropertyList readArray(uint64_t contents, uint64_t count, int depth) {
        slice(contents, count, referenceSize_);
        PropertyList::Array array;
        for (uint64_t index = 0; index < count; ++index)
            array.push_back(readObject(reference(contents, index), depth + 1));
        return array;
    }

    PropertyList readDictionary(uint64_t contents, uint64_t count, int depth) {
        slice(contents, count, referenceSize_ * 2);
        PropertyList::Dictionary dictionary;
        for (uint64_t index = 0; index < count; ++index) {
            const PropertyList key = readObject(reference(contents, index), depth + 1);
            if (!key.string()) throw Fault("a key of the binary property list is not a text");
            dictionary.insert_or_assign(*key.string(), readObject(reference(contents, count + index), depth + 1));
        }
        return dictionary;
    }

    uint64_t reference(uint64_t contents, uint64_t index) const {
        return number(contents + index * referenceSize_, referenceSize_);
    }

    struct Count {
        uint64_t count;
        uint64_t contents;
    };

    /// Counts from 15 on follow as an integer of their own.
    Count readCount(uint64_t start, uint64_t low) const {
        if (low < 15) return {low, start};
        const uint64_t marker = number(start, 1);
        if (marker >> 4 != 0x1 || (marker & 0x0F) > 3) throw Fault("the binary property list has a damaged count");
        const uint64_t size = uint64_t{1} << (marker & 0x0F);
        return {number(start + 1, size), start + 1 + size};
    }

    uint64_t number(uint64_t start, uint64_t size) const {
        if (start > bytes_.size() || size > bytes_.size() - start) throw Fault("the binary property list is cut off");
        uint64_t value = 0;
        for (char byte : bytes_.substr(start, size))
            value = value << 8 | static_cast<unsigned char>(byte);
        return value;
    }

    std::string_view slice(uint64_t start, uint64_t count, uint64_t unitSize) {
        const uint64_t end = bytes_.size() - trailerSize;
        if (start > end || count > (end - start) / unitSize) throw Fault("the binary property list is cut off");
        spend(count * unitSize);
        return bytes_.substr(start, count * unitSize);
    }

    void spend(size_t cost) {
        if (cost > budget_) throw Fault(PropertyList::tooLarge);
        budget_ -= cost;
    }

    std::string_view bytes_;
    size_t budget_;
    uint64_t offsetSize_ = 0, referenceSize_ = 0, objectCount_ = 0, top_ = 0, offsetTable_ = 0;
};

} // namespace

PropertyListResult readBinaryPropertyList(std::string_view bytes) {
    try {
        return Reader(bytes).readTop();
    } catch (const Fault& fault) {
        return std::unexpected(std::string(fault.message));
    }
}

} // namespace mac
