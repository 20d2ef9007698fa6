/*
 * Tests the list model that shows QObjects as rows and their properties as roles. The fixture
 * turns the model's signals into short texts in the order they come, and Signals() hands them over
 * and empties the list, so each check sees just the steps since the last one. The other tests
 * cover input that does not fit, who deletes the items, and the use of the model from QML. The
 * classes with Q_OBJECT are defined in a .cpp file, so its .moc has to be included at the end.
 */
#include "ui/lists/QQmlObjectListModel.h"

#include <gmock/gmock.h>
#include <QCoreApplication>
#include <QPointer>
#include <QQmlComponent>
#include <QQmlEngine>

using testing::ElementsAre;

// Length shares the signal of the name, so one nameChanged stands for two properties.
class cListItem : public QObject {
    Q_OBJECT
    Q_PROPERTY(QString name MEMBER mName NOTIFY nameChanged)
    Q_PROPERTY(int length READ Length NOTIFY nameChanged)
    Q_PROPERTY(int number MEMBER mNumber NOTIFY numberChanged)

public:
    explicit cListItem(const QString &Name, QObject *Parent = nullptr) : QObject(Parent), mName(Name) { }

    int Length() const { return mName.size(); }

    QString mName;
    int mNumber = 0;

signals:
    void nameChanged();
    void numberChanged();
};

class cListOwner : public QObject {
    Q_OBJECT
    Q_PROPERTY(QQmlObjectListModel<cListItem> *items MEMBER mItems CONSTANT)

public:
    // The model is a child of its owner. The two names make "name" both the display role and the
    // uid by which get() finds an item.
    QQmlObjectListModel<cListItem> *mItems = new QQmlObjectListModel<cListItem>(this, "name", "name");
};

namespace {

// Rests on how the model numbers its roles: Names() reads the item names through it, so it has to
// follow if the roles are numbered otherwise.
constexpr int NAME_ROLE = Qt::UserRole + 2;

class cObjectListModelTest : public testing::Test {
protected:
    cObjectListModelTest()
    {
        const auto Announce = [this](const char *What) {
            // The parent index is left out, since the model is a flat list.
            return [this, What](const QModelIndex &, int First, int Last) {
                mSignals.push_back(QStringLiteral("%1 %2-%3").arg(What).arg(First).arg(Last).toStdString());
            };
        };
        QObject::connect(&mModel, &QAbstractItemModel::rowsInserted, Announce("inserted"));
        QObject::connect(&mModel, &QAbstractItemModel::rowsRemoved, Announce("removed"));
        QObject::connect(&mModel, &QAbstractItemModel::rowsMoved,
                         [this](const QModelIndex &, int From, int, const QModelIndex &, int To) {
                             mSignals.push_back("moved " + std::to_string(From) + " to " + std::to_string(To));
                         });
        QObject::connect(&mModel, &QQmlObjectListModelBase::countChanged,
                         [this] { mSignals.push_back("count " + std::to_string(mModel.count())); });
        QObject::connect(&mModel, &QAbstractItemModel::dataChanged,
                         [this](const QModelIndex &First, const QModelIndex &Last, const QVector<int> &Roles) {
                             std::string Text = "changed";
                             for (int Role : Roles)
                                 Text += " " + mModel.roleNames()[Role].toStdString();
                             mSignals.push_back(Text + " of " + std::to_string(First.row()));
                             // A change of an item's property concerns one row, so the range must
                             // not be wider.
                             EXPECT_EQ(First, Last);
                         });
    }

    // Leaves the list empty for the next step, also when a test calls it just to drop what came
    // before.
    std::vector<std::string> Signals() { return std::exchange(mSignals, {}); }

    std::string Names() const
    {
        std::string Text;
        for (int i = 0; i < mModel.rowCount(); ++i)
            Text += mModel.data(mModel.index(i), NAME_ROLE).toString().toStdString();
        return Text;
    }

