/*
 * Makes the net object of a switch and ties its value to parameters of other objects, in either
 * direction. The links are made for M_SWITCH_VALUE, not for the delta method.
 */
#include "SwitchBaseDriver.h"

#include "SwitchObject.h"

cSwitchBaseDriver::cSwitchBaseDriver(const std::string &Name, bool Scan)
{
    CreateAudioObject<cSwitchObject>(Name, *this, Scan);
}

void cSwitchBaseDriver::Link(const std::string &Path, UWORD Parameter, bool Remove, bool Sync, bool Bidirectional)
{
    LinkParameter(M_SWITCH_VALUE, Path, Parameter, {Remove, Sync, Bidirectional});
}

void cSwitchBaseDriver::ReverseLink(const std::string &Path, UWORD Parameter, bool Remove, bool Sync,
                                    bool Bidirectional)
{
    ReverseLinkParameter(M_SWITCH_VALUE, Path, Parameter, {Remove, Sync, Bidirectional});
}
