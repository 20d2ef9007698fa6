/*
 * Packs a work folder of scene files into one gzip archive together with small text files for unit
 * type, version and mixer, and turns such an archive back into a folder and a
 * sStoredConfiguration. Unpacking checks from the outside in: disk, archive, version, scenes, and
 * only then unit type and mixer. ToText and ReadMixerConfiguration mirror each other line by line,
 * so a change to one needs the same change to the other. Failures come back as text for the user,
 * and details go to the trace.
 */
#include "ConfigurationFile.h"

#include "base/ArchiveManager.h"
#include "base/ReplaceFile.h"
#include "base/Trace.h"
#include "base/UnitTypeNames.h"
#include "base/Version.h"
#include "model/scenes/Scene.h"

#include <QDir>

using namespace nZemUnitType;

namespace {

// This number has to be in the list below as well, or HasValidVersion would refuse the backups
// that PackConfiguration makes.
constexpr int SHOW_VERSION_WRITTEN_TO_CONFIG = 4;
constexpr int VALID_SHOW_VERSIONS[] = {1, 152, 3, 4};

/// Longer than any that a backup has. A file from elsewhere may have one that no memory holds.
constexpr int LONGEST_LINE = 1000;

constexpr char VERSION_FILE[] = "Version.txt";
constexpr char MIXER_FILE[] = "Mixer.cfg";

QString UnitTypeFile(eZemUnitType UnitType)
{
    return QString("UnitType_%1.txt").arg(UNIT_TYPE_NAMES[UnitType]);
}

// One letter for each pair, so {true, false} becomes "Sm" and a newline. ReadLine gets the letters
// as "mS", where the place of each letter, 0 or 1, is its value.
QByteArray PairsToText(const QList<bool> &Pairs)
{
    QByteArray Text;
    for (const bool Stereo : Pairs)
        Text += Stereo ? 'S' : 'm';
    return Text + '\n';
}

// Five lines: a heading, input pairs, zone pairs, number of zones, crossover ways. The ways are
// written without separators, so each must be a single digit; the reader takes 0 to 4 and stops at
// anything else.
QByteArray ToText(const sStoredMixerConfiguration &Mixer)
{
    QByteArray Text = "MixerConfigV1\n" + PairsToText(Mixer.mInputPairs) + PairsToText(Mixer.mZonePairs) +
                      QByteArray::number(Mixer.mNumberOfZones) + '\n';
    for (const int Ways : Mixer.mXOverWays)
        Text += QByteArray::number(Ways);
    return Text + '\n';
}

/// The places of its leading characters among those that it may have.
template <class tValue>
QList<tValue> ReadLine(QIODevice &File, const QByteArray &Characters)
{
    // With "mS", the line "Sm" gives the places 1 and 0, thus true and false. The newline is not
    // among the characters and ends the loop like any other stranger. An empty line or the end of
    // the file gives an empty list, which is no error.
    QList<tValue> Values;
    for (const char Character : File.readLine(LONGEST_LINE)) {
        const int Value = Characters.indexOf(Character);
        if (Value < 0)
            break;
        Values.append(tValue(Value));
    }
    return Values;
}

/// None when it doesn't say how many zones there are.
std::optional<sStoredMixerConfiguration> ReadMixerConfiguration(QIODevice &File)
{
    // The heading is skipped without a look at it.
    File.readLine(LONGEST_LINE);
    sStoredMixerConfiguration Mixer;
    Mixer.mInputPairs = ReadLine<bool>(File, "mS");
    Mixer.mZonePairs = ReadLine<bool>(File, "mS");
    bool IsNumber = false;
    Mixer.mNumberOfZones = File.readLine(LONGEST_LINE).trimmed().toInt(&IsNumber);
    Mixer.mXOverWays = ReadLine<int>(File, "01234");
    // Only the number of zones decides whether the text counts. The lists may be shorter than that
    // number asks for, so whoever uses them has to cope with missing entries.
    if (!IsNumber || Mixer.mNumberOfZones < 0)
        return {};
    return Mixer;
}

// Only the first line counts; the program's version on the second is not read. Text that is no
// number gives 0, which is not in the list, so it is refused like a missing file.
bool HasValidVersion(const QDir &Folder)
{
    QFile File(Folder.filePath(VERSION_FILE));
    return File.open(QIODevice::ReadOnly) &&
           std::ranges::find(VALID_SHOW_VERSIONS, File.readLine(LONGEST_LINE).trimmed().toInt()) !=
               std::end(VALID_SHOW_VERSIONS);
}

/// The oldest backups don't say.
eZemUnitType GetUnitType(const QDir &Folder)
{
    // The name of the file says it all, as its content is empty. If there are several, the first
    // in this order wins.
    for (const eZemUnitType UnitType : {ZEM_REAL_HW, ZEM_64_VARROW, ZEM_32_TINDLE, ZEM_16_MOBBET}) {
        if (Folder.exists(UnitTypeFile(UnitType)))
            return UnitType;
    }
    return ZEM_64_VARROW;
}

// Each file is read into the same scene, as only success matters here. The first bad one ends the
// search, and a folder without scenes passes.
bool CanReadScenes(const QDir &Folder)
{
    cUnitScene Scene;
    for (const QString &Name : Folder.entryList({"Scene*.dat", "CurrentSettings.dat"}, QDir::Files)) {
        QFile File(Folder.filePath(Name));
        if (!File.open(QIODevice::ReadOnly) || !(File >> Scene) || !Scene.mData.IsWhole()) {
            ERR_TRACE("Could not read file %s", qPrintable(Name));
            return false;
        }
    }
    return true;
}

} // namespace

QString PackConfiguration(const QString &WorkFolder, const sStoredConfiguration &Configuration, const QString &File)
{
    const QDir Folder(WorkFolder + '/' + BACKUP_FOLDER);
    const QByteArray Version = QByteArray::number(SHOW_VERSION_WRITTEN_TO_CONFIG) + '\n' + VERSION_TEXT + '\n';
    // The mixer configuration must be there: value() throws when it is not.
    const std::pair<QString, QByteArray> Files[] = {{UnitTypeFile(Configuration.mUnitType), ""},
                                                    {VERSION_FILE, Version},
                                                    {MIXER_FILE, ToText(Configuration.mMixer.value())}};
    for (const auto &[Name, Content] : Files) {
        cReplacementFile Part(Folder.filePath(Name), cReplacementFile::eDontWait);
        if (!Part.Create() || Part.write(Content) != Content.size() || !Part.Replace()) {
            ERR_TRACE("Could not write file %s", qPrintable(Part.Path()));
            return Part.ErrorText();
        }
    }
    // Replace is reached only when the whole folder has been archived, so a half-written archive
    // never takes the place of an older backup.
    cReplacementFile Archive(File);
    if (Archive.Create() && cArchiveManager::ArchiveDirectory(Folder.path(), Archive, cArchiveManager::eGzip) &&
        Archive.Replace())
        return {};
    ERR_TRACE("Could not write file %s: %s", qPrintable(File), qPrintable(Archive.errorString()));
    return Archive.ErrorText();
}

sStoredConfiguration UnpackConfiguration(const QString &File, const QString &WorkFolder)
{
    const QString REFUSAL = QObject::tr("Unable to restore configuration - %1");
    const sStoredConfiguration Damaged{.mRefusal = REFUSAL.arg(QObject::tr("Damaged file"))};

    cArchiveManager::sExtraction Extraction;
    const bool Extracted = cArchiveManager::Extract(File, WorkFolder, &Extraction);
    // Asked first, because a full disk also makes the extraction fail, and the backup must not be
    // called damaged for that.
    if (!Extraction.mDiskError.isEmpty())
        return {.mRefusal = REFUSAL.arg(WriteErrorText(QDir::tempPath(), Extraction.mDiskError))};
    // The file is asked for a read error only when extraction has failed. If it has none, the next
    // check calls it damaged.
    if (const QString Error = Extracted ? QString() : ReadErrorText(File); !Error.isEmpty())
        return {.mRefusal = REFUSAL.arg(Error)};
    if (!Extracted || Extraction.mLeftOut > 0)
        return Damaged;
    const QDir Folder(WorkFolder + '/' + BACKUP_FOLDER);
    // Checked before the scenes, so that a backup with another version is called incompatible and
    // not damaged.
    if (!HasValidVersion(Folder))
        return {.mRefusal = REFUSAL.arg(QObject::tr("Incompatible version"))};
    if (!CanReadScenes(Folder))
        return Damaged;

    sStoredConfiguration Configuration{.mUnitType = GetUnitType(Folder)};
    QFile MixerFile(Folder.filePath(MIXER_FILE));
    // No refusal: the backup is restored without a mixer configuration, and cZonesPhase then
    // leaves the unit's zones alone. A mixer file that is there but lacks its number of zones is
    // refused below.
    if (!MixerFile.open(QIODevice::ReadOnly)) {
        ERR_TRACE("Unable to open path for config restore %s", qPrintable(MixerFile.fileName()));
        return Configuration;
    }
    Configuration.mMixer = ReadMixerConfiguration(MixerFile);
    if (!Configuration.mMixer) {
        ERR_TRACE("No number of zones in %s", qPrintable(MixerFile.fileName()));
        return Damaged;
    }
    return Configuration;
}
