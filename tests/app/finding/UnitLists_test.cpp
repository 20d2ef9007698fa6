/*
 * Checks how the units that announce themselves are sorted into lists, how the names of recently
 * used units are stored, and how an announcement is read. Announcements go straight into the
 * finder by UnitSeen, without a network, and the lists are read back row by row through Qt
 * properties. The recent names lie in a file whose folder depends on the unit type, so the fixture
 * sets the type before each test and removes the folder after it. Otherwise one test would start
 * with the names of another.
 */
#include "ErrorTraces.h"

#include "app/finding/RecentUnits.h"
#include "app/finding/UnitLists.h"
#include "base/FileLocations.h"
#include "zunet/transport/MultiUnitFinder.h"

#include <gmock/gmock.h>
#include <QDir>
#include <QFileInfo>

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

// The text "no file" tells a missing file from an empty one; the check after Clear() depends on
// this difference.
QByteArray RecentUnitsFile()
{
    QFile File(cFileLocations::RecentUnitsFilePath());
    return File.open(QIODevice::ReadOnly) ? File.readAll() : "no file";
}

class cUnitListsTest : public testing::Test {
protected:
    /// As at the program's start, whatever ran offline before.
    cUnitListsTest() { cFileLocations::ConfigureForUnitType(nZemUnitType::ZEM_64_VARROW); }
    // The whole folder goes, not just the file, because one test puts a folder where the file
    // belongs.
    ~cUnitListsTest() override { QDir(QFileInfo(cFileLocations::RecentUnitsFilePath()).path()).removeRecursively(); }

    void Announce(const QString &Name, const QString &FindName = "Varrow Find", const char *Address = "10.0.0.1")
    {
        mFinder.UnitSeen({QHostAddress(Address), Name, FindName, {}});
    }

    // Reading by property name lets one helper serve "unitName" and "target". A property that does
    // not exist would give an empty string for each row.
    static std::vector<QString> Names(const cAvailableUnitList &List, const char *Property = "unitName")
    {
        std::vector<QString> Names;
        for (int i = 0; i < List.count(); ++i)
            Names.push_back(List.itemAt(i)->property(Property).toString());
        return Names;
    }

    cMultiUnitFinder mFinder;
};

TEST_F(cUnitListsTest, SortUnitsByWhetherTheyAreRecentAndThere)
{
    cRecentUnits Recent;
    const cUnitLists Lists(mFinder, Recent);
    for (const char *Name : {"Hall", "Foyer", "Chapel"})
        Announce(Name);
    // A unit with this find name appears in none of the lists.
    Announce("Remote", "Remo 6 Find");
    EXPECT_THAT(Names(Lists.mAvailable), ElementsAre("Hall", "Foyer", "Chapel"));
    EXPECT_THAT(Names(Lists.mOthers), ElementsAre("Hall", "Foyer", "Chapel"));
    EXPECT_THAT(Names(Lists.mRecent), IsEmpty());

    // The last name connected comes first, so mRecent shows Foyer before Chapel, while mAvailable
    // keeps the order of the announcements. Court was never announced and therefore lands in
    // mUnavailableRecent.
    for (const char *Name : {"Court", "Chapel", "Foyer"})
        Recent.UpdateLastConnected(Name);
    EXPECT_THAT(Names(Lists.mAvailable), ElementsAre("Hall", "Foyer", "Chapel"));
    EXPECT_THAT(Names(Lists.mRecent), ElementsAre("Foyer", "Chapel"));
    EXPECT_THAT(Names(Lists.mOthers), ElementsAre("Hall"));
    EXPECT_THAT(Lists.mUnavailableRecent, ElementsAre("Court"));

    Recent.Remove("Foyer");
    EXPECT_THAT(Names(Lists.mOthers), ElementsAre("Hall", "Foyer"));
}

TEST_F(cUnitListsTest, UnitsOfTheSameNameAreToldApartByTheirAddresses)
{
    cRecentUnits Recent;
    // The recent list holds only a name, so it matches both units that bear it. Their targets are
    // then the addresses, as the name would not tell them apart; Hall is unique and keeps its name
    // as target.
    Recent.UpdateLastConnected("Zem-64");
    const cUnitLists Lists(mFinder, Recent);
    for (const char *Address : {"10.0.0.1", "10.0.0.2"})
        Announce("Zem-64", "Varrow Find", Address);
    Announce("Hall", "Varrow Find", "10.0.0.3");
    EXPECT_THAT(Names(Lists.mRecent, "target"), ElementsAre("10.0.0.1", "10.0.0.2"));
    EXPECT_THAT(Names(Lists.mOthers, "target"), ElementsAre("Hall"));
}

TEST_F(cUnitListsTest, AUnitThatHasMovedAwayFromTheAddressInItsNameIsReachedByThePresentOne)
{
    const cRecentUnits Recent;
    const cUnitLists Lists(mFinder, Recent);
    Announce("10.0.0.9", "Varrow Find", "10.0.0.1");
    Announce("10.0.0.2", "Varrow Find", "10.0.0.2");
    EXPECT_THAT(Names(Lists.mOthers, "target"), ElementsAre("10.0.0.1", "10.0.0.2"));
}

