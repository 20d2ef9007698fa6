#pragma once

#include "model/protocol/WallControllers.h"
#include "zunet/objects/ZuNetMessage.h"

#include <QFile>

/// The packaged firmware of a model of wall controller, on its way to one of them.
class cIPCtlrFirmware {
public:
    /// So many letters of a version count.
    static constexpr int VERSION_LENGTH = 6;

    /// Null when a controller of that version stays as it is: it is up to date or a development build, or nothing is
    /// packaged.
    static std::unique_ptr<cIPCtlrFirmware> OpenFor(eIPControllerManagerType Model, const std::string &Version);

    /// The sum of all bytes, and their number.
    void PackHeader(cZuNetMessage &Message);
    /// False, with a trace, when the file can't be read any more.
    bool PackNextBlock(cZuNetMessage &Message);
    bool IsAllPacked() const { return mImage.atEnd(); }

private:
    QFile mImage;
};
