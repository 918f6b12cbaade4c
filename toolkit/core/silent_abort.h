#pragma once

namespace toolkit {

// Thrown to leave an operation without a word: nothing is logged and nothing shown. Not a std::exception,
// so that no ordinary handler swallows it; callHandler ends it.
struct SilentAbort
{
};

} // namespace toolkit
