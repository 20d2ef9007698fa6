/*
 * Runs a whole unit in the test's own process, builds channel backends on it and adds a second
 * patch bay client that can change patches from outside. A test wraps a picker in sPicker, asks
 * and chooses as a page would, and then lets InUnit say what the other client has heard. Edits and
 * values travel while Run is ticking: SetZones, SetInputPairs and InUnit call it themselves, while
 * sPicker and the other client's Set leave it to the test.
 */
#pragma once

#include "RunningUnitTest.h"

#include "app/channels/ChannelBackends.h"
#include "ui/lists/GridSelection.h"

/// Another program's hand on the patch bay.
class cOtherPatchBay : public cChannelMapperDiscovery {
public:
    cOtherPatchBay() : cChannelMapperDiscovery("Other Patch Bay", "Channel Mapper", {16, 16, 8}) { }
    // Done here, before the destructors of the bases begin to take the object apart.
    ~cOtherPatchBay() override { Unregister(); }

    void Set(ePatchType Type, int Index, const sAudioSource &Source) { Patch(Type, UWORD(Index), {Source}); }
};

/// A card with eight channels each way: four analogue ones, then four digital ones.
struct sCard final : cChannelLink {
    bool IsInputConnected(int Channel) const override { return Channel < 8; }
    // Channels 0 to 3 answer 2, channels 4 to 7 answer 1, and from 8 on the answer is 0, in step
    // with IsInputConnected.
    int InputType(int Channel) const override { return Channel < 4 ? 2 : Channel < 8 ? 1 : 0; }
    bool IsOutputConnected(int Channel) const override { return Channel < 8; }
    bool IsDigitalOutput(int Channel) const override { return Channel >= 4 && Channel < 8; }
};

/// The channels of a Zem-16 with eight zones and free outputs, and another program on the same unit.
class cPatchingTest : public cRunningUnitTest {
protected:
    using enum cChannelMapperBase::ePatchType;
    using enum eAudioSourceType;

    /// Answers as the page does. An item is found by its parameters.
    struct sPicker {
        // Takes ownership. The cast isn't checked, so the object must be a
        // cGridSelectionTabsBackend.
        sPicker(QObject *Picker) : mPicker(static_cast<cGridSelectionTabsBackend *>(Picker))
        {
            // The lambda holds this. The const unique_ptr keeps the struct from being copied or
            // moved, so the pointer stays good, and the connection ends with the backend.
            QObject::connect(mPicker.get(), &cGridSelectionTabsBackend::updateGridItems, [this] {
                for (QObject *Item : mPicker->findChildren<cGridSelectionBackendItem *>())
                    Call("updateGridItem", {}, Q_ARG(QObject *, Item), Q_ARG(int, Type()));
            });
        }

        QVariant operator[](const char *Property) const { return mPicker->property(Property); }
        // A hidden item counts as absent. Without a match the result is an item that begins with
        // "none", so a test can compare it without a check for null.
        sGridSelectionItem Item(int Param1, int Param2) const
        {
            for (const auto *Item : mPicker->findChildren<cGridSelectionBackendItem *>()) {
                if (Item->Get().mParam1 == Param1 && Item->Get().mParam2 == Param2 && Item->Get().mVisible)
                    return Item->Get();
            }
            return {"none"};
        }
        void Choose(int Param1, int Param2)
        {
            Call("gridItemChosen", {}, Q_ARG(int, Type()), Q_ARG(int, Param1), Q_ARG(int, Param2));
        }
        QString Doubt(int Param1, int Param2)
        {
            // Asks without choosing: a test that wants to go on calls Choose afterwards.
            QString Text;
            Call("shouldConfirmGridItemChosen", Q_RETURN_ARG(QString, Text), Q_ARG(int, Type()), Q_ARG(int, Param1),
                 Q_ARG(int, Param2));
            return Text;
        }
        /// Ticks or unticks those of one kind, and returns what was asked before.
        QString Change(int Param1, const QList<int> &Indexes, bool On)
        {
            // Parameters go flat, in pairs, with one state for each pair: Param1 2 with Indexes 3
            // and 5 gives Params 2, 3, 2, 5 and two States.
            QList<int> Params;
            QList<bool> States;
            for (const int Index : Indexes) {
                Params << Param1 << Index;
                States << On;
            }
            QString Text;
            Call("shouldConfirmGridItemsChanged", Q_RETURN_ARG(QString, Text), Q_ARG(int, Type()),
                 Q_ARG(QList<int>, Params), Q_ARG(QList<bool>, States));
            // The change is made whatever the question was; a test judges the returned text
            // itself.
            Call("gridItemsChanged", {}, Q_ARG(int, Type()), Q_ARG(QList<int>, Params), Q_ARG(QList<bool>, States));
            return Text;
        }

        int Type() const { return (*this)["gridType"].toInt(); }
        void Call(const char *Name, QGenericReturnArgument Result, QGenericArgument First, QGenericArgument Second,
                  QGenericArgument Third = {})
        {
            // Calls go to the result object, not to the picker. A wrong name or argument type
            // makes invokeMethod return false, which fails the test instead of passing silently.
            EXPECT_TRUE(QMetaObject::invokeMethod(mPicker->resultObject(), Name, Result, First, Second, Third));
        }

        const std::unique_ptr<cGridSelectionTabsBackend> mPicker;
    };

    cPatchingTest()
    {
        Start(nZemUnitType::ZEM_16_MOBBET, 16, 8);
        // Start assigns mConnectedUnit as a whole, so this must come after it, and before the
        // first Context(), which builds the page context from it.
        mConnectedUnit.mNumberOfMicPres = 8;
        mChannels.emplace(Context());
        Run();
        SetZones(8);
        for (int Output = 0; Output < 12; ++Output)
            mOther->Set(eLocalOutput, Output, {});
        Run();
    }

    cInputChannelBackend &Input(int Number) { return *mChannels->mInputs.itemAt(Number); }
    cZoneChannelBackend &Zone(int Number) { return *mChannels->mZones.itemAt(Number); }
    void SetZones(int Zones, const QList<bool> &Pairs = {}, const QList<int> &Ways = {})
    {
        Context().mConfiguration.SetZonesConfig(Zones, Pairs, Ways);
        Run();
    }
    void SetInputPairs(const QList<bool> &Pairs)
    {
        Context().mConfiguration.SetInputsStereoConfig(Pairs);
        Run();
    }
    /// As the other program hears it from the unit.
    sAudioSource InUnit(cChannelMapperBase::ePatchType Type, int Index)
    {
        // Lets pending edits reach the other client first; without it the answer could be the old
        // source.
        Run();
        return mOther->GetSourceForPatch(Type, UWORD(Index));
    }

    cPollLocked<cOtherPatchBay> mOther;
    // Made late, since it needs the context of a started unit. It is destroyed before the base
    // class's Stop takes that context away.
    std::optional<sChannelBackends> mChannels;
};
