/*
 * Shows and changes the name and network settings of the connected unit. A change is put into the
 * local identity and announced at once, then the unit is asked for the value, and its answer
 * replaces the local one. Replies are matched to questions through a queue, which relies on their
 * coming in the order of asking. If the unit reports something other than what was set here, the
 * user is told that nothing was saved.
 */
#include "ConnectedUnitSettings.h"

#include "UnitConnection.h"

#include "app/context/ConnectionEnd.h"
#include "app/context/MainView.h"
#include "app/finding/RecentUnits.h"
#include "zunet/transport/TestDottedIPAddress.h"

#include <QHostAddress>
#include <QRegularExpression>

cConnectedUnitSettings::cConnectedUnitSettings(cUnitConnection &Connection, cMainView &MainView,
                                               cRecentUnits &RecentUnits)
    : mConnection(Connection), mMainView(MainView), mRecentUnits(RecentUnits)
{
    connect(&Connection, &cUnitConnection::StateChanged, this, &cConnectedUnitSettings::Changed);
    // The unit's answers come and go with the connection.
    connect(&Connection, &cUnitConnection::PagesChanged, this, [this] {
        // Questions left from the former connection would be matched with the answers of the next
        // one.
        mIdentity.reset();
        mQuestions.clear();
        mIsNetworkChangedHere = false;
    });
}

const sUnitInformation &cConnectedUnitSettings::Get() const
{
    static const sUnitInformation NO_UNIT{
        .mNetworkSettings = {.mIPAddress = "", .mNetmask = "", .mGateway = "", .mDNS1 = "", .mDNS2 = ""}};
    // Callers need no test of their own: without a connection they get empty texts.
    return mConnection.IsConnected() ? mConnection.GetIdentity()->GetUnit() : NO_UNIT;
}

void cConnectedUnitSettings::changeUnitName(const QString &Name)
{
    // On-screen keyboards add a blank, which nobody sees, and nobody types at the login.
    const std::string Latin1Name = cTexts::UNIT_NAME.Bytes(Name.trimmed());
    if (!mConnection.IsConnected() || Latin1Name == Get().mUnitName)
        return;
    // Copied, because SetUnitName() changes what Get() returns.
    const std::string FormerName = Get().mUnitName;
    mConnection.GetIdentity()->SetUnitName(Latin1Name);
    TellRecentUnits(FormerName);
    emit Changed();
    Ask(M_GET_UNIT_NAME);
}

void cConnectedUnitSettings::AskForName()
{
    if (mConnection.IsConnected())
        Ask(M_GET_UNIT_NAME);
}

void cConnectedUnitSettings::AskForNetworkSettings()
{
    if (!mConnection.IsConnected())
        return;
    // Behind a router nothing else tells of a new name.
    Ask(M_GET_UNIT_NAME);
    Ask(M_GET_NETWORK_SETTINGS);
    // An offline unit's computer may have come into another network.
    Ask(M_GET_IP_AND_MAC_ADDRESSES);
}

void cConnectedUnitSettings::changeNetworkConfig(const sNetworkSettings &Settings)
{
    if (!mConnection.IsConnected() || Settings == Get().mNetworkSettings)
        return;
    mConnection.GetIdentity()->SetNetworkSettings(Settings);
    // Kept until the unit's answer about the network is evaluated, to tell a refused change from
    // one made elsewhere.
    mIsNetworkChangedHere = true;
    emit Changed();
    Ask(M_GET_NETWORK_SETTINGS);
}

// Called after the name has changed, with the name before that; an unchanged name does nothing.
void cConnectedUnitSettings::TellRecentUnits(const std::string &FormerName)
{
    // An offline unit forgets its name.
    if (!mConnection.IsRunningOffline() && Get().mUnitName != FormerName)
        mRecentUnits.Rename(QString::fromLatin1(FormerName.c_str()), QString::fromLatin1(Get().mUnitName.c_str()));
}

void cConnectedUnitSettings::Ask(UWORD Question)
{
    // The unit's page comes up when a connection is lost. Its questions would open that again.
    if (HasConnectionEnded(mConnection.GetUnit()))
        return;
    // Made at the first question and kept until the pages change. Both handlers are in place
    // before anything is requested.
    if (!mIdentity) {
        mIdentity.emplace("SM Unit Settings", mConnection.GetUnit().ConnectedUnitPath(nIdentity::OBJECT.mName), 0);
        mIdentity->OnAnswer(M_REPLY_OK, [this](const cZuNetMessage &Answer) { TakeAnswer(Answer); });
        // A failed question still has to leave the queue, or later answers would be taken for the
        // wrong ones. The local value stays.
        mIdentity->OnAnswer(M_REPLY_FAIL, [this](const cZuNetMessage &) { TakeQuestion(); });
    }
    // Queued before the request, so that its answer finds it.
    mQuestions.push_back(Question);
    mIdentity->Request(Question);
}

