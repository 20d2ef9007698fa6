/*
 * Runs small XML configurations, held in memory, through the functions that pick layouts, match
 * scenes, cut the document down for a runner and look up a unit's password. Cut joins the pieces
 * of a cut document into one text, so that the tests can compare it byte for byte with what a
 * runner should receive. Scenes are passed in with an index from 0, while the configuration counts
 * them from 1.
 */
#include "unit/layouts/ConfigDocument.h"

#include <gmock/gmock.h>
#include <QBuffer>

using namespace CustomController;

namespace {

/// As a runner of the user Bob gets it.
QByteArray Cut(QByteArray Config, UBYTE Device = 0)
{
    // QBuffer works on the very array it is pointed at, so Config has to outlive File.
    QBuffer File(&Config);
    File.open(QIODevice::ReadOnly);
    // Index 2 is scene number 3 in the configuration, {8} lists the resource ids that the runner
    // already has, and the map gives the address that takes the place of a password.
    const auto Document = CutRunnerDocument(File, {Device, "Bob"}, {2, "Show"}, {8}, {{"Foyer", "10.0.0.7"}});
    QByteArray Bytes;
    // A piece with a text of its own adds that text; one without stands for a range of bytes of
    // the original.
    for (const sDocumentPiece &Piece : Document.value().mPieces)
        Bytes += Piece.mText.isEmpty() ? Config.mid(int(Piece.mPosition), int(Piece.mLength)) : Piece.mText;
    return Bytes;
}

TEST(ConfigDocument, LayoutsAreChosenByUserDeviceSceneAndOrientation)
{
    const QByteArray ANY = "allUsers='1' allScenes='1' desktop='1' phone='1' ";
    const QByteArray FIRST = ANY + "orientation='1'", SECOND = ANY + "orientation='2'";
    // For device 1 the search goes on until both orientations are served: in FIRST, FIRST, SECOND,
    // ANY the third completes them, so the fourth is left out. Blanks count in user names: "Ann,
    // Bob,bob" holds " Bob" and "bob", but no "Bob".
    const struct {
        const char *mCase;
        UBYTE mDevice;
        std::vector<QByteArray> mLayouts;
        std::vector<int> mChosen;
    } CASES[] = {
        {"a desktop takes the first", 0, {"", FIRST, SECOND}, {1}},
        {"a phone goes on until it has both orientations", 1, {FIRST, FIRST, SECOND, ANY}, {0, 1, 2}},
        {"one layout can serve both", 1, {ANY, FIRST}, {0}},
        {"an unknown orientation serves none", 1, {ANY + "orientation='3'", FIRST}, {0, 1}},
        {"a tablet is no phone", 2, {ANY, "allUsers='1' allScenes='1' tablet='1'"}, {1}},
        {"an unknown device gets nothing", 3, {ANY}, {}},
        {"users are named exactly",
         0,
         {"users='Ann, Bob,bob' allScenes='1' desktop='1'", "users='Ann,Bob' allUsers='0' allScenes='1' desktop='1'"},
         {1}},
        {"scenes count from 1",
         0,
         {"allUsers='1' desktop='1'", "allUsers='1' desktop='1' scenes='2'", "scenes='3' allUsers='1' desktop='1'"},
         {2}},
    };
    for (const auto &Case : CASES) {
        // Layouts come in all three forms.
        const char *const ENDS[] = {"/>\n", ">\n  <Widget/>\n</Layout>\n", "></Layout>\n"};
        QByteArray Config = "<C>\n<Layouts>\n<!-- not counted -->\n";
        for (std::size_t i = 0; i < Case.mLayouts.size(); ++i)
            Config += "<Layout " + Case.mLayouts[i] + ENDS[i % 3];
        Config += "</Layouts>\n</C>";
        QBuffer File(&Config);
        File.open(QIODevice::ReadOnly);
        EXPECT_EQ(ChooseLayouts(File, {Case.mDevice, "Bob"}, {2, "Show"}).value().mIndices, Case.mChosen) << Case.mCase;
    }
}

TEST(ConfigDocument, ScenesAreNamedByNumbersRangesAndPatterns)
{
    const sCurrentScene FOURTH = {3, "Show für 2"};
    for (const char *Scenes : {"4", "1, 4", "3-5", "4-5", R"("Show*")", R"(9 "Talk" "Show f?r 2")", R"("* für *")"})
        EXPECT_TRUE(SceneInSceneString(Scenes, FOURTH)) << Scenes;
    // A pattern has to cover the whole name and heeds case. Quoted digits are a name, so "4" in
    // quotes does not mean scene 4, and a bound too large for an integer must not turn into a
    // match.
    for (const char *Scenes : {"", "3", "44", "2-4", "5-9", "99999999999-5", R"("Show")", R"("show*")", R"("4")"})
        EXPECT_FALSE(SceneInSceneString(Scenes, FOURTH)) << Scenes;
    EXPECT_TRUE(SceneInSceneString(R"("Café 4°" "Abend – 25 €")", {7, "Abend – 25 €"}));
    EXPECT_FALSE(SceneInSceneString(R"("Café 4°")", FOURTH)) << "a number in a name is none";
}

TEST(ConfigDocument, NoPasswordReachesARunner)
{
    // The blanks around a removed password stay, hence the double ones. The address appears only
    // where a password stood and the unit's name is in the map. The é takes two bytes in UTF-8, so
    // a position counted in characters would cut at the wrong place.
    const std::pair<QByteArray, QByteArray> CASES[] = {
        {R"(<Unit nameOrIpAddress="Foyer" password="pw"/>)",
         R"(<Unit nameOrIpAddress="Foyer"  unitFinderIpAddress="10.0.0.7" />)"},
        {R"(<Unit nameOrIpAddress="Café" password="pw" a="1"/>)", R"(<Unit nameOrIpAddress="Café"  a="1"/>)"},
        {R"(<Unit nameOrIpAddress="Foyer"/>)", R"(<Unit nameOrIpAddress="Foyer"/>)"},
        {"<Unit password = 'pw'\n nameOrIpAddress='Foyer'/>",
         "<Unit  unitFinderIpAddress=\"10.0.0.7\" \n nameOrIpAddress='Foyer'/>"},
        {R"(<Unit a="password='" password="pw" b='1'/>)", R"(<Unit a="password='"  b='1'/>)"},
        {R"(<Unit password="pw"/><Unit password="pw"/>)", "<Unit /><Unit />"},
    };
    for (const auto &[Unit, Expected] : CASES) {
        for (const QByteArray Break : {"\n", ""}) {
            EXPECT_EQ(Cut("<C>" + Unit + Break + "<Layouts/>\n</C>").toStdString(),
                      ("<C>" + Expected + Break + "<Layouts/>\n    <Resources>\n    </Resources>\n</C>").toStdString());
        }
    }
}

TEST(ConfigDocument, ARunnerGetsTheResourcesThatItsLayoutsUseAndItLacks)
{
    // Bob's layout uses 9, 7 and 8. The runner has 8 already, so 7 and 9 follow in the order of
    // the file, and the second resource with id 7 is dropped.
    const QByteArray Mine = "<C>\n<Layouts>\n<Layout users='Bob' allScenes='1' phone='1' orientation='1'>\n"
                            "<Widget resourceId=\"9\" backResourceId=\"7\" onResourceId=\"8\" offResourceId=\"\"/>\n"
                            "</Layout>\n";
    const QByteArray Foreign = "<Layout users='Ann' allScenes='1' phone='1'>\n<Widget resourceId=\"6\"/>\n</Layout>\n";
    EXPECT_EQ(Cut(Mine + Foreign +
                      " </Layouts>\n<Resource id=\"6\"/>\n<Resource id=\"7\"/>\n<Resource id=\"7\" second=''/>\n"
                      "<Resource id=\"8\"/>\n<Resource id=\"9\"/>\n</C>",
                  1),
              Mine +
                  " </Layouts>\n    <Resources>\n<Resource id=\"7\"/>\n<Resource id=\"9\"/>\n    </Resources>\n</C>");
}

TEST(ConfigDocument, AnotherUnitsPasswordIsFoundUnderItsExactName)
{
    // The first Bar stands outside Units and does not count.
    QByteArray Config = "<C><A><Unit nameOrIpAddress='Bar' password='no'/></A><Units><B/><Unit nameOrIpAddress='Hall'/>"
                        "<Unit password='yes' nameOrIpAddress='Bar'/></Units></C>";
    QBuffer File(&Config);
    File.open(QIODevice::ReadOnly);
    EXPECT_EQ(GetAdminPassword(File, "Bar"), "yes");
    EXPECT_EQ(GetAdminPassword(File, "bar"), "");
    EXPECT_EQ(GetAdminPassword(File, "Hall"), "");
}

} // namespace
