/*
 * Keeps the model of descriptions in step with the driver's list of values, row by row. Edits from
 * QML go to the driver, whose signals come back through driverValueChanged and notify index,
 * description and value together.
 */
#include "QMLListBoxBackend.h"

cQMLListBoxBackend::cQMLListBoxBackend(const QString &Name, const QStringList &Descriptions, const QList<UBYTE> &Values,
                                       const cControlData &Data, QObject *Parent)
    : cQMLUserControl(Data, Parent), mDescriptions(Descriptions, this), mDriver(Name, Values)
{
    // The driver's SetValue raises only the first signal and its SetCurrentIndex only the second,
    // so both are needed.
    connect(&mDriver, &cQtSignalSlotListBoxDriver::ValueChanged, this, &cQMLListBoxBackend::driverValueChanged);
    connect(&mDriver, &cQtSignalSlotListBoxDriver::CurrentIndexChanged, this, &cQMLListBoxBackend::driverValueChanged);
}

void cQMLListBoxBackend::Link(const std::string &Path, UWORD Parameter, bool Remove, bool Sync)
{
    mDriver.Link(Path, Parameter, Remove, Sync);
}

void cQMLListBoxBackend::AddItem(UBYTE Value, const QString &Description)
{
    const int Row = mDescriptions.rowCount();
    mDescriptions.insertRow(Row);
    mDescriptions.setData(mDescriptions.index(Row), Description);
    mDriver.AddValue(Value);
    // The current value may be listed only now, so the index can change from -1 although the value
    // stays.
    driverValueChanged();
}

void cQMLListBoxBackend::Clear()
{
    // The driver keeps its value, so the index becomes -1 and the description empty.
    mDriver.ClearValues();
    mDescriptions.setStringList({});
    driverValueChanged();
}

QString cQMLListBoxBackend::currentDescription() const
{
    // An index of -1 passes the check, and value() then gives an empty string.
    const int Index = currentIndex();
    if (Index >= mDescriptions.rowCount())
        ERR_TRACE("List box index out of range");
    return mDescriptions.stringList().value(Index);
}

void cQMLListBoxBackend::requestToggleExternalControl()
{
    RequestToggleExternalControl(mDriver.GetObjectName(), M_SWITCH_DELTA, 0,
                                 cExternalControllerManagerBase::CONTROL_RELATIVE);
}

void cQMLListBoxBackend::driverValueChanged()
{
    emit currentIndexChanged(currentIndex());
    emit currentDescriptionChanged(currentDescription());
    emit valueChanged(value());
}
