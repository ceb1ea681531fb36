// A program that only runs: it stands for the apps and services of the private Mac that other programs look for among
// the running ones.

#include <unistd.h>

int main() {
    while (true)
        pause();
}
