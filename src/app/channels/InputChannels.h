#pragma once

#include "InputChannelBackend.h"

#include "ui/lists/QQmlObjectListModel.h"

/// All inputs of the connected unit.
class cInputChannels : public QObject {
    Q_OBJECT

public:
    explicit cInputChannels(cPageContext &Context);

    /// A stereo pair is its left input.
    QList<QObject *> GetWithoutRightHalves() const;

    QQmlObjectListModel<cInputChannelBackend> mBackends;

signals:
    void PairsChanged();
    /// An input has its first values. They come in the order of the inputs.
    void InputLinked(int Input);
    /// The last one has.
    void Linked();

private:
    void Update();

    cPageContext &mContext;
    /// The unit has told which inputs are pairs. Before, it is not known which of its objects exist.
    bool mStarted = false;
    QList<bool> mStereoPairs;
};
