/*
 * Hands the whole helper process over to HelperDaemon's own main.
 */
#include <HelperDaemon/HelperDaemon.h>

int main() { norvale::HelperDaemon::main(); }