TEST_F(cUnitListsTest, RecentUnitsOutlastTheProgram)
{
    cRecentUnits Recent;
    EXPECT_THAT(Recent.GetNames(), IsEmpty());
    // These are eleven names for a list of ten, so k pushes out a. Connecting c again moves it to
    // the front without a second entry.
    for (char Name = 'a'; Name <= 'k'; ++Name)
        Recent.UpdateLastConnected(QString(Name));
    Recent.UpdateLastConnected("c");
    Recent.UpdateLastConnected("c");
    EXPECT_EQ(RecentUnitsFile(), "c\nk\nj\ni\nh\ng\nf\ne\nd\nb\n");

    // An offline unit of another type has folders of its own.
    cFileLocations::ConfigureForUnitType(nZemUnitType::ZEM_16_MOBBET);
    // Recent was made before the type changed and still writes to its first folder. Without b nine
    // names are left, so Größe fits in front and d stays at the end.
    Recent.Remove("b");
    // An unknown one gets no place.
    Recent.Rename("x", "y");
    Recent.Rename("c", "a");
    Recent.Rename("a", "c");
    Recent.UpdateLastConnected("Größe");
    cFileLocations::ConfigureForUnitType(nZemUnitType::ZEM_64_VARROW);
    EXPECT_THAT(cRecentUnits().GetNames(), ElementsAre("Größe", "c", "k", "j", "i", "h", "g", "f", "e", "d"));

    Recent.Clear();
    // Clearing leaves an empty file behind instead of deleting it.
    EXPECT_EQ(RecentUnitsFile(), "");
}

TEST_F(cUnitListsTest, WindowsShareTheRecentUnits)
{
    cRecentUnits First;
    cRecentUnits Second;
    First.UpdateLastConnected("Hall");
    Second.UpdateLastConnected("Foyer");
    // First must take in Foyer, which Second has stored since, or its own write would drop that
    // name.
    First.UpdateLastConnected("Court");
    EXPECT_THAT(First.GetNames(), ElementsAre("Court", "Foyer", "Hall"));
    Second.Remove("Hall");
    EXPECT_THAT(cRecentUnits().GetNames(), ElementsAre("Court", "Foyer"));

    QStringList Shown;
    QObject::connect(&Second, &cRecentUnits::Changed, [&] { Shown = Second.GetNames(); });
    // Both windows rename the same unit. The second call finds Court already replaced and must not
    // add another Yard.
    for (cRecentUnits *Window : {&First, &Second})
        Window->Rename("Court", "Yard");
    EXPECT_THAT(Shown, ElementsAre("Yard", "Foyer"));
    // The way back leads to the unit of the window, not to that of the other.
    First.Rename("Foyer", "Lobby");
    // A rename also brings the name to the front: Yard, Foyer becomes Lobby, Yard.
    EXPECT_THAT(First.GetNames(), ElementsAre("Lobby", "Yard"));
}

TEST_F(cUnitListsTest, AListThatCannotBeWrittenIsTraced)
{
    const QString Folder = QFileInfo(cFileLocations::RecentUnitsFilePath()).path();
    // A folder at the path of the file makes opening it fail. The name is still kept in memory, as
    // the last check shows.
    QDir().mkpath(cFileLocations::RecentUnitsFilePath());
    cRecentUnits Recent;
    ExpectErrorTrace("Could not open file " + cFileLocations::RecentUnitsFilePath().toStdString());
    Recent.UpdateLastConnected("Hall");
    EXPECT_THAT(Recent.GetNames(), ElementsAre("Hall"));
}

struct sAnnouncement {
    QString mDetails;
    QString mNameAndVersion;
    bool mRequiresUpdate;
    bool mIsLaterVersion;
};

// Rest is inserted before the closing brace, so it has to start with a comma unless it is empty.
QString Details(char Major, char Minor, char Patch, const QString &Rest)
{
    return QString(R"({"V":["%1","%2","%3"], "N":"Zem-32"%4})").arg(Major).arg(Minor).arg(Patch).arg(Rest);
}

TEST(cAvailableUnitTest, ReadsWhatUnitsAnnounce)
{
    // The rows fit a program at V1.30: only that version needs no update, and only higher ones are
    // later. The name shown comes from "T", not "N", and falls back to Zem-64. The fourth row is
    // cut off within a string, yet its version is still read; text without any JSON gives V0.0X.
    const sAnnouncement ANNOUNCEMENTS[] = {
        {Details('1', '3', '0', R"(, "REV":" Rev. 1", "T":"Zem-32-Unit")"), "Hall (Zem-32  V1.30 Rev. 1)", false,
         false},
        {Details('1', '3', '1', R"(, "REV":"", "T":"Zem-16-Unit")"), "Hall (Zem-16  V1.31)", true, true},
        {Details('2', '0', '0', R"(, "T":"Error")"), "Hall (Error  V2.00)", true, true},
        {Details('1', '2', '9', R"(, "REV":"cut)"), "Hall (Zem-64  V1.29)", true, false},
        {Details('1', '3', 'X', ""), "Hall (Zem-64  V1.3X)", true, false},
        {"V1.29", "Hall (Zem-64  V0.0X)", true, false},
    };
    for (const sAnnouncement &Announcement : ANNOUNCEMENTS) {
        const cAvailableUnit Unit("Hall", Announcement.mDetails);
        EXPECT_EQ(Unit.unitNameAndVersion(), Announcement.mNameAndVersion);
        EXPECT_EQ(Unit.property("requiresUpdate"), Announcement.mRequiresUpdate) << Announcement.mDetails.toStdString();
        EXPECT_EQ(Unit.property("isLaterVersionThanMe"), Announcement.mIsLaterVersion);
    }
}

} // namespace
