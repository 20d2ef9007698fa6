/*
 * Builds a backend for each input of the unit, makes neighbours partners and publishes the list
 * through the page context. Patch changes are then passed to the backend they concern, and news
 * about stereo pairs only to the inputs whose pair has changed. The list is filled before it is
 * published and before the connections that index into it are made.
 */
#include "InputChannels.h"

cInputChannels::cInputChannels(cPageContext &Context) : mContext(Context)
{
    QList<cInputChannelBackend *> Backends;
    for (int Input = 0; Input < Context.mUnit.mNumberOfInputs; ++Input)
        Backends.append(new cInputChannelBackend(mContext, Input));
    for (int Input = 0; Input < Backends.size(); ++Input) {
        // Flipping the lowest bit finds the neighbour: 4 and 5 get each other. With an odd number
        // of inputs the last one stays without a partner.
        if (const int Partner = Input ^ 1; Partner < Backends.size())
            Backends[Input]->SetPartner(*Backends[Partner]);
    }
    mBackends.append(Backends);
    Context.mShown.inputChannelBackends = &mBackends;
    for (const cInputChannelBackend *Backend : Backends) {
        connect(Backend, &cInputChannelBackend::Linked, this, [this, Backend] {
            emit InputLinked(Backend->channelNumber());
            if (GetWithoutRightHalves().last() == Backend)
                emit Linked();
        });
    }
    // One for all: a patch bay tells hundreds of points.
    connect(&Context.mChannelMapper, &cChannelMapperManager::PatchSourceChanged, this, [this](int Type, int Index) {
        if (Type == cChannelMapperBase::eInputChannel)
            mBackends.itemAt(Index)->SourceChanged();
    });
    connect(&Context.mConfiguration, &cSystemManagerMixerConfigurationDiscovery::InputsTold, this,
            &cInputChannels::Update);
}

void cInputChannels::Update()
{
    const bool WasStarted = std::exchange(mStarted, true);
    const QList<bool> Before = std::exchange(mStereoPairs, mContext.mConfiguration.GetInputsStereoConfig());
    for (int Input = 0; Input < mBackends.count(); ++Input) {
        // Both inputs of a pair share an entry: 4 and 5 read entry 2. The first time all are told,
        // even if their entry equals the default of false.
        if (!WasStarted || Before.value(Input / 2) != mStereoPairs.value(Input / 2))
            mBackends.itemAt(Input)->StereoChanged();
    }
    emit PairsChanged();
}

QList<QObject *> cInputChannels::GetWithoutRightHalves() const
{
    QList<QObject *> Backends;
    for (int Input = 0; Input < mBackends.count(); ++Input) {
        if (!mBackends.itemAt(Input)->isStereoRHS())
            Backends.append(mBackends.itemAt(Input));
    }
    return Backends;
}
