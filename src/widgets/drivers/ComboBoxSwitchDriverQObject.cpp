/*
 * Keeps a combo box and a one-byte value in step. Values from the network enter through
 * WriteSwitch() or WriteSwitchDelta(), and Show() queues the change of the box to the GUI thread.
 * The user's choice comes back through ComboIndexChanged(), which ignores an index that equals
 * mIndex. That comparison tells the two directions apart, so mIndex has to be set before the box
 * changes.
 */
#include "ComboBoxSwitchDriverQObject.h"

// mCount has to be initialised before mIndex, because Limited() reads it.
cComboBoxSwitchDriverQObject::cComboBoxSwitchDriverQObject(cComboBoxWidget *ComboBox, const std::string &Name,
                                                           cExternalControllerManagerBase *Manager)
    : cNetObjectHolder(ComboBox), mComboBox(ComboBox), mManager(Manager), mCount(ComboBox->count()),
      mIndex(Limited(ComboBox->currentIndex())), mValue(mIndex)
{
    mPosition.SetIndex(mIndex);
    ComboBox->setObjectName(QString::fromStdString(Name));
    const auto Count = &cComboBoxSwitchDriverQObject::CountItems;
    connect(ComboBox->model(), &QAbstractItemModel::rowsInserted, this, Count);
    connect(ComboBox->model(), &QAbstractItemModel::rowsRemoved, this, Count);
    connect(ComboBox->model(), &QAbstractItemModel::modelReset, this, Count);
    connect(ComboBox, qOverload<int>(&QComboBox::currentIndexChanged), this,
            &cComboBoxSwitchDriverQObject::ComboIndexChanged);
    connect(ComboBox, &cComboBoxWidget::UserControl, this, &cComboBoxSwitchDriverQObject::UserControl);
    setNetObjectName(ComboBox->objectName());
}

cComboBoxSwitchDriverQObject::~cComboBoxSwitchDriverQObject()
{
    DestroyDriver();
    if (mManager)
        mManager->WidgetDriverDeleted(parent());
}

void cComboBoxSwitchDriverQObject::WriteSwitch(UBYTE Value)
{
    // Keeps the value as it came: with 5 items a 9 shows item 4 but still reads as 9. CountItems()
    // writes it again, so item 9 appears once the list is long enough.
    mValue = Value;
    Show(Limited(Value));
    mPosition.SetIndex(mIndex);
}

void cComboBoxSwitchDriverQObject::WriteSwitchDelta(SWORD Delta)
{
    const UBYTE Index = mPosition.Move(mCount, Delta);
    // At an end of the list nothing moves, and a value beyond the list stays as it is.
    if (Index == mIndex)
        return;
    mValue = Index;
    Show(Index);
}

void cComboBoxSwitchDriverQObject::CountItems()
{
    const cPollLock Lock;
    mCount = mComboBox->count();
    WriteSwitch(mValue);
}

void cComboBoxSwitchDriverQObject::Show(UBYTE Index)
{
    if (mIndex.exchange(Index) == Index)
        return;
    const auto Follow = [this] {
        // Without the lock a value that comes meanwhile would make this one look like the user's choice.
        const cPollLock Lock;
        // Reads mIndex when the call runs, so several queued calls all show the newest index.
        // setCurrentIndex() can call ComboIndexChanged() at once, which takes the lock a second
        // time on this thread.
        mComboBox->setCurrentIndex(mIndex);
    };
    QMetaObject::invokeMethod(this, Follow, Qt::QueuedConnection);
}

void cComboBoxSwitchDriverQObject::ComboIndexChanged(int Index)
{
    const cPollLock Lock;
    const auto Chosen = UBYTE(std::clamp(Index, 0, 255));
    // The exchange comes first on purpose of order: an index of -1, from a box without a
    // selection, stores 0 in mIndex but leaves mValue alone and reports no edit.
    if (mIndex.exchange(Chosen) == Chosen || Index < 0)
        return;
    mValue = Chosen;
    mPosition.SetIndex(Chosen);
    Edited();
}

void cComboBoxSwitchDriverQObject::UserControl(bool Value)
{
    if (!mManager || Value == mComboBox->IsControlConnected())
        return;
    if (Value)
        mManager->ConnectWidget(mComboBox, GetObjectName(), M_SWITCH_DELTA, 0,
                                cExternalControllerManagerBase::CONTROL_RELATIVE);
    else
        mManager->DisconnectWidget(mComboBox);
}
