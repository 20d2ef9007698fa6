#pragma once

#include "SwitchWidgetDriver.h"

#include "widgets/controls/ComboBoxWidget.h"
#include "widgets/external/ControlData.h"
#include "widgets/external/DeltaLaw.h"

/// Lets the index of a combo box and a one-byte parameter follow each other. It is a child of the box, which keeps its
/// model and is changed only on the GUI thread. A value beyond the list shows as its last item, and is not sent back.
class cComboBoxSwitchDriverQObject : public tSwitchObjectHolder {
    Q_OBJECT

public:
    cComboBoxSwitchDriverQObject(cComboBoxWidget *ComboBox, const std::string &Name,
                                 cExternalControllerManagerBase *Manager = nullptr);
    ~cComboBoxSwitchDriverQObject() override;

    /// As if the user had chosen; beyond the list, its last item.
    void SetValue(UBYTE Value) { mComboBox->setCurrentIndex(Limited(Value)); }

    UBYTE ReadSwitch() override { return mValue; }
    void WriteSwitch(UBYTE Value) override;
    void WriteSwitchDelta(SWORD Delta) override;

public slots:
    /// The external controller turns the box while its list is open.
    void UserControl(bool Value);

private:
    UBYTE Limited(int Index) const { return UBYTE(std::max(std::min({Index, mCount - 1, 255}), 0)); }
    void ComboIndexChanged(int Index);
    void CountItems();
    void Show(UBYTE Index);

    cComboBoxWidget *const mComboBox;
    const QPointer<cExternalControllerManagerBase> mManager;
    std::atomic<int> mCount;
    std::atomic<UBYTE> mIndex;
    /// Under the poll lock.
    UBYTE mValue;
    cListPosition mPosition;
};
