#pragma once

#include <atomic>

/// Printf-style diagnostics from any thread: a line on standard output, a record in the event log, or both. Texts are
/// cut at 511 characters. No trace waits: a line for which the output has no room is lost. Call them through the macros
/// below, which add the caller's place and let the compiler check the format.
#define TRACE_FORMAT __attribute__((format(printf, 4, 5)))

void DebugTrace(const char *File, int Line, const char *Function, const char *Format, ...) TRACE_FORMAT;
void DebugErrTrace(const char *File, int Line, const char *Function, const char *Format, ...) TRACE_FORMAT;
void DebugNotifTrace(const char *File, int Line, const char *Function, const char *Format, ...) TRACE_FORMAT;
void DebugHistoryTrace(const char *File, int Line, const char *Function, const char *Format, ...) TRACE_FORMAT;
void DebugDiagnosticTrace(const char *File, int Line, const char *Function, const char *Format, ...) TRACE_FORMAT;

#undef TRACE_FORMAT

/// Standard output only.
#define TRACE(...) DebugTrace(__FILE__, __LINE__, __func__, __VA_ARGS__)
/// Standard output and the event log.
#define ERR_TRACE(...) DebugErrTrace(__FILE__, __LINE__, __func__, __VA_ARGS__)
#define NOTIF_TRACE(...) DebugNotifTrace(__FILE__, __LINE__, __func__, __VA_ARGS__)
#define HISTORY_TRACE(...) DebugHistoryTrace(__FILE__, __LINE__, __func__, __VA_ARGS__)
/// The event log only.
#define DIAGNOSTIC_TRACE(...) DebugDiagnosticTrace(__FILE__, __LINE__, __func__, __VA_ARGS__)

/// For the start of a program: whatever else it prints does not wait, either, for somebody who has stopped reading. Who
/// has gone does not end it.
void LetNoOutputWait();

/// Gets the lines of errors and notifications in place of standard output; null outside of tests, which fail on errors
/// that they don't expect.
inline std::atomic<void (*)(const char *Line)> gTraceObserver = nullptr;
