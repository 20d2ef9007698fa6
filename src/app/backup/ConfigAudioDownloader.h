#pragma once

#include "zunet/transport/ZuNetFileReceiver.h"

#include <QObject>

#include <atomic>

class cUnitCommands;

/// Fetches tracks of the unit into a folder, one after another. Built and deleted under the poll lock; its signals come
/// from the syscall thread.
class cConfigAudioDownloader : public QObject, public cZuNetFileReceiver {
    Q_OBJECT

public:
    cConfigAudioDownloader(cUnitCommands &Commands, const std::string &PlaybackManagerPath, const QString &Folder,
                           const std::vector<UWORD> &Tracks);
    ~cConfigAudioDownloader() override { Unregister(); }

    /// From 0 to 1. Any thread.
    double Progress() const { return mProgress; }

    void EntrypointMessage(cZuNetMessage &Message) override;
    /// The first tick begins the download.
    void ActionTick() override;

signals:
    void progressChanged();
    /// Once. Error is for the user, and empty when all tracks are there.
    void completed(const QString &Error);

protected:
    void PacketReceived(eFilePacket Packet) override;

private:
    void RequestNextTrack();
    void End(const QString &Error = {});

    cUnitCommands &mCommands;
    const std::string mPath;
    const QString mFolder;
    const std::vector<UWORD> mTracks;
    std::size_t mReceived = 0;
    enum { eNew, eRunning, eEnded } mState = eNew;
    int mSilentTicks = 0;
    std::atomic<double> mProgress = 0;
};
