/*
 * Collects the parts of a download in one byte array, emptied through the clearing hook and read
 * as a copy.
 */
#pragma once

#include "CustomControllerConfigClient.h"

/// A client that keeps what it has downloaded in memory.
class cEditorCustomControllerConfigClient : public cCustomControllerConfigClient {
public:
    using cCustomControllerConfigClient::cCustomControllerConfigClient;
    ~cEditorCustomControllerConfigClient() override { Unregister(); }

    QByteArray DownloadedConfigData() const
    {
        // The parts are appended under the same lock.
        const cPollLock Lock;
        return mData;
    }

private:
    void ClearDownloadedConfigDataStorage() override { mData.clear(); }
    bool AddToDownloadedConfigDataStorage(const QByteArray &Data) override
    {
        mData += Data;
        return true;
    }

    QByteArray mData;
};
