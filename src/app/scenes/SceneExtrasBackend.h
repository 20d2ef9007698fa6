#pragma once

#include "SceneBackend.h"

#include "model/protocol/Playback.h"

/// What a preset does besides changing settings: a MIDI string, a message for a host in the network, a track. The
/// properties are those of the preset that was asked for last. The base of cSceneManagerBackend, which fills the list.
class cSceneExtrasBackend : public cQObjectCppOwned {
    Q_OBJECT
    Q_PROPERTY(QList<int> customMIDIForScene MEMBER mMIDI NOTIFY customMIDIForSceneChanged)
    Q_PROPERTY(QString customIPAddressForScene READ customIPAddressForScene NOTIFY customIPForSceneChanged)
    Q_PROPERTY(bool customIPIsTCPForScene READ customIPIsTCPForScene NOTIFY customIPForSceneChanged)
    Q_PROPERTY(int customIPPortForScene READ customIPPortForScene NOTIFY customIPForSceneChanged)
    Q_PROPERTY(QList<int> customIPMessageForScene READ customIPMessageForScene NOTIFY customIPForSceneChanged)
    /// 0 for none.
    Q_PROPERTY(int playbackTrackForScene READ playbackTrackForScene NOTIFY playbackInfoForSceneChanged)
    Q_PROPERTY(int playbackChannelForScene READ playbackChannelForScene NOTIFY playbackInfoForSceneChanged)

public:
    /// Null for a number that no scene has.
    cSceneBackend *Scene(int Number) const { return mScenes.itemAt(Number); }

    QString customIPAddressForScene() const { return mIP.mAddress; }
    bool customIPIsTCPForScene() const { return mIP.mIsTCP; }
    int customIPPortForScene() const { return mIP.mPort; }
    QList<int> customIPMessageForScene() const { return mIP.mBytes; }
    /// Ends with customMIDIAndIPReady or fetchFailed.
    Q_INVOKABLE void requestCustomMIDIAndIPForScene(int SceneIndex);
    /// An empty string removes its message.
    Q_INVOKABLE void setCustomMIDIAndIPForScene(int SceneIndex, const QList<int> &MIDIString, const QString &IPAddress,
                                                bool IPIsTCP, int IPPort, const QList<int> &IPString);

    int playbackTrackForScene() const { return mTrack.mTrack; }
    int playbackChannelForScene() const { return mTrack.mChannel; }
    /// Ends with playbackInfoReady or fetchFailed.
    Q_INVOKABLE void requestPlaybackInfoForScene(int SceneIndex);
    Q_INVOKABLE void setPlaybackInfoForScene(int SceneIndex, int Track, int Mode);

signals:
    void customMIDIForSceneChanged();
    void customIPForSceneChanged();
    void customMIDIAndIPReady();
    void playbackInfoForSceneChanged();
    void playbackInfoReady();
    /// What a dialog waits for will not come. The user is told.
    void fetchFailed();

protected:
    explicit cSceneExtrasBackend(cPageContext &Context) : mContext(Context) { }

    /// Counts a fetch, and drops its answer if another has been counted by then.
    static cSceneRequests::fEnded OnlyLatest(int &Fetches, cSceneRequests::fEnded Ended);
    void FetchFailed(int Number);

    cPageContext &mContext;
    cSceneRequests mRequests{mContext, "SM Scene"};
    /// For what lists only show: nobody's wish waits behind it.
    cSceneRequests mLookUps{mContext, "SM Scene Look-up"};
    QQmlObjectListModel<cSceneBackend> mScenes{this};

private:
    struct sIPMessage {
        static void Parts(auto Part)
        {
            Part([](auto &Message) { return std::tie(Message.mAddress); });
            Part([](auto &Message) { return std::tie(Message.mIsTCP, Message.mPort); });
            Part([](auto &Message) { return std::tie(Message.mBytes); });
        }
        bool operator==(const sIPMessage &) const = default;

        QString mAddress;
        bool mIsTCP = false;
        int mPort = 0;
        QList<int> mBytes;
    };

    /// Show gets the object's status, which is empty when the scene does not hold it.
    void Fetch(int Number, const sObject &Object, int &Fetches, std::function<void(const cZuNetMessage &)> Show);
    void ShowMIDI(const cZuNetMessage &Status);
    static sIPMessage ReadIP(const cZuNetMessage &Status);
    void StoreMIDI(cSceneBackend &Preset);
    /// Shown is what the user has edited, if he saw what the preset had.
    static void StoreIP(cSceneBackend &Preset, const sIPMessage &Edited, const std::optional<sIPMessage> &Shown);

    /// The scene whose messages these are, as the unit had them; -1 for none.
    int mMessagesOf = -1;
    QList<int> mMIDI;
    sIPMessage mIP;
    int mTrackOf = -1;
    nPlayback::sSceneTrack mTrack;
    int mMessageFetches = 0;
    int mTrackFetches = 0;
};
