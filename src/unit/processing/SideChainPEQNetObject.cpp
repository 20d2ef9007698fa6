/*
 * Puts a gate's side-chain filter on the network: one object for the filter itself, with the
 * driver that writes its sections to the audio processor, and one for the pages. Both objects
 * offer a message, or a request for a value, to their filter part first and fall back to the base
 * class when it returns false. An accepted edit that changes a section leaves through the driver's
 * UpdateCoefficients.
 */
#include "SideChainPEQNetObject.h"

namespace {
constexpr UBYTE STATUS_VERSION = 1;
}

cSideChainPEQNetObject::cSideChainPEQNetObject(const std::string &Name, cSideChainDriverInterface &Driver,
                                               cNonVolatileStorageManager &Storage, bool LoadDefaults)
    : cUnitObject(Name, sSideChainSettings::NUMBER_OF_PARAMETERS, true),
      mFilter(*this, FIRST_METHOD, Driver, Storage, LoadDefaults)
{
}

cSideChainPEQNetObject::~cSideChainPEQNetObject()
{
    // Done while mFilter still exists, as members are destroyed after this body.
    Unregister();
}

void cSideChainPEQNetObject::EntrypointMessage(cZuNetMessage &Message)
{
    if (!mFilter.EntrypointMessage(Message))
        cUnitObject::EntrypointMessage(Message);
}

void cSideChainPEQNetObject::UpdateNewObject(UWORD ConnectionId, UWORD Handle, UWORD DestinationMethod,
                                             UWORD SourceMethod)
{
    if (!mFilter.UpdateNewObject(ConnectionId, Handle, DestinationMethod, SourceMethod))
        cUnitObject::UpdateNewObject(ConnectionId, Handle, DestinationMethod, SourceMethod);
}

void cSideChainPEQNetObject::GetStatus(cFieldWriter &Status) const
{
    // The version goes first because SetStatus checks it; a changed layout of the settings needs a
    // new number.
    Status.Field(STATUS_VERSION);
    Status.Field(mFilter.GetSettings());
}

void cSideChainPEQNetObject::SetStatus(const cZuNetMessage &Status, bool)
{
    sSideChainSettings Settings;
    // A status that cannot be unpacked leaves the filter as it is.
    if (UnpackStatus(Status, STATUS_VERSION, "SideChainPEQ - Mismatch version numbers: %d", Settings))
        mFilter.SetSettings(Settings);
}

cSideChainPEQDriver::cSideChainPEQDriver(const std::string &Name, cNonVolatileStorageManager &Storage,
                                         cFPGAAudioProc &Processor, UWORD Base, bool LoadDefaults)
    : mProcessor(Processor), mBase(Base)
{
    // The filter writes its sections in its constructor, so creating the object can already call
    // UpdateCoefficients: mProcessor and mBase must be set before.
    CreateAudioObject<cSideChainPEQNetObject>(Name, *this, Storage, LoadDefaults);
}

void cSideChainPEQDriver::UpdateCoefficients(UBYTE Band, const sBiquadWords &Words)
{
    WriteSection(mProcessor, mBase, Band, Words);
}

cSideChainPEQIntermediate::cSideChainPEQIntermediate(const std::string &Name, const std::string &Left,
                                                     const std::string &Right)
    : cNetObject(Name, sSideChainSettings::NUMBER_OF_PARAMETERS),
      mFilter(*this, cSideChainPEQNetObject::FIRST_METHOD, Left, Right)
{
}

cSideChainPEQIntermediate::~cSideChainPEQIntermediate()
{
    Unregister();
}

void cSideChainPEQIntermediate::EntrypointMessage(cZuNetMessage &Message)
{
    if (!mFilter.EntrypointMessage(Message))
        cNetObject::EntrypointMessage(Message);
}

void cSideChainPEQIntermediate::UpdateNewObject(UWORD ConnectionId, UWORD Handle, UWORD DestinationMethod,
                                                UWORD SourceMethod)
{
    if (!mFilter.UpdateNewObject(ConnectionId, Handle, DestinationMethod, SourceMethod))
        cNetObject::UpdateNewObject(ConnectionId, Handle, DestinationMethod, SourceMethod);
}