    QQmlObjectListModel<cListItem> mModel;
    std::vector<std::string> mSignals;
};

TEST_F(cObjectListModelTest, AnnouncesExactlyWhatChanges)
{
    mModel.append({new cListItem("a"), new cListItem("b"), new cListItem("c")});
    EXPECT_THAT(Signals(), ElementsAre("inserted 0-2", "count 3"));
    mModel.insert(1, new cListItem("d"));
    EXPECT_THAT(Signals(), ElementsAre("inserted 1-1", "count 4"));
    mModel.move(3, 1);
    // The target is the row before which the item goes, counted before the move. The list is a d b
    // c at first; move(3, 1) gives a c d b, and move(0, 2) puts a before d, which gives c a d b.
    mModel.move(0, 2);
    EXPECT_THAT(Signals(), ElementsAre("moved 3 to 1", "moved 0 to 2"));
    EXPECT_EQ(Names(), "cadb");
    // The property is set on the item and not through the model, which has to hear the item's
    // notify signal and find its row.
    mModel.itemAt(2)->setProperty("number", 5);
    EXPECT_THAT(Signals(), ElementsAre("changed number of 2"));
    mModel.remove(1);
    EXPECT_THAT(Signals(), ElementsAre("removed 1-1", "count 3"));
    EXPECT_EQ(Names(), "cdb");
    mModel.clear();
    EXPECT_THAT(Signals(), ElementsAre("removed 0-2", "count 0"));
}

TEST_F(cObjectListModelTest, IgnoresWhatDoesNotFit)
{
    mModel.append(new cListItem("a"));
    Signals();
    QObject Stranger;
    QQmlObjectListModelBase &Base = mModel;
    // Through the base class any QObject can be passed, so the type has to be checked at run time.
    Base.append(&Stranger);
    mModel.append(static_cast<cListItem *>(nullptr));
    mModel.append(QList<cListItem *>());
    // With one item the rows to insert at are 0 and 1, so 2 is out of range.
    mModel.insert(2, mModel.itemAt(0));
    mModel.move(0, 0);
    // Before row 1 is where the item already stands, so like move(0, 0) this changes nothing,
    // while 2 lies beyond the end.
    mModel.move(0, 1);
    mModel.move(0, 2);
    mModel.remove(-1);
    mModel.remove(1);
    Base.remove(&Stranger);
    EXPECT_THAT(Signals(), ElementsAre());
    EXPECT_EQ(mModel.get(1), nullptr);
    EXPECT_FALSE(mModel.data(mModel.index(0), 999).isValid());
    EXPECT_FALSE(mModel.setData(mModel.index(0), 1, 999));
}

TEST_F(cObjectListModelTest, DeletesOnlyItemsThatItAdopted)
{
    QObject Owner;
    // Without a parent the item becomes the model's own. The next one has a parent and stays with
    // it.
    const QPointer<QObject> Adopted = new cListItem("adopted");
    const QPointer<cListItem> Owned = new cListItem("owned", &Owner);
    mModel.append({static_cast<cListItem *>(Adopted.data()), Owned});
    mModel.clear();
    // Items that are left to deleteLater go only here, because the test runs no event loop.
    QCoreApplication::sendPostedEvents(nullptr, QEvent::DeferredDelete);
    EXPECT_FALSE(Adopted);
    ASSERT_TRUE(Owned);
    Signals();
    // The item lives on after clear(), so a connection left behind would announce a row that is no
    // longer there.
    Owned->setProperty("number", 1);
    EXPECT_THAT(Signals(), ElementsAre());
}

TEST_F(cObjectListModelTest, QmlShowsTheItemsAndFindsThemByUid)
{
    qmlRegisterAnonymousType<cListOwner>("Test", 1);
    cListOwner Owner;
    QQmlEngine Engine;
    // The owner is on the stack, so the QML engine must not delete it.
    QQmlEngine::setObjectOwnership(&Owner, QQmlEngine::CppOwnership);
    QQmlComponent Component(&Engine);
    Component.setData(R"(import QtQml 2.15
        QtObject {
            property var owner
            property string names: ""
            property var watch: Instantiator {
                model: owner ? owner.items : null
                QtObject { property string text: model.display + model.number + qtObject.length }
            }
            function texts() {
                var all = owner.items.count + ":"
                for (var i = 0; i < owner.items.count; ++i)
                    all += " " + watch.objectAt(i).text
                return all
            }
            function number(name) { return owner.items.get(name).number }
        })",
                      {});
    const std::unique_ptr<QObject> Page(Component.create());
    ASSERT_TRUE(Page) << Component.errorString().toStdString();
    Page->setProperty("owner", QVariant::fromValue<QObject *>(&Owner));

    Owner.mItems->append({new cListItem("one"), new cListItem("three")});
    // The rows exist in QML by now, so the new texts can only come from the model's change
    // signals.
    Owner.mItems->itemAt(1)->setProperty("number", 3);
    Owner.mItems->itemAt(0)->setProperty("name", "eleven");

    QVariant Texts;
    QMetaObject::invokeMethod(Page.get(), "texts", Q_RETURN_ARG(QVariant, Texts));
    // Each text is display, number and length in a row: "eleven", 0 and 6, then "three", 3 and 5.
    // The rename has to refresh the display role and the length as well.
    EXPECT_EQ(Texts.toString(), "2: eleven06 three35");
    QVariant Number;
    QMetaObject::invokeMethod(Page.get(), "number", Q_RETURN_ARG(QVariant, Number), Q_ARG(QVariant, "three"));
    EXPECT_EQ(Number.toInt(), 3);
}

} // namespace

#include "QQmlObjectListModel_test.moc"
