#pragma once

#include "OptionCardDriverBase.h"
#include "PortBPlusDanteNetObject.h"

#include "model/expansion/OptionCardTypes.h"

/// The Dante card: reads its framed messages four bytes at a time, and tells it of one changed preamp a tick.
class cPortBPlusDante : public cOptionCardDriverBase {
public:
    cPortBPlusDante(const sUnitHardware &Hardware, const sOptionCardType &Type, cPortBSocketType &SocketTypes);

    void CreateNetObjects(cNonVolatileStorageManager &Storage) override;
    void TickEvent() override;

private:
    void Select(bool Selected);
    bool HasData() const;
    void AddRxData(const sSPIDevice::tBytes &Word);
    void SendMicPre(const cPortBPlusDanteNetObject::sPreamp &Preamp);

    const int mPreamps;
    cPortBSocketType &mSocketTypes;
    std::optional<cPortBPlusDanteNetObject> mNetObject;
    bool mIsSelected = false;
    UBYTE mSentCount = 0;

    enum { eHunting, eExpectingLength, eReceiving } mReception = eHunting;
    UWORD mLength = 0;
    std::vector<UBYTE> mMessage;
};
