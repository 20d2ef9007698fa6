#pragma once

#include "model/protocol/StereoImage.h"
#include "unit/dsp/FPGAAudioProc.h"
#include "unit/objects/UnitDriver.h"
#include "unit/objects/UnitSettings.h"

class cStereoImageDriver;

/// How much of its own source, and how much of its partner's, an input of a stereo pair takes.
class cStereoImage : public cUnitSettings {
public:
    enum eSetting { eWidth, eMode };

    cStereoImage(const std::string &Name, bool Stereo, cStereoImageDriver &Driver, cNonVolatileStorageManager &Storage);
    ~cStereoImage() override;

    /// A change brings the defaults. A mono input takes only its own source, whatever its settings say.
    void SetStereo(bool Stereo);

protected:
    void Apply(int Setting) override;

private:
    cStereoImageDriver &mDriver;
    bool mStereo;
};

/// Writes the two gains of one input.
class cStereoImageDriver : public cUnitDriver<cStereoImage> {
public:
    cStereoImageDriver(UBYTE Input, bool Stereo, cNonVolatileStorageManager &Storage, cFPGAAudioProc &Processor);

    void SetStereoImage(UWORD Width, nStereoImage::eStereoImageMode Mode);

private:
    cFPGAAudioProc &mProcessor;
    const UBYTE mInput;
};

/// What pages see of the image of a stereo pair. The left input's settings hold; the right one is kept to them.
class cStereoImageIntermediate : public cNetObject {
public:
    cStereoImageIntermediate(const std::string &Name, const std::string &Left, const std::string &Right);
    ~cStereoImageIntermediate() override;

    void EntrypointMessage(cZuNetMessage &Message) override;
    void UpdateNewObject(UWORD ConnectionId, UWORD Handle, UWORD DestinationMethod, UWORD SourceMethod) override;

private:
    /// By cStereoImage::eSetting.
    SLONG mValues[2] = {nStereoImage::WIDTH.mDefault, nStereoImage::MODE.mDefault};
};
