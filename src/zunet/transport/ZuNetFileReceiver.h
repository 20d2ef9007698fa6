#pragma once

#include "UploadReceiver.h"

#include "zunet/objects/NetObject.h"

/// A net object that receives files into a folder.
class cZuNetFileReceiver : public cNetObject {
public:
    static constexpr UWORD M_FILE_PACKET = NON_PARAMETER_BASE;

    cZuNetFileReceiver(const std::string &Name, const QString &Folder);
    ~cZuNetFileReceiver() override { Unregister(); }

    void EntrypointMessage(cZuNetMessage &Message) override;
    void ActionTick() override;
    void ConnectionTerminated(UWORD ConnectionId, bool LostComms) override;

protected:
    /// Called after each packet, and with eFileFailed when the sender has gone.
    virtual void PacketReceived(eFilePacket) { }
    const cUploadReceiver &Receiver() const { return mReceiver; }

private:
    cUploadReceiver mReceiver;
};
