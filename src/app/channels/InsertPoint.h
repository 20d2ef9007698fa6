#pragma once

#include "app/processing/BlockBackend.h"
#include "model/protocol/Insert.h"

/// An insert of an input or a zone: where its send goes, where its return comes from, and its block in the unit. Each
/// half of a pair has its own send; the left one speaks for both returns.
class cInsertPoint : public cBlockBackend {
    Q_OBJECT
    HUB_PARAMETER(mHub, bypassDriver, nInsert::BYPASS)
    HUB_PARAMETER(mHub, operatingLevelDriver, nInsert::LEVEL_MODE)

public:
    enum eInsert { A, B };

    /// A zone has only A.
    cInsertPoint(cPageContext &Context, sPlace Place, eInsert Insert);

    QString SendLabel() const;
    /// To a socket, in either half of a pair.
    bool SendAssigned() const;
    QString ReturnLabel() const;
    /// In either half of a pair.
    bool ReturnAssigned() const;
    /// The expanders or cards that the return comes from are there.
    bool ReturnConnected() const;

    QObject *CreateSendPicker();
    QObject *CreateReturnPicker();
    /// Sends and returns, of both halves of a pair.
    void Unassign();

    Q_INVOKABLE void updateGridItem(QObject *Item, int GridType);
    Q_INVOKABLE QString shouldConfirmGridItemChosen(int GridType, int PatchType, int Index);
    Q_INVOKABLE void gridItemChosen(int GridType, int Type, int Number);

private:
    enum eGridType { SEND, RETURN };
    enum eHalf { OWN, PARTNERS };

    sAudioSource Send(eHalf Half = OWN) const;
    sPatchPoint Return(eHalf Half = OWN) const;
    std::vector<sPatchPoint> Destinations(eHalf Half = OWN) const;
    QString Title(const QString &Way) const;
    void UnassignSend(eHalf Half);
    void SetReturn(const sAudioSource &Source);

    const eInsert mInsert;
};

/// The rows of an insert in the table of a channel, as insertASendLabel and so on. The channel has insertsChanged.
#define CHANNEL_INSERT(Letter)                                                                               \
    CHANNEL_BLOCK(cInsertPoint, insert##Letter, cInsertPoint::Letter)                                        \
    INSERT_PROPERTY(QObject *, insert##Letter##BypassDriver, insert##Letter()->bypassDriver)                 \
    INSERT_PROPERTY(QObject *, insert##Letter##OperatingLevelDriver, insert##Letter()->operatingLevelDriver) \
    INSERT_PROPERTY(QString, insert##Letter##SendLabel, insert##Letter()->SendLabel())                       \
    INSERT_PROPERTY(bool, insert##Letter##SendAssigned, insert##Letter()->SendAssigned())                    \
    INSERT_PROPERTY(QString, insert##Letter##ReturnLabel, insert##Letter()->ReturnLabel())                   \
    INSERT_PROPERTY(bool, insert##Letter##ReturnAssigned, insert##Letter()->ReturnAssigned())                \
    INSERT_PROPERTY(bool, insert##Letter##ReturnConnected, insert##Letter()->ReturnConnected())

#define INSERT_PROPERTY(Type, Name, Value)                \
    Q_PROPERTY(Type Name READ Name NOTIFY insertsChanged) \
public:                                                   \
    Type Name()                                           \
    {                                                     \
        return Value;                                     \
    }                                                     \
                                                          \
private:
