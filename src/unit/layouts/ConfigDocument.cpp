/*
 * Checks configuration files and cuts out of them what one runner needs. Two ways of reading stand
 * side by side: an XML reader for the root, its attributes and the units, and a line by line
 * search for layouts and resources, which relies on the editor's habit of giving an element its
 * own line. CutRunnerDocument joins them: ChooseLayouts collects head, layouts and resource ids,
 * passwords are taken out of the head, and resources are noted as positions in the file. The
 * functions share the file's position, so their order matters.
 */
#include "ConfigDocument.h"

#include "base/Trace.h"

#include <QRegExp>
#include <QRegularExpression>
#include <QXmlStreamReader>

namespace CustomController {

namespace {

/// A layout serves one way of holding a phone or tablet, or both.
enum eOrientation { BOTH_ORIENTATIONS, FIRST_ORIENTATION, SECOND_ORIENTATION };

/// Reads the file as XML, from its start up to and including the start of the root element.
class cRootReader : public QXmlStreamReader {
public:
    explicit cRootReader(QIODevice &File) : QXmlStreamReader(&File)
    {
        setNamespaceProcessing(false);
        // Going back to the start makes the result independent of earlier reads. The XML reader
        // reads ahead in blocks, so the file's position means nothing afterwards, and
        // ReadUpToLayouts goes back to the start itself.
        mFound = File.seek(0) && readNextStartElement();
    }

    bool FoundRootOrTrace() const
    {
        if (!mFound)
            ERR_TRACE("Error reading start element - found %s", qPrintable(name().toString()));
        return mFound;
    }

    /// Goes to the next child of that name.
    bool FindChild(const char *Name)
    {
        while (readNextStartElement()) {
            if (name() == QLatin1String(Name))
                return true;
            // Without skipping, the search would go down into the element and find grandchildren
            // too. For the same reason a caller must finish with a found child before it asks for
            // the next.
            skipCurrentElement();
        }
        return false;
    }

