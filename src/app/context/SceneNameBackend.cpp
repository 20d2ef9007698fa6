/*
 * Keeps the header of each scene and makes labels, names and a picker from them. The getter
 * reports a scene, and the report is queued to this object's thread, where TakeHeader stores the
 * header and then sends the signals. Only a new name or data flag counts as a change, and such
 * changes are collated before open pickers write their labels again.
 */
#include "SceneNameBackend.h"

#include "model/protocol/Scenes.h"

namespace {

constexpr int COLLATION_MS = 50;
/// Few round trips, and yet other requests never wait long behind them.
constexpr std::size_t HEADERS_AT_ONCE = 50;

} // namespace

cSceneNameBackend::cSceneNameBackend(const std::string &Name, const std::string &PathPrefix, bool Limited)
    : mHeaders(NUMBER_OF_SCENES), mNamesChanged(COLLATION_MS, [this] { emit NamesChanged(); }),
      mGetter(
          Name,
          [this](UWORD Scene) {
              // The capture copies the header during the callback, so the queued call no longer
              // depends on what the getter holds by then.
              QMetaObject::invokeMethod(
                  this, [this, Scene, Header = *mGetter->GetSceneHeader(Scene)] { TakeHeader(Scene, Header); },
                  Qt::QueuedConnection);
          },
          cEnginebaySceneHeaderGetter::sOptions{PathPrefix, Limited, HEADERS_AT_ONCE})
{
}

QString cSceneNameBackend::sceneLabelForIndex(int Index) const
{
    // Does not look at mHasData: a scene without data still gets its number, and whatever name its
    // header has.
    return QString("%1: ").arg(Index + 1) + QString::fromStdString(Header(Index).mName);
}

QString cSceneNameBackend::sceneNameForIndex(int Index) const
{
    return Header(Index).mHasData ? QString::fromStdString(Header(Index).mName) : QString();
}

const cSceneHeader &cSceneNameBackend::Header(int Scene) const
{
    // Static, because the caller gets a reference that must outlive this call.
    static const cSceneHeader EMPTY;
    return Scene >= 0 && Scene < NUMBER_OF_SCENES ? mHeaders[std::size_t(Scene)] : EMPTY;
}

cGridSelectionTabsBackend *cSceneNameBackend::CreateGridSelection(const sSceneSelection &Selection) const
{
    QVector<sSceneChoice> Scenes;
    for (int Scene = 0; Scene < NUMBER_OF_SCENES; ++Scene)
        Scenes.append({sceneLabelForIndex(Scene), Header(Scene).mHasData});
    cGridSelectionTabsBackend *Picker = CreateSceneGridSelection(Selection, Scenes);
    for (auto *Item : Picker->findChildren<cGridSelectionBackendItem *>()) {
        // With the item as context, the connection ends when the picker goes. The item's first
        // parameter serves as the scene's index.
        connect(this, &cSceneNameBackend::NamesChanged, Item,
                [this, Item] { Item->setText(sceneLabelForIndex(Item->Get().mParam1)); });
    }
    return Picker;
}

void cSceneNameBackend::TakeHeader(UWORD Scene, const cSceneHeader &Header)
{
    // Stored before any signal, so that a slot that asks for the name gets the new one.
    const cSceneHeader Old = std::exchange(mHeaders[Scene], Header);
    emit HeaderReceived(Scene);
    if (Old.mName == Header.mName && Old.mHasData == Header.mHasData)
        return;
    emit NameChanged(Scene);
    mNamesChanged.Schedule();
}
