/*
 * Finds texts that reach the pages without having been translated. A translator adds an invisible
 * mark to whatever passes through it; the fixture then starts a unit and builds the backends of
 * the pages, and the test reads the rows and properties of the objects that mApplication lists.
 * Read() collects the texts that hold a word but no mark. The translator has to be installed
 * first, since a text made earlier would lack the mark.
 */
#include "ApplicationWitness.h"
#include "RunningUnitTest.h"

#include "app/channels/MixerConfigDraft.h"
#include "app/program/PageBackends.h"

#include <QAbstractItemModel>
#include <QMetaMethod>
#include <QRegularExpression>
#include <QTranslator>

namespace {

// An invisible separator, which ordinary texts don't contain, so its presence shows that a text
// has passed through the translator.
constexpr QChar MARK(0x2063);

/// Marks every text that goes through it.
class cMarkingTranslator : public QTranslator {
public:
    QString translate(const char *, const char *Text, const char *, int) const override
    {
        return QString::fromUtf8(Text) + MARK;
    }
    // The base class calls itself empty while it has no messages loaded, but this translator has
    // an answer without any.
    bool isEmpty() const override { return false; }
};

/// What pages can show of a unit that is new.
class cTranslationTest : public cRunningUnitTest {
protected:
    cTranslationTest()
    {
        QCoreApplication::installTranslator(&mTranslator);
        Start(nZemUnitType::ZEM_64_VARROW, 64, 12);
        const cPollLock Lock;
        mPages.emplace(mConnectedUnit, mMainView);
    }
    ~cTranslationTest() override
    {
        // The pages are destroyed here, under the lock, while the unit of the base class still
        // exists.
        const cPollLock Lock;
        mPages.reset();
    }

    /// One of each kind that a class of backends makes.
    void MakePickers(QObject &Owner)
    {
        // Holds class names with method signatures. A pair that is already there is skipped, so
        // many backends of one class make each kind of picker only once.
        std::set<std::string> Made;
        for (QObject *Backend : mApplication.Objects()) {
            const QMetaObject &Class = *Backend->metaObject();
            for (int i = 0; i < Class.methodCount(); ++i) {
                const QMetaMethod Method = Class.method(i);
                if (!Method.name().startsWith("create") || Method.returnType() != QMetaType::QObjectStar ||
                    !Made.insert(Class.className() + Method.methodSignature().toStdString()).second)
                    continue;
                // Every parameter gets a pointer to this zero, which suits integers and
                // enumerations of that size. Arguments that are not filled in stay empty, which
                // invoke() takes as absent; at() throws for a method with more than three
                // parameters.
                const int First = 0;
                std::array<QGenericArgument, 3> Arguments;
                for (int Parameter = 0; Parameter < Method.parameterCount(); ++Parameter)
                    Arguments.at(Parameter) = {QMetaType::typeName(Method.parameterType(Parameter)), &First};
                QObject *Picker = nullptr;
                Method.invoke(Backend, Q_RETURN_ARG(QObject *, Picker), Arguments[0], Arguments[1], Arguments[2]);
                // Owner deletes these pickers when the test ends.
                if (qobject_cast<cGridSelectionTabsBackend *>(Picker))
                    Picker->setParent(&Owner);
            }
        }
    }

    // Goes down through maps and lists to the strings and ignores other types. Names of channels
    // are removed first, and what is left counts as a word from three letters in a row: "Zone 12"
    // leaves nothing and "5 dB" has too few letters, but an unmarked "Mute" is collected.
    void Read(const QString &Place, const QVariant &Value)
    {
        static const QRegularExpression NAME_OF_CHANNEL("(Input|Zone|Group) \\d+"), WORD("[A-Za-z]{3}");

        if (Value.userType() == QMetaType::QVariantMap) {
            for (const QVariant &Item : Value.toMap())
                Read(Place, Item);
        } else if (Value.userType() == QMetaType::QStringList || Value.userType() == QMetaType::QVariantList) {
            for (const QVariant &Item : Value.toList())
                Read(Place, Item);
        } else if (Value.userType() == QMetaType::QString) {
            const QString Text = Value.toString();
            if (!Text.contains(MARK) && QString(Text).remove(NAME_OF_CHANNEL).contains(WORD))
                mBareTexts.insert(QString("%1: \"%2\"").arg(Place, Text).toStdString());
        }
    }

    void ReadProperties(const QObject &Object)
    {
        // Properties whose names end like this are not read. The $ ties the pattern to the end, so
        // patchType is still read.
        static const QRegularExpression NO_TEXT("(Types|TimeString|filePatterns|netObjectName)$");

        const QMetaObject &Class = *Object.metaObject();
        // Starts behind the properties of QObject itself, such as objectName.
        for (int i = QObject::staticMetaObject.propertyCount(); i < Class.propertyCount(); ++i) {
            const QString Name = Class.property(i).name();
            if (!Name.contains(NO_TEXT))
                Read(QString("%1::%2").arg(Class.className(), Name), Class.property(i).read(&Object));
        }
    }

    void ReadRows(const QAbstractItemModel &Model)
    {
        const QHash<int, QByteArray> Roles = Model.roleNames();
        for (auto Role = Roles.begin(); Role != Roles.end(); ++Role) {
            // The place names the class and the role but not the row, so a text that many rows
            // share is collected once.
            for (int Row = 0; Row < Model.rowCount(); ++Row)
                Read(Model.metaObject()->className() + (", " + *Role), Model.data(Model.index(Row, 0), Role.key()));
        }
    }

    // Its destructor takes it out of the application, so later tests see no marks.
    cMarkingTranslator mTranslator;
    cApplicationWitness mApplication;
    std::optional<cPageBackends> mPages;
    std::set<std::string> mBareTexts;
};

TEST_F(cTranslationTest, EveryTextThatPagesShowIsTranslated)
{
    cMixerConfigDraft Draft(mPages->mContext);
    Run();
    Draft.SetNumberOfZones(12);
    Draft.toggleZonePair(0);
    Draft.setWays(2, 4);
    Draft.apply();
    Run();
    mApplication.ReadProperties();
    // Scope and Pickers are not read directly. They have to live until the loop below is done, so
    // that what they made is still among the objects.
    const cCombinedSafesFiltersBackend Scope(mPages->mContext, {});
    QObject Pickers;
    MakePickers(Pickers);
    for (QObject *Object : mApplication.Objects()) {
        if (auto *Axis = qobject_cast<cCheckBoxGridAxis *>(Object)) {
            // The number of rows is asked for again at each step, so rows that appear by opening a
            // heading are gone through too.
            for (int Heading = 1; Heading < Axis->rowCount(); ++Heading)
                Axis->ToggleOpen(Heading);
        }
        // Models are read by their rows, other objects by their properties. Classes whose names
        // start with Q, as Qt's own do, are passed over.
        if (const auto *Model = qobject_cast<const QAbstractItemModel *>(Object))
            ReadRows(*Model);
        else if (Object->metaObject()->className()[0] != 'Q')
            ReadProperties(*Object);
    }
    EXPECT_THAT(mBareTexts, testing::IsEmpty());
}

} // namespace
