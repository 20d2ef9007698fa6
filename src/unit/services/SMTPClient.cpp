#include "SMTPClient.h"

#include "base/Fields.h"

#include <QDateTime>
#include <QFile>
#include <QThread>
#include <QUrl>
#include <QUuid>

#include <curl/curl.h>
#include <sys/socket.h>

namespace {

/// Until a server has greeted and let the unit log in.
constexpr long SECONDS_TO_CONNECT = 20;
/// A server may look into a mail for half a minute before it says that it has taken it: who gives up earlier calls a
/// mail lost that arrives. Not longer than the pause between two mails, or they would pile up behind a server that
/// hangs.
constexpr long SECONDS_TO_ANSWER = 60;

using tLines = std::unique_ptr<curl_slist, decltype(&curl_slist_free_all)>;
using tParts = std::unique_ptr<curl_mime, decltype(&curl_mime_free)>;

tLines Lines(std::initializer_list<std::string> Texts)
{
    curl_slist *List = nullptr;
    for (const std::string &Text : Texts)
        List = curl_slist_append(List, Text.c_str());
    return {List, curl_slist_free_all};
}

/// A line break would begin a header or a command of its own.
std::string OneLine(std::string Text)
{
    std::ranges::replace_if(
        Text, [](UBYTE Byte) { return Byte < ' '; }, ' ');
    return Text;
}

std::string Bracketed(std::string Address)
{
    // Mail programs copy it with its name: "Zoe <zoe@example.org>".
    if (std::ranges::count(Address, '<') == 1 && Address.find('<') < Address.find('>'))
        Address.erase(0, Address.find('<'));
    std::erase_if(Address, [](UBYTE Byte) { return Byte <= ' ' || Byte == '<' || Byte == '>'; });
    return '<' + Address + '>';
}

/// Any text as words of a header: simple ones as they are, others encoded.
std::string Words(const std::string &Text)
{
    constexpr std::size_t BYTES_OF_A_WORD = 45;

    std::string Rest = QString::fromStdString(OneLine(Text)).toStdString();
    if (std::ranges::all_of(
            Rest, [](UBYTE Byte) { return Byte < 128 && (std::isalnum(Byte) || Byte == ' ' || Byte == '-'); }))
        return Rest;
    QByteArrayList Encoded;
    while (!Rest.empty()) {
        const std::string Word = CutText(Rest, BYTES_OF_A_WORD);
        Encoded.append("=?UTF-8?B?" + QByteArray::fromStdString(Word).toBase64() + "?=");
        Rest.erase(0, Word.size());
    }
    return Encoded.join("\r\n ").toStdString();
}

tLines HeadersOf(const sEmail &Email)
{
    const auto Mailbox = [](const sRecipient &Who) { return Words(Who.mName) + ' ' + Bracketed(Who.mAddress); };
    const sRecipient &Sender = Email.mProfile.mSender;
    const std::string Domain = Sender.mAddress.substr(Sender.mAddress.rfind('@') + 1);
    return Lines({"Date: " + QDateTime::currentDateTimeUtc().toString(Qt::RFC2822Date).toStdString(),
                  "Message-ID: " + Bracketed(QUuid::createUuid().toString(QUuid::Id128).toStdString() + '@' + Domain),
                  "From: " + Mailbox(Sender), "To: " + Mailbox(Email.mRecipient),
                  "Subject: " + Words(Email.mSubject.toStdString()),
                  Email.mIsHTML ? "Content-Type: multipart/related" : "Content-Type: multipart/mixed"});
}

tParts PartsOf(const sEmail &Email, CURL *Session)
{
    tParts Parts(curl_mime_init(Session), curl_mime_free);
    if (Email.mBody.isEmpty())
        return Parts;
    const auto AddPart = [&] {
        curl_mimepart *const Part = curl_mime_addpart(Parts.get());
        curl_mime_encoder(Part, "base64");
        return Part;
    };
    const QByteArray Text = Email.mBody.toUtf8().replace("\n", "\r\n");
    curl_mimepart *const Body = AddPart();
    curl_mime_data(Body, Text.data(), std::size_t(Text.size()));
    curl_mime_type(Body, Email.mIsHTML ? "text/html; charset=utf-8" : "text/plain; charset=utf-8");

    for (const sFileAttachment &File : Email.mAttachments) {
        if (File.mPath.isEmpty())
            continue;
        curl_mimepart *const Part = AddPart();
        curl_mime_filedata(Part, QFile::encodeName(File.mPath));
        if (!File.mContentType.isEmpty())
            curl_mime_type(Part, OneLine(File.mContentType.toStdString()).c_str());
        if (Email.mIsHTML && !File.mContentId.isEmpty()) {
            const std::string Id = "Content-ID: " + Bracketed(File.mContentId.toStdString());
            curl_mime_headers(Part, Lines({"Content-Disposition: inline", Id}).release(), true);
        }
    }
    return Parts;
}

} // namespace

