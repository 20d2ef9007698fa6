#include "DateTimeManager.h"

#include "base/Trace.h"
#include "model/protocol/DateTime.h"

using nDateTime::sDateTime;

namespace {

QByteArray TextOf(const sDateTime &Time)
{
    return Time.In(Qt::UTC).toString("dd/MM/yyyy hh:mm:ss").toUtf8();
}

} // namespace

cDateTimeManager::cDateTimeManager(cDateTimeDriver &Driver, cSystemClock &Clock)
    : cNetObject(nDateTime::OBJECT.mName, 0), mDriver(Driver), mClock(Clock)
{
}

cDateTimeManager::~cDateTimeManager()
{
    Unregister();
}

void cDateTimeManager::SyncDateTime()
{
    sDateTime Clock;
    mDriver.GetDateTime(Clock.mYear, Clock.mMonth, Clock.mDay, Clock.mHour, Clock.mMinute, Clock.mSecond);
    DIAGNOSTIC_TRACE("RTC system time is %s ", TextOf(Clock).constData());
}

void cDateTimeManager::EntrypointMessage(cZuNetMessage &Message)
{
    switch (Message.mMethod) {
    case nDateTime::M_STORE_DATE_TIME:
        StoreDateTime(Message);
        break;
    case nDateTime::M_GET_DATE_TIME:
        SendValues(Message.mConnectionId, Message.mSource, M_REPLY_OK, sDateTime::Of(mClock.Now()));
        break;
    default:
        cNetObject::EntrypointMessage(Message);
    }
}

void cDateTimeManager::StoreDateTime(const cZuNetMessage &Message)
{
    sDateTime New;
    if (!Message.GetValues(New))
        return;
    if (!New.IsValid()) {
        ERR_TRACE("Invalid date or time: %d-%d-%d %d:%d:%d", New.mYear, New.mMonth, New.mDay, New.mHour, New.mMinute,
                  New.mSecond);
        return;
    }
    mDriver.SetDateTime(New.mYear, New.mMonth, New.mDay, New.mHour, New.mMinute, New.mSecond);
    mClock.Set(New.In(Qt::LocalTime));
    DIAGNOSTIC_TRACE("Set new system time: %s ", TextOf(New).constData());
}

void cVarrowDateTimeDriver::GetDateTime(UWORD &Year, UBYTE &Month, UBYTE &Day, UBYTE &Hour, UBYTE &Minute,
                                        UBYTE &Second)
{
    const sDateTime Now = sDateTime::Of(QDateTime::currentDateTime());
    Year = Now.mYear;
    Month = Now.mMonth;
    Day = Now.mDay;
    Hour = Now.mHour;
    Minute = Now.mMinute;
    Second = Now.mSecond;
}
