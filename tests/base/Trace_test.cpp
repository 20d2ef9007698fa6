#include "Trace.h"

#include "ErrorTraces.h"

#include <gtest/gtest.h>

TEST(ErrorTrace, ReachesItsObserverWithTheBareText)
{
    ExpectErrorTrace("Unit 7 is missing");
    ERR_TRACE("Unit %d is missing", 7);
}
