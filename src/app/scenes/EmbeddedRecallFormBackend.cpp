/*
 * Drives a form that lists, adds and removes the recalls embedded in a host preset. setHostScene
 * starts a read, and ShowRecalls fills the list from its result; adding and removing both end in a
 * new read. For a new recall, newUnitSelected tests the connection to another unit before it
 * fetches the names of its presets. Readers, checks and searches sit in owning pointers, so that a
 * new one replaces the last.
 */
#include "EmbeddedRecallFormBackend.h"

#include "zunet/transport/ClientConnectionThread.h"
#include "zunet/transport/MultiUnitFinder.h"

using namespace nEmbeddedRecall;

namespace {

using cSelf = cEmbeddedRecallFormBackend;

// Only marked for translation here; tr() translates it where it is used.
constexpr char THIS_UNIT[] = QT_TRANSLATE_NOOP("cEmbeddedRecallFormBackend", "This Zem");
constexpr char CUSTOM[] = QT_TRANSLATE_NOOP("cEmbeddedRecallFormBackend", "Custom");
// Places in mUnitNames, so every list of names has to start with these two in this order.
enum { eThisUnit, eCustom };
constexpr UWORD LONGEST_DELAY = 240 * DELAY_STEPS_PER_SECOND;

} // namespace

cEmbeddedRecallFormBackend::cEmbeddedRecallFormBackend(cPageContext &Context, cSceneRequests &Requests,
                                                       const QQmlObjectListModel<cSceneBackend> &Scenes)
    : mContext(Context), mRequests(Requests),
      mScenes(Scenes), mUnitNames{tr(THIS_UNIT), tr(CUSTOM)}, mTargets{{tr(THIS_UNIT), LOCAL_UNIT}},
      mSceneNumber({}, {1, NUMBER_OF_SCENES}, this), mDelay({}, {0, LONGEST_DELAY}, this)
{
    connect(&mSceneNumber, &cQtSignalSlotContinuousControllerDriver::ValuePropertyChanged, this,
            &cSelf::selectedSceneNameChanged);
    connect(&Context.mPresets, &cSceneNameBackend::NamesChanged, this, &cSelf::selectedSceneNameChanged);
    // The unit announces the header with every change of the scene, whoever has made it.
    connect(&Context.mPresets, &cSceneNameBackend::HeaderReceived, this, [this](int Scene) {
        // After close() the host is -1, which matches no preset.
        if (Scene == mHostScene)
            ReadHost();
    });
    if (gMultiUnitFinder) {
        // Queued, so the list is rebuilt from the event loop and not in the midst of the finder's
        // signal.
        for (const auto Change : {&cMultiUnitFinder::UnitFound, &cMultiUnitFinder::UnitLost})
            connect(gMultiUnitFinder, Change, this, &cSelf::PopulateUnitsCombo, Qt::QueuedConnection);
    }
}

void cEmbeddedRecallFormBackend::initialise()
{
    PopulateUnitsCombo();
}

void cEmbeddedRecallFormBackend::setHostScene(int Scene)
{
    mHostScene = Scene;
    // Cleared at once, so the recalls of the former host don't show while the new one is read.
    mRecalls.clear();
    ReadHost();
}

void cEmbeddedRecallFormBackend::close()
{
    // Set first, so that a read still waiting in mRequests finds no host and makes no reader.
    mHostScene = -1;
    mReader.reset();
    mSearcher.reset();
    emit searchingChanged();
    // Also drops the address check, the names and the errand of another unit.
    newUnitSelected(eThisUnit);
}

