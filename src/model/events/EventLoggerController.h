#pragma once

#include "base/ThreadController.h"

#include <memory>

class cBaseEventLogger;

/// Owns the event logger and its thread. While it lives, everything that is reported goes to that logger; what was
/// reported before its end is still logged.
class cEventLoggerController : public cThreadController {
    Q_OBJECT

public:
    explicit cEventLoggerController(cBaseEventLogger *Logger);
    ~cEventLoggerController() override;

    /// With the logger of this program.
    static std::unique_ptr<cEventLoggerController> InitEventLogger();

private:
    cBaseEventLogger *mLogger;
};
