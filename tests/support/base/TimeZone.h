#pragma once

#include <QByteArray>

#include <ctime>

/// Takes the computer to another time zone, and back in the end.
class cTimeZone {
public:
    explicit cTimeZone(const QByteArray &Zone) { Set(Zone); }
    ~cTimeZone() { Set(mBefore); }
    cTimeZone(const cTimeZone &) = delete;
    cTimeZone &operator=(const cTimeZone &) = delete;

private:
    static void Set(const QByteArray &Zone)
    {
        Zone.isNull() ? qunsetenv("TZ") : qputenv("TZ", Zone);
        tzset();
    }

    const QByteArray mBefore = qgetenv("TZ");
};