    bool mFound;
};

bool HasInOrder(const QByteArray &Line, const char *First, const char *Second)
{
    const int Start = Line.indexOf(First);
    return Start >= 0 && Line.indexOf(Second, Start) >= 0;
}

/// Reads the file from its start up to and including the line that opens the layouts; false when there is none.
bool ReadUpToLayouts(QIODevice &File, sLayoutChoice &Choice)
{
    for (File.seek(0); !File.atEnd();) {
        const QByteArray Line = File.readLine();
        const QByteArray Trimmed = Line.trimmed();
        if (Trimmed.endsWith("<Layouts>") || Trimmed.endsWith("<Layouts/>")) {
            // Whatever else stands on that line belongs to the head.
            const int Start = Trimmed.lastIndexOf('<') == 0 ? 0 : Line.lastIndexOf('<');
            Choice.mHead += Line.left(Start);
            Choice.mLayouts = Line.mid(Start);
            return true;
        }
        // An empty line before the end means that reading failed; going on could loop forever.
        if (Line.isEmpty())
            break;
        Choice.mHead += Line;
    }
    return false;
}

QList<QByteArray> ReadLayout(QIODevice &File, const QByteArray &FirstLine)
{
    QList<QByteArray> Lines = {FirstLine};
    if (HasInOrder(FirstLine, "<Layout ", "/>"))
        return Lines;
    // An empty line marks the end of the file, so a layout that is not closed ends there.
    while (!Lines.last().isEmpty() && !Lines.last().contains("</Layout>"))
        Lines += File.readLine();
    return Lines;
}

/// The layout's orientation, when it is meant for the runner.
std::optional<int> MatchLayout(const QList<QByteArray> &Lines, const sRunner &Runner, const sCurrentScene &Scene)
{
    // Indexed by the runner's device type: type 1 looks at the attribute "phone". The order must
    // follow eDeviceType.
    constexpr const char *DEVICES[] = {"desktop", "phone", "tablet"};

    QXmlStreamReader Reader;
    Reader.setNamespaceProcessing(false);
    // A start tag may spread over several lines. The reader stops for lack of data and goes on
    // when the next line is added, until the tag is whole.
    for (const QByteArray &Line : Lines) {
        Reader.addData(Line);
        if (Reader.readNextStartElement())
            break;
    }
    const QXmlStreamAttributes Attributes = Reader.attributes();
    const auto Text = [&](const char *Name) { return Attributes.value(QLatin1String(Name)).toString(); };
    const auto IsSet = [&](const char *Name) { return Text(Name).toInt() != 0; };

    // Without the test for the attribute, a missing one would split into one empty name and match
    // a runner without a name.
    const bool IsNamed =
        Attributes.hasAttribute("users") && Text("users").split(',').contains(QString::fromStdString(Runner.mUserName));
    const bool ForDevice = Runner.mDeviceType < std::size(DEVICES) && IsSet(DEVICES[Runner.mDeviceType]);
    // Device, user and scene must all fit. A missing attribute reads as 0 and so counts as not
    // set.
    if (ForDevice && (IsSet("allUsers") || IsNamed) &&
        (IsSet("allScenes") || SceneInSceneString(Text("scenes"), Scene)))
        return Text("orientation").toInt();
    return {};
}

void AppendResourceIds(const QByteArray &Line, std::set<int> &Ids)
{
    static const QRegularExpression RESOURCE_ID(R"re([Rr]esourceId="([0-9]+)")re");
    if (!HasInOrder(Line, "<Widget ", ">"))
        return;
    // The set keeps an id once, however many widgets use it.
    for (auto Matches = RESOURCE_ID.globalMatch(QString::fromLatin1(Line)); Matches.hasNext();)
        Ids.insert(Matches.next().capturedRef(1).toInt());
}

/// From where the file stands; the first line of an id counts.
void AppendResourceLines(QIODevice &File, std::set<int> Wanted, std::vector<sDocumentPiece> &Pieces)
{
    static const QByteArray START = "<Resource id=\"";
    while (!Wanted.empty()) {
        // Taken before the line is read, so that the piece covers the whole line with its
        // indentation and line end.
        const qint64 Position = File.pos();
        const QByteArray Line = File.readLine();
        if (Line.isEmpty())
            return;
        const int Start = Line.indexOf(START);
        if (Start < 0)
            continue;
        const int Digits = Start + START.size();
        bool IsNumber = false;
        const int Id = Line.mid(Digits, Line.indexOf('"', Digits) - Digits).toInt(&IsNumber);
        // Erasing succeeds once per id, which skips later lines with the same id and ends the loop
        // as soon as nothing is wanted.
        if (IsNumber && Wanted.erase(Id))
            Pieces.push_back({.mPosition = Position, .mLength = Line.size()});
    }
}

/// The tag without its password, however that is written. The unit's address takes its place.
QByteArray WithoutPassword(QByteArray Tag, const std::map<QString, QString> &UnitAddresses)
{
    // The lookbehind keeps a match from starting inside a longer name, so "oldpassword" is not
    // taken for "password". Either kind of quote leaves the value in group 2.
    static const QRegularExpression ATTRIBUTE(R"re((?<![\w:.-])([\w:.-]++)\s*+=\s*+(?|"([^"]*+)"|'([^']*+)'))re");

    QList<QRegularExpressionMatch> Passwords;
    QByteArray Replacement;
    // As Latin-1 every character is a byte, and stays the byte that it is.
    for (auto Matches = ATTRIBUTE.globalMatch(QString::fromLatin1(Tag.constData(), Tag.size())); Matches.hasNext();) {
        const QRegularExpressionMatch Attribute = Matches.next();
        if (Attribute.capturedRef(1) == "password")
            Passwords.prepend(Attribute);
        if (Attribute.capturedRef(1) != "nameOrIpAddress")
            continue;
        // The value goes back to its bytes and is then read as UTF-8, as the map has real names
        // for keys.
        const auto Found = UnitAddresses.find(QString::fromUtf8(Attribute.capturedRef(2).toLatin1()));
        if (Found != UnitAddresses.end() && !Found->second.isEmpty())
            Replacement = " unitFinderIpAddress=\"" + Found->second.toLatin1() + "\" ";
    }
    for (const QRegularExpressionMatch &Password : Passwords)
        Tag.replace(Password.capturedStart(), Password.capturedLength(), std::exchange(Replacement, {}));
    return Tag;
}

QByteArray AddUnitIpAddressesAndRemovePasswords(const QByteArray &Head, const std::map<QString, QString> &UnitAddresses)
{
    // Splitting and joining at the same character gives back the text unchanged but for the tags
    // replaced here.
    QList<QByteArray> Tags = Head.split('<');
    for (QByteArray &Tag : Tags) {
        if (Tag.contains("password"))
            Tag = WithoutPassword(Tag, UnitAddresses);
    }
    return Tags.join('<');
}

} // namespace

bool IsConfigDocument(QIODevice &File)
{
    cRootReader Reader(File);
    // Reading to the end is what finds an error behind the root element.
    while (!Reader.atEnd())
        Reader.readNext();
    // No layout is meant for this runner, so all are read.
    const sRunner Nobody = {.mDeviceType = DEVICE_TABLET + 1, .mUserName = {}};
    return Reader.mFound && !Reader.hasError() && ChooseLayouts(File, Nobody, {});
}

bool AllowsUserList(QIODevice &File)
{
    // An empty file is no error, so it gives no trace.
    if (File.size() == 0)
        return false;
    const cRootReader Reader(File);
    return Reader.FoundRootOrTrace() && Reader.attributes().value("allowUserList") == "true";
}

std::string GetAdminPassword(QIODevice &File, const std::string &UnitKey)
{
    cRootReader Reader(File);
    if (!Reader.FoundRootOrTrace() || !Reader.FindChild("Units"))
        return {};
    // The step leaves the unit just looked at, so that the next search stays among its siblings.
    for (; Reader.FindChild("Unit"); Reader.skipCurrentElement()) {
        if (Reader.attributes().value("nameOrIpAddress") == QString::fromStdString(UnitKey))
            return Reader.attributes().value("password").toString().toStdString();
    }
    return {};
}

std::optional<sLayoutChoice> ChooseLayouts(QIODevice &File, const sRunner &Runner, const sCurrentScene &Scene)
{
    sLayoutChoice Choice;
    if (!ReadUpToLayouts(File, Choice))
        return {};
    if (Choice.mLayouts.contains("<Layouts/>"))
        return Choice;

    std::set<int> Orientations;
    int Index = -1;
    for (QByteArray Line; !(Line = File.readLine()).isEmpty();) {
        if (Line.contains("</Layouts>")) {
            // Only the tag itself: a layout in front of it may be somebody else's.
            Choice.mLayouts += Line.trimmed() == "</Layouts>" ? Line : "    </Layouts>\n";
            return Choice;
        }
        if (!Line.contains("<Layout "))
            continue;
        // Counted before the match, so an index is a layout's place among all layouts, not among
        // the chosen ones.
        ++Index;
        const QList<QByteArray> Lines = ReadLayout(File, Line);
        const std::optional<int> Orientation = MatchLayout(Lines, Runner, Scene);
        if (!Orientation)
            continue;
        Choice.mIndices.push_back(Index);
        for (const QByteArray &LayoutLine : Lines) {
            Choice.mLayouts += LayoutLine;
            AppendResourceIds(LayoutLine, Choice.mResourceIds);
        }
        Orientations.insert(*Orientation);
        // A desktop is content with its first match. A phone or tablet goes on until both ways of
        // holding it are served: after orientations 1, 1 and 2 three layouts are taken and the
        // rest are not read.
        if (Runner.mDeviceType == DEVICE_DESKTOP || Orientations.contains(BOTH_ORIENTATIONS) ||
            (Orientations.contains(FIRST_ORIENTATION) && Orientations.contains(SECOND_ORIENTATION))) {
            Choice.mLayouts += "    </Layouts>\n";
            return Choice;
        }
    }
    // The file ended before the list did, so even layouts that matched are dropped.
    return {};
}

std::optional<sRunnerDocument> CutRunnerDocument(QIODevice &File, const sRunner &Runner, const sCurrentScene &Scene,
                                                 const std::vector<UWORD> &HeldResourceIds,
                                                 const std::map<QString, QString> &UnitAddresses)
{
    const cRootReader Root(File);
    if (!Root.mFound) {
        ERR_TRACE("Problem getting top level tag");
        return {};
    }
    std::optional<sLayoutChoice> Choice = ChooseLayouts(File, Runner, Scene);
    if (!Choice) {
        ERR_TRACE("Custom controller config file has no list of layouts");
        return {};
    }
    // The runner has these already, so their lines are left out.
    for (UWORD Id : HeldResourceIds)
        Choice->mResourceIds.erase(Id);

    const QByteArray Head = AddUnitIpAddressesAndRemovePasswords(Choice->mHead, UnitAddresses);
    std::vector<sDocumentPiece> Pieces = {{Head + Choice->mLayouts + "    <Resources>\n"}};
    // Goes on from where ChooseLayouts stopped. That may be amid the layouts, whose remaining
    // lines are passed over because they open no resource.
    AppendResourceLines(File, Choice->mResourceIds, Pieces);
    Pieces.push_back({"    </Resources>\n</" + Root.qualifiedName().toUtf8() + ">"});
    return sRunnerDocument{Choice->mIndices, Pieces};
}

bool SceneInSceneString(const QString &Scenes, const sCurrentScene &Scene)
{
    static const QRegularExpression TOKEN(R"re(([0-9]+)(?:-([0-9]+))?|"((?:[^"\\]|\\\\|\\"\\\*)++)")re");

    // Scenes are counted from 0 inside the unit and from 1 in the text. For "3-5" the stored
    // numbers 2 and 3 match, while 4, shown as 5, does not.
    const int Number = Scene.mNumber + 1;
    for (auto Tokens = TOKEN.globalMatch(Scenes); Tokens.hasNext();) {
        const QRegularExpressionMatch Token = Tokens.next();
        if (Token.capturedLength(3)) {
            // The pattern must cover the whole name, and upper and lower case differ.
            const QRegExp Pattern(Token.captured(3), Qt::CaseSensitive, QRegExp::WildcardUnix);
            if (Pattern.exactMatch(QString::fromStdString(Scene.mName)))
                return true;
            continue;
        }
        bool IsNumber = false;
        const int First = Token.capturedRef(1).toInt(&IsNumber);
        const bool IsRange = Token.capturedLength(2);
        if (IsNumber && (IsRange ? First <= Number && Number < Token.capturedRef(2).toInt() : First == Number))
            return true;
    }
    return false;
}

} // namespace CustomController
