/*
 * Runs a complete unit inside a test and keeps the words that its DSP would hold in a map that the
 * test can read. Start() builds the unit and waits until the links are made; after that, each
 * Send() delivers its message before it returns, so that the effects can be checked next.
 * Building, ticking and destroying the unit take the poll lock, which is let go before messages
 * are delivered.
 */
#pragma once

#include "MessagingCoreTest.h"

#include "base/FileLocations.h"
#include "unit/assembly/VelBox.h"
#include "zunet/objects/RegistryRouter.h"

#include <QTemporaryDir>

#include <map>

/// What the DSP holds after all commands so far, by processor and address.
class cDSPMemory : public cFDSPDriver {
public:
    using tWords = std::map<std::pair<int, ULONG>, ULONG>;

    explicit cDSPMemory(tWords &Words) : mWords(Words) { }

    // Words fill successive addresses: three at 0x10 go to 0x10, 0x11 and 0x12. On the mixer a
    // first word below 0x10 removes its entry again, as the low four bits don't count.
    void SetDSPCommand(eFPGAProcessors Processor, ULONG Address, const ULONG *Words, UBYTE Count) override
    {
        for (ULONG i = 0; i < Count; ++i)
            mWords[{Processor, Address + i}] = Words[i];
        // A crosspoint that is silent again is as one that was never written.
        if (Processor == PROCESSOR_MIXER && Words[0] >> 4 == 0)
            mWords.erase({Processor, Address});
    }

private:
    tWords &mWords;
};

/// Whole units, with stored memory in a folder of their own.
class cVelBoxTest : public cMessagingCoreTest {
protected:
    // The unit has to go under the poll lock, which destroying the member by itself would not
    // take.
    ~cVelBoxTest() override { Stop(); }

    void Start(nZemUnitType::eZemUnitType UnitType, const QString &Folder = "Unit")
    {
        cFileLocations::SetRoot(mFolder.filePath(Folder));
        cFileLocations::ConfigureForUnitType(UnitType);
        // The driver writes into this same map, so it is emptied before the new unit can write.
        mDSPWords.clear();
        {
            const cPollLock Lock;
            mUnit = std::make_unique<cVelBox>(UnitType, mHardware);
            mUnit->Initialise("Hall");
        }
        WaitForLinks();
    }

    void Stop()
    {
        const cPollLock Lock;
        mUnit.reset();
    }

    void TickHardware(int Ticks = 1)
    {
        for (int i = 0; i < Ticks; ++i) {
            {
                const cPollLock Lock;
                mUnit->TickEvent();
            }
            Deliver();
        }
    }

    /// Until the last word of a start is written: the generators begin in silence.
    static void WaitForSound() { Tick(20); }

    static void WaitForLinks()
    {
        do {
            Tick();
        } while (gSystemBuilder->IsBusy());
    }

    /// All objects, by name.
    std::map<std::string, UWORD> Registry()
    {
        std::map<std::string, UWORD> Handles;
        for (UWORD Handle = 1; Handle <= cRegistryRouter::MAX_HANDLE; ++Handle) {
            const std::string Name = gRegistryRouter->GetObjectName(Handle);
            // A name that several handles bear is listed only under the one that a search finds.
            if (!Name.empty() && mClient.Find(Name) == Handle)
                Handles[Name] = Handle;
        }
        return Handles;
    }

    template <class... tValues>
    void Send(const std::string &Name, UWORD Method, const tValues &...Values)
    {
        cZuNetMessage Message;
        Message.SetValues(Values...);
        Send(Name, Method, Message);
    }

    void Send(const std::string &Name, UWORD Method, cZuNetMessage &Message)
    {
        Message.mConnectionId = LOCAL_CONNECTION;
        Message.mDestination = mClient.Find(Name);
        // An unknown name fails the test and leaves this method before anything is sent, but the
        // caller still goes on.
        ASSERT_NE(Message.mDestination, INVALID_HANDLE) << Name;
        Message.mSource = mClient.GetHandle();
        Message.mMethod = Method;
        SyscallSendMessage(Message);
        Deliver();
    }

    void Configure(const cMixerConfigurationBase &Configuration, bool AtOnce = false)
    {
        cZuNetMessage Message;
        Configuration.PackZones(Message, AtOnce);
        Send("Mixer Configuration", 0x1000, Message);
        Configuration.PackInputPairs(Message);
        Send("Mixer Configuration", 0x1001, Message);
        WaitForLinks();
    }

    std::vector<int> Status(const std::string &Name)
    {
        // Older replies have to go first, or back() could return one of them when this request
        // gets no answer.
        mClient.mMessages.clear();
        Send(Name, M_ALL_GET_CURRENT_STORE);
        const auto Replies = mClient.Received(M_REPLY_OK);
        return Replies.empty() ? std::vector<int>() : Replies.back();
    }

    QTemporaryDir mFolder;
    cRecordingObject mClient{"Client"};
    // Declared before mHardware, whose driver keeps a reference to it, and before mUnit, so that
    // it is destroyed after both.
    cDSPMemory::tWords mDSPWords;
    /// For the next Start.
    sUnitHardware mHardware{.mFDSPDriver = std::make_shared<cDSPMemory>(mDSPWords)};
    std::unique_ptr<cVelBox> mUnit;
};