void cEmbeddedRecallFormBackend::PopulateUnitsCombo()
{
    QStringList Names = {tr(THIS_UNIT), tr(CUSTOM)};
    for (const sUnit &Unit :
         gMultiUnitFinder ? gMultiUnitFinder->GetFoundUnitsOfFindString("Varrow Find") : QList<sUnit>()) {
        const std::string Name = Unit.mUnitName.toLatin1().toStdString();
        const QString Address = Unit.mAddress.toString();
        // A unit may also be called "Custom".
        const bool IsNameAmbiguous = Names.contains(Unit.mUnitName) || gMultiUnitFinder->IsNameAmbiguous(Unit);
        // This unit is already the first entry. If its name is ambiguous, the name alone doesn't
        // prove that the found unit is this one, so the address has to match too.
        if (Name == mContext.mUnit.mName && (!IsNameAmbiguous || Address.toStdString() == mContext.mUnit.mAddress))
            continue;
        Names.append(IsNameAmbiguous ? QString("%1 (%2)").arg(Unit.mUnitName, Address) : Unit.mUnitName);
        // An ambiguous unit is reached by address, any other by name. Entries stay when a unit is
        // lost, so TargetOf can still resolve a choice that was kept.
        mTargets[Names.last()] = IsNameAmbiguous ? Address.toStdString() : Name;
    }
    // Whoever is about to add a recall of a unit that restarts doesn't mean another one.
    const QString Chosen = mUnitNames[mCurrentIndex];
    if (!Names.contains(Chosen))
        Names.append(Chosen);
    if (Names == mUnitNames)
        return;
    mUnitNames = Names;
    // Found by its text, as its place may have shifted. It can't be missing, since it was appended
    // above if need be.
    mCurrentIndex = Names.indexOf(Chosen);
    emit unitNamesChanged();
    emit currentIndexChanged();
}

void cEmbeddedRecallFormBackend::newUnitSelected(int Index)
{
    if (Index < 0 || Index >= mUnitNames.size())
        return;
    mCurrentIndex = Index;
    // What belongs to the former unit goes before the signals, so selectedSceneName falls back to
    // a plain number until new names are there.
    mAddressCheck.reset();
    mOtherNames.reset();
    mErrand.reset();
    emit currentIndexChanged();
    emit selectedSceneNameChanged();
    const std::string Unit = TargetOf(mUnitNames[Index]);
    const QHostAddress Address = cClientConnectionThreadWorker::ResolveHostName(Unit);
    // This unit needs no fetching, since mPresets has its names. A name that doesn't resolve ends
    // here without a dialog.
    if (Index == eThisUnit || Address.isNull())
        return;
    mAddressCheck = std::make_unique<cDottedIPAddressConnectionCheck>(Address.toString());
    connect(mAddressCheck.get(), &cDottedIPAddressConnectionCheck::ConnectedSuccessSignal, this,
            // By its address: the unit that is connected may have had that name when it was chosen.
            [this, Address] { FetchNamesOf(Address.toString().toStdString()); });
    connect(mAddressCheck.get(), &cDottedIPAddressConnectionCheck::ConnectionFailureSignal, this,
            [this] { emit mContext.mMainView.ShowDialog(tr("Unable to contact unit"), false); });
    mAddressCheck->RunTest();
}

std::string cEmbeddedRecallFormBackend::TargetOf(const QString &UnitName) const
{
    // Comes before the search, because mTargets has no entry for the custom unit.
    if (UnitName == tr(CUSTOM))
        return mCustomAddress.toStdString();
    const auto Target = mTargets.find(UnitName);
    return Target == mTargets.end() ? UnitName.toLatin1().toStdString() : Target->second;
}

void cEmbeddedRecallFormBackend::FetchNamesOf(const std::string &Unit)
{
    mErrand.emplace(Unit);
    mOtherNames = std::make_unique<cSceneNameBackend>("Embedded Recall Scene Name Getter", Unit + "/", true);
    connect(mOtherNames.get(), &cSceneNameBackend::NamesChanged, this, &cSelf::selectedSceneNameChanged);
    emit selectedSceneNameChanged();
}

void cEmbeddedRecallFormBackend::setCustomIpAddress(const QString &Address)
{
    // Only stored: no connection is tried until the custom entry is selected.
    mCustomAddress = Address.trimmed();
    emit customIpAddressChanged();
}

bool cEmbeddedRecallFormBackend::unitNameConflict(const QString &UnitName) const
{
    return UnitName == QString::fromLatin1(mContext.mUnit.mName.c_str());
}

QString cEmbeddedRecallFormBackend::selectedSceneName() const
{
    const int Number = mSceneNumber.GetNetworkValue();
    const cSceneNameBackend *Names = mCurrentIndex == eThisUnit ? &mContext.mPresets : mOtherNames.get();
    // Numbers count from 1 and headers from 0: number 5 reads Header(4), or shows as "Preset 5"
    // while there are no names.
    return Names ? QString::fromStdString(Names->Header(Number - 1).mName).trimmed() : tr("Preset %1").arg(Number);
}

sOrder cEmbeddedRecallFormBackend::NewRecall(const QString &UnitName) const
{
    return {UWORD(mSceneNumber.GetNetworkValue() - 1), UWORD(mDelay.GetNetworkValue()), TargetOf(UnitName)};
}

