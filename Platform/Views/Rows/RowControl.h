#pragma once

#include "RowStrip.h"

namespace mac {

/// Turns clicks and keys into changes of the selection, and into actions.
class RowControl {
public:
    RowControl(Rows rows, std::shared_ptr<RowMemory> memory, std::function<void()> scrolled) :
        rows_(std::move(rows)), memory_(std::move(memory)), scrolled_(std::move(scrolled)) {}

    void press(const PointerEvent& event);
    void selectOnly(std::size_t row);
    bool openMenu(const PointerEvent& event);
    bool key(const KeyEvent& event);
    /// Return that no default button wanted.
    void confirm();
    /// Where the keys act: the selected row, of several the one that was reached last.
    std::optional<Rect> selectedPart() const;
    /// The row that the open menu is about, unless the selection shows it.
    std::optional<Rect> partWithMenu() const;

private:
    RowSelection::Rows selectable() const;
    RowSelection& selection();
    bool apply(std::optional<RowSelection::Change> change);
    std::optional<std::size_t> rowAt(Point point) const;
    Rect visiblePart(const RowMemory::Seen& row) const;
    std::vector<std::size_t> selected();
    std::vector<std::size_t> actedOn(std::optional<std::size_t> row);

    bool type(const KeyEvent& event);
    bool open(bool opens);
    bool keyInRow(const RowStrip::Control& control, const KeyEvent& event);
    bool tabIn(bool isUpwards);
    bool tabOut(const RowStrip::Control& control, bool isUpwards);
    bool goOn(const RowStrip::Control& control, const KeyChord& chord);

    Rows rows_;
    std::shared_ptr<RowMemory> memory_;
    std::function<void()> scrolled_;
};

} // namespace mac