cSMTPClient::cSMTPClient(const cEmailConnectionProfile &Profile, const QByteArray &Authorities)
    : mSession(curl_easy_init(), curl_easy_cleanup)
{
    const auto Set = [this](CURLoption Option, auto Value) { curl_easy_setopt(mSession.get(), Option, Value); };

    QUrl Server;
    Server.setScheme(Profile.mConnectionType == Profile.eSSL ? "smtps" : "smtp");
    Server.setHost(QString::fromStdString(Profile.mServer).trimmed());
    Server.setPort(Profile.mPort);
    Set(CURLOPT_URL, Server.toEncoded().constData());
    Set(CURLOPT_PROXY, "");
    Set(CURLOPT_NOSIGNAL, 1L);
    Set(CURLOPT_CONNECTTIMEOUT, SECONDS_TO_CONNECT);
    Set(CURLOPT_SERVER_RESPONSE_TIMEOUT, SECONDS_TO_ANSWER);
    Set(CURLOPT_LOW_SPEED_LIMIT, 1L);
    Set(CURLOPT_LOW_SPEED_TIME, SECONDS_TO_ANSWER);

    if (Profile.mConnectionType != Profile.eTCP)
        Set(CURLOPT_USE_SSL, long(CURLUSESSL_ALL));
    if (!Authorities.isEmpty()) {
        curl_blob Blob = {const_cast<char *>(Authorities.data()), std::size_t(Authorities.size()), CURL_BLOB_COPY};
        Set(CURLOPT_CAINFO_BLOB, &Blob);
    }
    if (!Profile.mLogin.empty()) {
        Set(CURLOPT_USERNAME, QString::fromStdString(Profile.mLogin).trimmed().toUtf8().constData());
        Set(CURLOPT_PASSWORD, Profile.GetPassword().c_str());
        Set(CURLOPT_LOGIN_OPTIONS, Profile.mAuthenticationType == Profile.eAuthLogin ? "AUTH=LOGIN" : "AUTH=PLAIN");
    }
    Set(CURLOPT_MAIL_FROM, Bracketed(Profile.mSender.mAddress).c_str());

    const curl_xferinfo_callback MustStop = [](void *, curl_off_t, curl_off_t, curl_off_t, curl_off_t) {
        return int(QThread::currentThread()->isInterruptionRequested());
    };
    Set(CURLOPT_XFERINFOFUNCTION, MustStop);
    Set(CURLOPT_NOPROGRESS, 0L);
    const curl_debug_callback Listen = [](CURL *, curl_infotype Kind, char *Data, std::size_t Size, void *Client) {
        if (Kind == CURLINFO_HEADER_IN || Kind == CURLINFO_HEADER_OUT)
            static_cast<cSMTPClient *>(Client)->Overhear(Kind == CURLINFO_HEADER_OUT, QByteArray(Data, int(Size)));
        return 0;
    };
    Set(CURLOPT_DEBUGFUNCTION, Listen);
    Set(CURLOPT_DEBUGDATA, this);
    Set(CURLOPT_VERBOSE, 1L);
    static_assert(sizeof mReason >= CURL_ERROR_SIZE);
    Set(CURLOPT_ERRORBUFFER, mReason);
}

