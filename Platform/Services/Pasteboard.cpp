/*
 * Until setGeneral is given a pasteboard, and again after null, texts go to one string in memory,
 * which outlasts the switch to another pasteboard.
 */
#include "Pasteboard.h"

namespace mac {

namespace {

struct OwnPasteboard : Pasteboard {
    std::string copied;
    void setText(const std::string& text) override { copied = text; }
    std::string text() const override { return copied; }
};

OwnPasteboard own;
Pasteboard* current = &own;

} // namespace

Pasteboard& Pasteboard::general() { return *current; }
void Pasteboard::setGeneral(Pasteboard* pasteboard) { current = pasteboard ? pasteboard : &own; }

} // namespace mac
