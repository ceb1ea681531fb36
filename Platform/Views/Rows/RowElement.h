#pragma once

#include "Element.h"
#include "Rows.h"

namespace mac {

/// One row with its highlight.
class RowElement : public Element {
public:
    RowElement(std::unique_ptr<Element> content, std::size_t number, std::uint64_t key, bool isSelected,
               const RowStyle& style);

    std::size_t row() const { return row_; }
    /// What the row was known by when it was built.
    std::uint64_t key() const { return key_; }
    /// What a screen reader does to select it.
    std::function<void()> select;
    /// Whether Tab stops at the controls inside.
    void letTabIn(bool isOpen) { controls_->letsTabIn = isOpen; }
    /// The controls inside that take the keyboard.
    std::vector<std::shared_ptr<FocusTarget>> controls() const;

    std::shared_ptr<FocusTarget> focusTarget() const override { return controls_; }
    const Accessibility* accessibility() const override;

protected:
    Size sizeThatFits(const Proposal& proposal) override;
    void arrange(Size size) override;
    void paint(Canvas& canvas) const override;

private:
    double margin() const { return style_.inset + style_.padding; }

    std::size_t row_;
    std::uint64_t key_;
    bool isSelected_;
    RowStyle style_;
    std::shared_ptr<FocusTarget> controls_ = std::make_shared<FocusTarget>(FocusTarget{.takesFocus = false});
    mutable Accessibility words_;
};

} // namespace mac
