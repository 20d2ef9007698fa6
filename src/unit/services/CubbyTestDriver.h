#pragma once

#include "unit/board/SPIMaster.h"

/// Looks for a test module on the expansion port, and tells the module whether it was understood.
class cCubbyTestDriver {
public:
    explicit cCubbyTestDriver(cSPIMasterBase &SPIMaster);

    bool IsPresent() const { return mPresent; }

private:
    bool mPresent;
};
