#pragma once

#include "unit/board/SystemClock.h"
#include "zunet/objects/NetObject.h"

class cDateTimeDriver;

/// "Date Time Manager": tells and sets the unit's date and time. The clock of a user's computer is never set.
class cDateTimeManager : public cNetObject {
public:
    cDateTimeManager(cDateTimeDriver &Driver, cSystemClock &Clock);
    ~cDateTimeManager() override;

    void SyncDateTime();
    void EntrypointMessage(cZuNetMessage &Message) override;

private:
    void StoreDateTime(const cZuNetMessage &Message);

    cDateTimeDriver &mDriver;
    cSystemClock &mClock;
};

/// The clock of the board, in local time. Owns "Date Time Manager".
class cDateTimeDriver {
public:
    explicit cDateTimeDriver(cSystemClock &Clock) : mManager(*this, Clock) { }
    virtual ~cDateTimeDriver() = default;

    virtual void GetDateTime(UWORD &Year, UBYTE &Month, UBYTE &Day, UBYTE &Hour, UBYTE &Minute, UBYTE &Second) = 0;
    virtual void SetDateTime(UWORD Year, UBYTE Month, UBYTE Day, UBYTE Hour, UBYTE Minute, UBYTE Second) = 0;
    /// The system follows the board's clock.
    void SyncDateTime() { mManager.SyncDateTime(); }

private:
    cDateTimeManager mManager;
};

/// The Zem-64's. On a desktop the computer's clock stands in for the board's.
class cVarrowDateTimeDriver : public cDateTimeDriver {
public:
    using cDateTimeDriver::cDateTimeDriver;

    void GetDateTime(UWORD &Year, UBYTE &Month, UBYTE &Day, UBYTE &Hour, UBYTE &Minute, UBYTE &Second) override;
    void SetDateTime(UWORD, UBYTE, UBYTE, UBYTE, UBYTE, UBYTE) override { }
};

/// The other units' board has no clock of its own.
class cTindleDateTimeDriver : public cDateTimeDriver {
public:
    using cDateTimeDriver::cDateTimeDriver;

    void GetDateTime(UWORD &, UBYTE &, UBYTE &, UBYTE &, UBYTE &, UBYTE &) override { }
    void SetDateTime(UWORD, UBYTE, UBYTE, UBYTE, UBYTE, UBYTE) override { }
};
