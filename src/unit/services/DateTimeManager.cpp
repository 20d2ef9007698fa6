#include "DateTimeManager.h"

#include "base/Trace.h"

#include <QDateTime>

namespace {

constexpr UWORD M_STORE_DATE_TIME = NON_PARAMETER_BASE;
constexpr UWORD M_GET_DATE_TIME = NON_PARAMETER_BASE + 1;

/// Local time, as messages and drivers give it.
struct sDateTime {
    UWORD mYear = 0;
    UBYTE mMonth = 0;
    UBYTE mDay = 0;
    UBYTE mHour = 0;
    UBYTE mMinute = 0;
    UBYTE mSecond = 0;

    static sDateTime Now()
    {
        const QDateTime Now = QDateTime::currentDateTime();
        const QDate Date = Now.date();
        const QTime Time = Now.time();
        return {UWORD(Date.year()), UBYTE(Date.month()),  UBYTE(Date.day()),
                UBYTE(Time.hour()), UBYTE(Time.minute()), UBYTE(Time.second())};
    }

    bool IsValid() const { return QDate::isValid(mYear, mMonth, mDay) && QTime::isValid(mHour, mMinute, mSecond); }

    std::string Text() const
    {
        return QDateTime({mYear, mMonth, mDay}, {mHour, mMinute, mSecond})
            .toString("dd/MM/yyyy hh:mm:ss")
            .toStdString();
    }

    template <class tRecord, class tFields>
    static void Fields(tRecord &Record, tFields &Fields)
    {
        Fields.Field(Record.mYear);
        Fields.Field(Record.mMonth);
        Fields.Field(Record.mDay);
        Fields.Field(Record.mHour);
        Fields.Field(Record.mMinute);
        Fields.Field(Record.mSecond);
    }
};

} // namespace

cDateTimeManager::cDateTimeManager(cDateTimeDriver &Driver) : cNetObject("Date Time Manager", 0), mDriver(Driver)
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
    DIAGNOSTIC_TRACE("RTC system time is %s ", Clock.Text().c_str());
}

void cDateTimeManager::EntrypointMessage(cZuNetMessage &Message)
{
    switch (Message.mMethod) {
    case M_STORE_DATE_TIME:
        StoreDateTime(Message);
        break;
    case M_GET_DATE_TIME:
        SendValues(Message.mConnectionId, Message.mSource, M_REPLY_OK, sDateTime::Now());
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
    DIAGNOSTIC_TRACE("Set new system time: %s ", New.Text().c_str());
}

void cVarrowDateTimeDriver::GetDateTime(UWORD &Year, UBYTE &Month, UBYTE &Day, UBYTE &Hour, UBYTE &Minute,
                                        UBYTE &Second)
{
    const sDateTime Now = sDateTime::Now();
    Year = Now.mYear;
    Month = Now.mMonth;
    Day = Now.mDay;
    Hour = Now.mHour;
    Minute = Now.mMinute;
    Second = Now.mSecond;
}
