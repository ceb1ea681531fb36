/*
 * Embeds three files in the program's read-only data and hands them out as views, without copying.
 * The networks are whole byte ranges between two labels, while the means file is cut into runs of
 * floats. The views last as long as the program.
 */
#include "VisionData.h"

#include <utility>

// The linker takes the files over as they are. CMake says where the folder is.
#define VISION_DATA(name, file)                                                                                        \
    __asm__(".section .rodata\n.balign 64\n" #name ":\n.incbin \"" VISION_FOLDER "/" file "\"\n" #name                 \
            "_end:\n.byte 0\n.previous\n");                                                                            \
    extern "C" const char name[], name##_end[]

VISION_DATA(norvale_vision_trunk, "trunk.onnx");
VISION_DATA(norvale_vision_faces, "faces.onnx");
VISION_DATA(norvale_vision_means, "means.bin");

namespace mac::VisionData {

std::string_view trunkNetwork() { return {norvale_vision_trunk, norvale_vision_trunk_end}; }
std::string_view faceNetwork() { return {norvale_vision_faces, norvale_vision_faces_end}; }

Learned Learned::values() {
    const auto* values = reinterpret_cast<const float*>(norvale_vision_means);
    // Each call moves on through the file, so the calls below must keep the file's order.
    const auto next = [&](std::size_t count) { return std::span(std::exchange(values, values + count), count); };
    Learned learned;
    learned.content = next(512);
    learned.layout = next(176);
    learned.document = next(512);
    learned.documentOffset = next(1)[0];
    // One row for each of the 512 + 176 inputs, one column for each learned element of the print.
    learned.matrix = next(std::size_t{688} * 255);
    return learned;
}

} // namespace mac::VisionData
