/*
 * Offers a list of one-byte values to QML as an index, a value and a text. The driver holds the
 * values and the current one, the model holds the texts, and entries at the same position belong
 * together. The setters only pass on to the driver, whose signals then lead to the notifications.
 */
#pragma once

#include "QMLUserControl.h"
#include "QtSignalSlotListBoxDriver.h"

#include <QStringListModel>

/// The backend of a list box in QML: values, each with its description.
class cQMLListBoxBackend : public cQMLUserControl {
    Q_OBJECT
    /// -1 while the value is not listed.
    Q_PROPERTY(int currentIndex READ currentIndex WRITE setCurrentIndex NOTIFY currentIndexChanged)
    Q_PROPERTY(QAbstractItemModel *descriptions READ descriptions CONSTANT)
    Q_PROPERTY(QString currentDescription READ currentDescription NOTIFY currentDescriptionChanged)
    Q_PROPERTY(int value READ value WRITE setValue NOTIFY valueChanged)

public:
    // A value without a description at its position gives an empty text and a trace.
    cQMLListBoxBackend(const QString &Name, const QStringList &Descriptions, const QList<UBYTE> &Values,
                       const cControlData &Data, QObject *Parent = nullptr);

    /// Both ways.
    void Link(const std::string &Path, UWORD Parameter, bool Remove = false, bool Sync = true);
    // Appends to both lists. Of two entries with the same value, the first is the one that
    // currentIndex finds.
    void AddItem(UBYTE Value, const QString &Description);
    void Clear();

    int currentIndex() const { return mDriver.GetCurrentIndex(); }
    QAbstractItemModel *descriptions() { return &mDescriptions; }
    QString currentDescription() const;
    int value() const { return mDriver.GetValue(); }

public slots:
    void requestToggleExternalControl();
    void requestDisconnectExternalControl() { Detach(); }
    void setCurrentIndex(int arg) { mDriver.SetCurrentIndex(arg); }
    void setValue(int arg) { mDriver.SetValue(UBYTE(arg)); }
    void driverValueChanged();

signals:
    void currentIndexChanged(int arg);
    void currentDescriptionChanged(const QString &arg);
    void valueChanged(int arg);

private:
    // Has this object as its parent, but as a member it is destroyed before the QObject base, so
    // it is not deleted twice.
    QStringListModel mDescriptions;
    cQtSignalSlotListBoxDriver mDriver;
};