void cEmbeddedRecallFormBackend::checkForLoops(int HostScene, const QString &UnitName)
{
    // Searches with the very order that storeEmbeddedRecall would send for the same unit, number
    // and delay.
    mSearcher = std::make_unique<cLoopSearcher>(
        mContext.mUnit, UWORD(HostScene), NewRecall(UnitName), [this](eLoopSearcherStatus Status) {
            const QString Missing = cMultiUnitFinder::NameOf(QByteArray::fromStdString(mSearcher->MissingUnit()));
            mSearcher.reset();
            emit loopsChecked(Status, Missing);
            emit searchingChanged();
        });
    emit searchingChanged();
}

void cEmbeddedRecallFormBackend::storeEmbeddedRecall(int HostScene, const QString &UnitName)
{
    if (cSceneBackend *Host = mScenes.itemAt(HostScene)) {
        Host->AddObject({OBJECT.mName, SceneMessage(M_SET, NewRecall(UnitName))},
                        tr("The embedded recall could not be added to preset %1."));
        // The list is read again from the unit and not extended here, so it shows what was really
        // stored.
        ReadHost();
    }
}

void cEmbeddedRecallFormBackend::deleteEmbeddedRecall(int HostScene, int Index)
{
    if (const cEmbeddedRecallInfo *Recall = mRecalls.itemAt(Index)) {
        // The unit wants the place in the preset, not the row. These differ once ShowRecalls has
        // left one out: if place 1 is, row 1 is place 2.
        mRequests.Command(SceneMessage(M_SCENE_REMOVE_EMBEDDED_RECALL, UWORD(HostScene), UWORD(Recall->mPlace)));
        CheckRemoval(HostScene);
        ReadHost();
    }
}

/// The unit does not answer a removal. This reader outlasts the dialog, which may be closed at once.
void cEmbeddedRecallFormBackend::CheckRemoval(int HostScene)
{
    // Before is copied now, as the next ShowRecalls overwrites mRecallsOfHost. With 3 recalls
    // before, a result of 3 is reported and one of 2 is not. A failed read says nothing about the
    // removal.
    const auto Check = [this, HostScene, Before = mRecallsOfHost](const auto &Read) {
        if (Read && Read->mRecalls.size() >= Before) {
            mScenes.itemAt(HostScene)->Tell(tr("The embedded recall could not be removed from preset %1."),
                                            tr("The unit's disk may be full: the event log tells more."));
        }
    };
    mRequests.Then([this, HostScene, Check] {
        mRemovalReader = std::make_unique<cEmbeddedRecallReader>(mContext.mUnit.NameInPaths(), UWORD(HostScene), Check);
    });
}

void cEmbeddedRecallFormBackend::ReadHost()
{
    mReader.reset();
    SetReading(true);
    mRequests.Then([this] {
        // The host is looked up when the request's turn comes, so a form closed or moved to
        // another preset meanwhile counts.
        if (mScenes.itemAt(mHostScene)) {
            mReader = std::make_unique<cEmbeddedRecallReader>(mContext.mUnit.NameInPaths(), UWORD(mHostScene),
                                                              [this](const auto &Read) { ShowRecalls(Read); });
        }
    });
}

void cEmbeddedRecallFormBackend::ShowRecalls(const std::optional<cEmbeddedRecallReader::sResult> &Read)
{
    mRecalls.clear();
    // Counts the places left out below as well, as CheckRemoval compares it with the same kind of
    // total.
    mRecallsOfHost = Read ? Read->mRecalls.size() : 0;
    for (std::size_t Place = 0; Place < mRecallsOfHost; ++Place) {
        if (Read->mRecalls[Place])
            mRecalls.append(new cEmbeddedRecallInfo(*Read->mRecalls[Place], int(Place)));
    }
    SetReading(false);
    if (!Read) {
        // Taken before fetchFailed, because a handler that closes the form sets mHostScene to -1.
        cSceneBackend &Host = *mScenes.itemAt(mHostScene);
        emit fetchFailed();
        Host.Tell(tr("The embedded recalls of preset %1 could not be read."));
    }
}

void cEmbeddedRecallFormBackend::SetReading(bool Reading)
{
    // Signals only a real change, so a read that replaces a running one causes no flicker.
    if (std::exchange(mReading, Reading) != Reading)
        emit readingChanged();
}
