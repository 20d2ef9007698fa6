/*
 * Stores the ballistics before making the cMeterNet that reads them through Ballistics().
 */
#include "MeterDisplayDriverBase.h"

#include "MeterNet.h"

cMeterDisplayDriverBase::cMeterDisplayDriverBase(const std::string &Name, const sMeterBallistics &Ballistics)
    : mBallistics(Ballistics)
{
    CreateAudioObject<cMeterNet>(Name, *this);
}