std::optional<UWORD> cConnectedUnitSettings::TakeQuestion()
{
    if (mQuestions.empty())
        return {};
    const UWORD Question = mQuestions.front();
    mQuestions.pop_front();
    return Question;
}

void cConnectedUnitSettings::TakeAnswer(const cZuNetMessage &Answer)
{
    // After two quick renamings, to B and then to C, two name questions are waiting. The first
    // answer may still say B and would undo C on the screen, so it is dropped.
    const std::optional<UWORD> Question = TakeQuestion();
    // When it was changed again meanwhile, the next answer counts.
    if (!Question || std::ranges::count(mQuestions, *Question) > 0)
        return;
    const std::string ToldName = Get().mUnitName;
    // The connection still has the name from before the renaming, so this must be read before
    // TakeUnitName().
    const bool IsRenamedHere = ToldName != mConnection.GetUnit().mName;
    const sNetworkSettings ToldNetwork = Get().mNetworkSettings;
    // An answer to another question leaves the flag for the network's own answer.
    const bool IsNetworkChangedHere =
        *Question == M_GET_NETWORK_SETTINGS && std::exchange(mIsNetworkChangedHere, false);
    mConnection.GetIdentity()->TakeAnswer(*Question, Answer);
    if (*Question == M_GET_UNIT_NAME)
        mConnection.TakeUnitName();
    // When the unit kept its old name, this also takes back the renaming that changeUnitName()
    // made in the recent units.
    TellRecentUnits(ToldName);
    emit Changed();

    const sNetworkSettings &Network = Get().mNetworkSettings;
    // With DHCP it keeps the addresses that it had.
    const bool HasNetwork = !IsNetworkChangedHere || Network == ToldNetwork || (Network.mDHCP && ToldNetwork.mDHCP);
    // Renamed here to "Hall", but answering "Bar", the unit has refused and the dialog appears. A
    // new name that came from elsewhere passes silently.
    if ((Get().mUnitName == ToldName || !IsRenamedHere) && HasNetwork)
        return;
    emit mMainView.ShowDialog(tr("The unit could not save its new %1, and keeps what it had.\nIs the unit's disk full?")
                                  .arg(HasNetwork ? tr("name") : tr("network settings")),
                              false, {tr("Nothing was changed")});
}

bool cConnectedUnitSettings::isUnitNameValid(const QString &Name)
{
    return !Name.isEmpty() && cTexts::UNIT_NAME.fault(Name).isEmpty();
}

bool cConnectedUnitSettings::isIPAddressValid(const QString &Address)
{
    // Behind a zero an octet is read as octal: 192.168.1.020 would be the unit at 192.168.1.16.
    return IsStringADottedIPAddress(Address.toStdString()) && QHostAddress(Address).toString() == Address &&
           !Address.endsWith(".255");
}

// Judges the form alone: "999,1,1,1" counts as well, though it is no valid address.
bool cConnectedUnitSettings::isMeantAsIPAddress(const QString &Text)
{
    // Some keypads have a comma for the point.
    static const QRegularExpression FOUR_NUMBERS(QRegularExpression::anchoredPattern("\\d+([.,]\\d+){3}"));
    return FOUR_NUMBERS.match(Text).hasMatch();
}

bool cConnectedUnitSettings::isSubnetMaskValid(const QString &Mask)
{
    return isIPAddressValid(Mask) && QHostAddress::parseSubnet("0.0.0.0/" + Mask).second > 0;
}

bool cConnectedUnitSettings::isWholeNetwork(const QString &Address, const QString &Mask)
{
    const quint32 Devices = ~QHostAddress(Mask).toIPv4Address();
    const quint32 Device = QHostAddress(Address).toIPv4Address() & Devices;
    return isIPAddressValid(Address) && (Device == 0 || Device == Devices);
}

bool cConnectedUnitSettings::isGatewayInNetwork(const QString &Gateway, const QString &Address, const QString &Mask)
{
    return QHostAddress(Gateway).isInSubnet(QHostAddress::parseSubnet(Address + '/' + Mask));
}
