#pragma once

namespace platform {

// Gives memory that the program has freed back to the system. The allocator keeps much of it after something large.
void returnFreeMemory();

} // namespace platform
