#pragma once

#include <string>

/// An error trace fails the test that runs, unless the test expects it. Expect it before it can come: each expected
/// text must then come at least once, as a whole trace or a part of one.
void ExpectErrorTrace(const std::string &Text);
/// It need not come.
void AllowErrorTrace(const std::string &Text);

/// Called once, before the tests run.
void WatchErrorTraces();
