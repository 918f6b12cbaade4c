#pragma once

#include "log_writer.h"
#include "toolkit/core/silent_abort.h"

#include <stdexcept>
#include <utility>

// The convention of every routine body: what it throws is logged under its name and raised again. SilentAbort
// passes without a word.
//   return guarded("tFrmScheda.CaricaXml", "Generico", stackCode, [&] { … });
template<typename Body>
decltype(auto) guarded(const char *routine, const QString &category, const QString &windowCode, Body &&body)
{
    try {
        return std::forward<Body>(body)();
    } catch (const toolkit::SilentAbort &) {
        throw;
    } catch (const std::exception &error) {
        LogError(QString::fromUtf8(routine), category, windowCode, &error);
        throw;
    }
}

template<typename Body>
decltype(auto) guarded(const char *routine, Body &&body)
{
    return guarded(routine, QStringLiteral("Generico"), QString(), std::forward<Body>(body));
}
