#pragma once

#include "Context.h"
#include "RowElement.h"
#include "RowMemory.h"

namespace mac {

/// The visible rows: builds those that come into view and lets go of those that leave it.
class RowStrip : public Element {
public:
    /// `area` has the keyboard while no control inside a row has it.
    RowStrip(Rows rows, const Context& context, std::shared_ptr<RowMemory> memory, std::shared_ptr<FocusTarget> area);
    ~RowStrip() override;

    /// What a screen reader does to select a row.
    std::function<void(std::size_t row)> select;

    /// The control that has the keyboard.
    struct Control {
        RowElement* row;
        /// Its place among those of the row.
        std::size_t number, count;
    };
    std::optional<Control> control() const;
    /// The rows that are there, from top to bottom.
    std::vector<RowElement*> shown() const;

    bool clips() const override { return true; }
    bool letsThrough(Point point) const override { return bounds().contains(point); }
    void bringIntoView(const Rect& area) override;

protected:
    void arrange(Size size) override;
    void paint(Canvas& canvas) const override;

private:
    using Elements = std::vector<std::unique_ptr<Element>>;

    /// The row of that control.
    std::optional<RowMemory::Seen> withKeyboard() const;
    void takeOver();
    bool layOut(Size size, Elements& before, Elements& now);
    void keepRowWithKeyboard(Elements& before, Elements& now);
    void letKeyboardIn();
    /// Of any row, also one that can't be seen.
    std::vector<std::shared_ptr<FocusTarget>> controlsOf(std::size_t row);
    void giveKeyboard(const RowMemory::WantedControl& wanted);
    std::unique_ptr<Element> build(std::size_t row);
    std::unique_ptr<Element> take(std::size_t row, Elements& before);

    Rows rows_;
    Context context_;
    std::shared_ptr<RowMemory> memory_;
    std::shared_ptr<FocusTarget> area_;
    /// The row whose control has the keyboard, which stays even when it is scrolled away.
    std::optional<RowMemory::Seen> withKeyboard_;
    bool isNew_ = true;
};

} // namespace mac
