// An input is a configuration of custom controllers, and also a run of requests to its manager: each a byte for the
// method, a byte for the length, and the data.

#include "unit/layouts/ConfigManager.h"
#include "unit/layouts/RequestPaths.h"
#include "zunet/MessagingCore.h"
#include "zunet/objects/RegistryRouter.h"

#include <QBuffer>
#include <QCoreApplication>
#include <QTemporaryDir>

using namespace CustomController;

namespace {

/// Its own client, which knows the password.
class cManager : public cConfigManager {
public:
    using cConfigManager::cConfigManager;
    // Runs while mClient and the overrides below still exist, before the base class is destroyed.
    ~cManager() override { Unregister(); }

    // Calls the manager directly as if its client had sent the request over the local connection.
    // Polling afterwards lets the answers reach mClient before Ask returns, so callers can look at
    // its last message at once.
    void Ask(UWORD Method, const auto &...Values)
    {
        cZuNetMessage Request;
        Request.SetValues(Values...);
        Request.mConnectionId = LOCAL_CONNECTION;
        Request.mSource = mClient.GetHandle();
        Request.mMethod = Method;
        EntrypointMessage(Request);
        gRegistryRouter->SyscallPoll();
    }

    // The order counts: the answer to the first request leaves a text in mClient, from which the
    // proofs for the second are made. The name and the number 1 must agree with the profile in
    // GetUserProfiles.
    void LogIn()
    {
        Ask(M_AUTHENTICATE);
        Ask(M_AUTHENTICATE_PART2, sLoginDigests::Of("Ann", 1).ProofsFor(FromBase64(mClient.mLastText.mText)));
        if (mClient.mLastMethod != M_REPLY_OK)
            std::abort();
    }

private:
    // Keeps only the latest message, so LogIn must use an answer before it asks again.
    struct sClient : cNetObject {
        sClient() : cNetObject("Client", 0) { }
        ~sClient() override { Unregister(); }
        void EntrypointMessage(cZuNetMessage &Message) override
        {
            mLastMethod = Message.mMethod;
            UnpackRecord(Message, mLastText);
        }

        UWORD mLastMethod = 0;
        sText mLastText;
    };

    std::vector<cUserProfile> GetUserProfiles() const override { return {{"Ann", "", 1, {}, true}}; }
    std::string GetSceneName(UWORD) const override { return "Show"; }
    // Builds the unit's shape anew for each path, so no request can change what later paths are
    // resolved against.
    sResolution GetNetObjectNameAndParameter(const std::string &Path) const override
    {
        sUnitShape Unit = {cMixerConfiguration(64, 64)};
        Unit.mMixer.SetNumberOfZones(8);
        return ResolveRequestPath(Path, Unit);
    }

    sClient mClient;
};

// Takes its own copy of the bytes, because the buffer works on that array and not on one of its
// own.
void ReadDocument(QByteArray Bytes)
{
    QBuffer File(&Bytes);
    File.open(QIODevice::ReadOnly);
    AllowsUserList(File);
    GetAdminPassword(File, "Foyer");
    const bool Accepted = IsConfigDocument(File);
    for (const UBYTE Device : {DEVICE_DESKTOP, DEVICE_PHONE}) {
        const auto Document = CutRunnerDocument(File, {Device, "Ann"}, {2, "Show"}, {1}, {{"Foyer", "10.0.0.7"}});
        // Whatever may be uploaded can be served.
        if (Accepted && !Document)
            std::abort();
    }
}

// The statics are destroyed in reverse order: the manager goes first, while its folder and the
// application still exist.
cManager &StartManager()
{
    // The application keeps references to the count and the arguments, so they must live as long
    // as it does.
    static int ArgumentCount = 1;
    static char Name[] = "fuzz";
    static char *Arguments[] = {Name, nullptr};
    qInstallMessageHandler([](QtMsgType, const QMessageLogContext &, const QString &) {});
    static const QCoreApplication Application(ArgumentCount, Arguments);
    static const QTemporaryDir Folder;
    InitialiseSyscall();
    gRegistryRouter->SetSyscallPollCanRun(true);
    static cManager Manager(Folder.filePath("Config.xml"));
    return Manager;
}

} // namespace

// The manager is made once and keeps its state from one input to the next; only the login is
// repeated.
extern "C" int LLVMFuzzerTestOneInput(const std::uint8_t *Data, std::size_t Size)
{
    static cManager &Manager = StartManager();
    ReadDocument(QByteArray(reinterpret_cast<const char *>(Data), int(Size)));

    Manager.LogIn();
    // Fewer than two bytes left end the run. A length beyond the data is cut: 01 05 AA BB asks
    // method 257 with the two bytes AA BB.
    for (std::span Rest(Data, Size); Rest.size() >= 2;) {
        constexpr UWORD METHODS[] = {256, 257, 258, 259, 260, 261, 262, 263, 264, 265, 266, 267, 0x1000, 0x1001};
        const auto Request = Rest.subspan(2, std::min<std::size_t>(Rest[1], Rest.size() - 2));
        Manager.Ask(METHODS[Rest[0] % std::size(METHODS)], Request);
        Manager.ActionTick();
        // Moves on by at least the two leading bytes, so a request without data can't stall the
        // loop.
        Rest = Rest.subspan(2 + Request.size());
    }
    // Ends the connection that LogIn used, then polls, so that what follows from it is not left
    // for the next input.
    Manager.ConnectionTerminated(LOCAL_CONNECTION, false);
    gRegistryRouter->SyscallPoll();
    return 0;
}
