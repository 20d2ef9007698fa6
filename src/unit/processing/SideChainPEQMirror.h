#pragma once

#include "SideChainSettings.h"

#include "unit/objects/ObjectPart.h"

/// Stands between the pages and the side-chain filter of a channel or of a stereo pair, in the object that does so for
/// the whole block. Edits go to the left filter; the records with which it answers go to the right one, which designs
/// nothing.
class cSideChainPEQMirror : cObjectPart {
public:
    /// The filters' parameters have the same methods in all three objects. Right is empty for a mono channel.
    cSideChainPEQMirror(cNetObject &Object, UWORD FirstMethod, const std::string &Left, const std::string &Right);

    /// False when the parameter is not the filter's.
    bool EntrypointMessage(cZuNetMessage &Message);
    /// Records are not answered: only the left filter has them whole.
    bool UpdateNewObject(UWORD ConnectionId, UWORD Handle, UWORD DestinationMethod, UWORD SourceMethod);

private:
    void Link(const std::string &Source, const std::string &Destination, UWORD Parameter, bool Sync = false);

    sSideChainSettings mSettings;
};