cSMTPClient::sOutcome cSMTPClient::Send(const sEmail &Email)
{
    const auto Set = [this](CURLoption Option, auto Value) { curl_easy_setopt(mSession.get(), Option, Value); };
    const tLines Recipients = Lines({Bracketed(Email.mRecipient.mAddress)});
    const tLines Headers = HeadersOf(Email);
    const tParts Parts = PartsOf(Email, mSession.get());
    Set(CURLOPT_MAIL_RCPT, Recipients.get());
    Set(CURLOPT_HTTPHEADER, Headers.get());
    Set(CURLOPT_MIMEPOST, Parts.get());
    mStep = eConnect;
    mLastResponse.clear();
    mQuitting = false;
    const CURLcode Code = curl_easy_perform(mSession.get());
    if (Code == CURLE_OPERATION_TIMEDOUT || Code == CURLE_ABORTED_BY_CALLBACK)
        HangUp();
    return OutcomeOf(Code);
}

/// Nobody waits for the goodbye of a server that hangs, nor takes its late answer for the one to the next mail.
void cSMTPClient::HangUp()
{
    curl_socket_t Socket = CURL_SOCKET_BAD;
    curl_easy_getinfo(mSession.get(), CURLINFO_ACTIVESOCKET, &Socket);
    ::shutdown(Socket, SHUT_RDWR);
}

/// Only the dialogue tells how far a mail has come, and what the server had against it.
void cSMTPClient::Overhear(bool IsOurs, const QByteArray &Line)
{
    if (!IsOurs) {
        // The reason often stands in the first of several lines, which have a dash behind their code.
        const bool GoesOn = mLastResponse.mid(mLastResponse.lastIndexOf('\n') + 1, 4).endsWith('-');
        if (!mQuitting)
            mLastResponse = GoesOn ? mLastResponse + '\n' + Line.trimmed() : Line.trimmed();
    } else if (Line.startsWith("AUTH ")) {
        mStep = eLogIn;
    } else if (Line.startsWith("MAIL FROM:")) {
        mStep = eSend;
    } else if (Line.startsWith("QUIT\r")) {
        mQuitting = true;
    }
}

cSMTPClient::sOutcome cSMTPClient::OutcomeOf(int Code) const
{
    const QString Explanation = curl_easy_strerror(CURLcode(Code));
    const auto Failure = [](eStep Step, const char *Error, const QString &Details) {
        const char *const What = Step == eConnect ? "Failed to connect to host... "
                                 : Step == eLogIn ? "Login Failed... "
                                                  : "Failed to Send... ";
        return sOutcome{Step, QString(What) + Error + '\n' + Details};
    };
    switch (Code) {
    case CURLE_OK:
        return {eDone, "Message sent"};
    case CURLE_URL_MALFORMAT:
    case CURLE_COULDNT_RESOLVE_HOST:
        return {eLookUp, "Failed to resolve host... " + Explanation};
    case CURLE_LOGIN_DENIED:
        return Failure(eLogIn, "Authentication Failed",
                       mStep == eLogIn ? mLastResponse : "The server does not offer this kind of authentication.");
    case CURLE_OPERATION_TIMEDOUT:
        return Failure(mStep,
                       mLastResponse.isEmpty()           ? "Connection timed out"
                       : mLastResponse.startsWith("354") ? "Send data timed out"
                                                         : "Response timed out",
                       mLastResponse);
    }
    // The first digit of a response says whose fault it is.
    if (mLastResponse.startsWith('4'))
        return Failure(mStep, "Server error", mLastResponse);
    if (mLastResponse.startsWith('5'))
        return Failure(mStep, "Client error", mLastResponse);
    return Failure(mStep, "", *mReason ? mReason : Explanation);
}
