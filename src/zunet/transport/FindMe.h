#pragma once

#include <QObject>
#include <QTimer>
#include <QUdpSocket>

/// The unit's side of discovery: announces itself every second on every
/// network, and answers who asks for it.
class cFindMe : public QObject {
    Q_OBJECT

public:
    /// Listen answers find requests, too.
    cFindMe(const QString &FindName, const QString &UnitName, const QString &Details, QObject *Parent, bool Listen);

    void SetUnitName(const QString &UnitName);

private:
    void UDPRead();
    void TimerFired();

    const QString mFindName;
    const QString mDetails;
    QByteArray mReply;
    QByteArray mAnnouncement;
    QUdpSocket mListeningSocket;
    QUdpSocket mAnnouncingSocket;
    QTimer mTimer;
};
