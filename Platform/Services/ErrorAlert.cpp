/*
 * Keeps the pointer to the shared alert, which is never null: a silent one stands in.
 */
#include "ErrorAlert.h"

namespace mac {

namespace {

struct NoAlert : ErrorAlert {
    void show(const std::string&, const std::string&) override {}
};

NoAlert none;
ErrorAlert* current = &none;

} // namespace

ErrorAlert& ErrorAlert::shared() { return *current; }
void ErrorAlert::setShared(ErrorAlert* alert) { current = alert ? alert : &none; }

} // namespace mac
