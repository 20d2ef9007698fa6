#pragma once

#include "app/hub/ParamHubDrivers.h"
#include "app/hub/UnitMirror.h"

#include <QColor>

struct sConnectedUnit;

/// "5", or "5/6" for a pair, of a number that counts from 0.
QString NumberText(int Number, bool Pair);

/// An input, a zone or a group as all pages know it: what it is called, whether it is half of a pair, and when the unit
/// makes its blocks anew. It lives as long as the connection, also while its mix is no zone.
class cKnownChannel : public QObject {
    Q_OBJECT

public:
    enum eKind { INPUT, ZONE, GROUP };

    /// What the mixer configuration makes of the channel.
    struct sUse {
        bool mExists = false;
        bool mLeft = false;
        bool mRight = false;
        /// The ways of a zone's crossover; a right zone has those of its left one.
        int mWays = 0;

        bool operator==(const sUse &) const = default;
    };

    /// Stands for any channel that the unit does not have: without name, never there.
    cKnownChannel() = default;
    /// Even is the channel before an odd one, with which it can be a pair.
    cKnownChannel(eKind Kind, int Number, cParamHubStringDriver &Name, cParamHubUBYTEDriver &Colour,
                  const cKnownChannel *Even);

    eKind Kind() const { return mKind; }
    int Number() const { return mNumber; }
    bool Exists() const { return mUse.mExists; }
    bool IsLeft() const { return mUse.mLeft; }
    bool IsRight() const { return mUse.mRight; }
    int Ways() const { return mUse.mWays; }

    QString Name() const { return mName ? mName->value() : QString(); }
    /// "5: Piano", or for both halves of a pair "5/6: Piano".
    QString NumberedName() const;
    /// "5", or "5/6" for both halves of a pair.
    QString Numbers() const { return NumberText(mNumber - IsRight(), IsLeft() || IsRight()); }
    /// " Left", " Right" or nothing.
    QString Half() const { return IsLeft() ? QObject::tr(" Left") : IsRight() ? QObject::tr(" Right") : ""; }
    int ColourIndex() const { return mColour ? mColour->value() : 0; }
    QColor Colour() const;
    /// Cut to what the unit keeps.
    void SetName(const QString &Name);
    void SetColourIndex(int Index);

    /// Whether there are blocks to link with now. The left half of a pair has those of both.
    bool HasBlocks() const { return mLinksMade && Exists() && !IsRight(); }
    /// The channel's blocks have their first values, or it had none to wait for. It stays completed.
    bool IsCompleted() const { return mCompleted; }
    /// Lets its blocks link, unless they have, or the unit has not yet told what the channel is.
    void MakeLinks(const sConnectedUnit &Unit);

signals:
    /// Comes also when only the numbered name has changed.
    void NameChanged();
    void ColourChanged();
    /// Something of sUse has changed.
    void UseChanged();
    /// The channel was a right half, of which the unit tells nothing: values have to be fetched.
    void LeftItsPair();
    /// The unit's objects for its blocks are there for the first time, or anew, or are gone: see HasBlocks.
    void BlocksChanged();
    void Completed();

private:
    friend class cChannelDirectory;

    void Announce(const sUse &Before);
    void Relink(const sConnectedUnit &Unit);
    void Complete();

    const eKind mKind = INPUT;
    const int mNumber = -1;
    cParamHubStringDriver *const mName = nullptr;
    cParamHubUBYTEDriver *const mColour = nullptr;
    const cKnownChannel *const mEven = nullptr;
    sUse mUse;
    bool mTold = false;
    bool mLinksMade = false;
    bool mCompleted = false;
    /// Linked behind all blocks, until it is completed: values come in the order of the links.
    std::unique_ptr<cUnitMirror> mLastLink;
};
