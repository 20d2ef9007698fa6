/*
 * Passes file packets, ticks and ended connections to the upload receiver, and reports what became
 * of the file through PacketReceived.
 */
#include "ZuNetFileReceiver.h"

cZuNetFileReceiver::cZuNetFileReceiver(const std::string &Name, const QString &Folder)
    : cNetObject(Name, 0, true), mReceiver(Folder)
{
}

void cZuNetFileReceiver::EntrypointMessage(cZuNetMessage &Message)
{
    if (Message.mMethod != M_FILE_PACKET) {
        cNetObject::EntrypointMessage(Message);
        return;
    }
    const eFilePacket Packet = mReceiver.TakePacket(Message);
    // The answer goes out before the hook, so nothing an override does can change it.
    Reply(Message, cUploadReceiver::IsTaken(Packet));
    PacketReceived(Packet);
}

void cZuNetFileReceiver::ActionTick()
{
    // No message is waiting for an answer here, so only the hook learns that the file was given
    // up.
    if (mReceiver.ActionTick())
        PacketReceived(eFileFailed);
}

void cZuNetFileReceiver::ConnectionTerminated(UWORD ConnectionId, bool LostComms)
{
    cNetObject::ConnectionTerminated(ConnectionId, LostComms);
    if (mReceiver.ConnectionTerminated(ConnectionId))
        PacketReceived(eFileFailed);
}
