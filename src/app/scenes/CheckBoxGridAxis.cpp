/*
 * Flattens a tree of headings into a list and serves the visible part of it as a Qt model. Add
 * fills mHeadings and mLeaves at construction. From then on only mIsOpen changes, and mShown is
 * derived from it: a place in the model is an index into mShown, whose values are indices into
 * mHeadings.
 */
#include "CheckBoxGridAxis.h"

namespace {
enum eRole { eLabel = Qt::UserRole, eLabelOneLine, eDepth, eIsLeaf, eChildrenVisible };
}

cCheckBoxGridAxis::cCheckBoxGridAxis(const cCheckBoxGridAxisNode &Root)
{
    Add(Root, 0);
    mShown = ShownHeadings();
}

void cCheckBoxGridAxis::Add(const cCheckBoxGridAxisNode &Node, int Depth)
{
    // An index, not a reference, because the recursion below grows mHeadings and may move its
    // elements.
    const std::size_t Own = mHeadings.size();
    const int FirstLeaf = int(mLeaves.size());
    mHeadings.push_back({Node.mLabel, Depth, Depth == 0});
    if (Node.mIndex >= 0)
        mLeaves.push_back({Node.mIndex, Node.mCount});
    for (const cCheckBoxGridAxisNode &Child : Node.mChildren)
        Add(Child, Depth + 1);
    // The end is exclusive. A root with two leaves gets the span 0 to 2 and mBelow 2, its second
    // leaf the span 1 to 2 and mBelow 0.
    mHeadings[Own].mSpan = {FirstLeaf, int(mLeaves.size())};
    mHeadings[Own].mBelow = int(mHeadings.size() - Own - 1);
}

std::vector<int> cCheckBoxGridAxis::ShownHeadings() const
{
    std::vector<int> Shown;
    for (int Next = 0; Next < int(mHeadings.size());) {
        const sHeading &Heading = mHeadings[std::size_t(Next)];
        Shown.push_back(Next);
        // A closed heading at 2 with 3 below it leads on to 6, whatever is open inside it.
        Next += 1 + (Heading.mIsOpen ? 0 : Heading.mBelow);
    }
    return Shown;
}

void cCheckBoxGridAxis::ToggleOpen(int Place)
{
    if (!Has(Place) || At(Place).mBelow == 0)
        return;
    mHeadings[std::size_t(mShown[std::size_t(Place)])].mIsOpen ^= true;
    const std::vector<int> Shown = ShownHeadings();
    const int More = int(Shown.size()) - rowCount();
    // More is not 0, as a heading with others below gains or loses at least one row. Opening place
    // 1 with three children inserts rows 2 to 4. The begin call must precede the change of mShown,
    // which rowCount reads.
    More > 0 ? beginInsertRows({}, Place + 1, Place + More) : beginRemoveRows({}, Place + 1, Place - More);
    mShown = Shown;
    More > 0 ? endInsertRows() : endRemoveRows();
    // The row itself stays, but its childrenVisible has changed.
    emit dataChanged(index(Place), index(Place));
}

QString cCheckBoxGridAxis::labelOneLineAt(int Place) const
{
    return Has(Place) ? QString(At(Place).mLabel).replace('\n', ' ') : QString();
}

QVariant cCheckBoxGridAxis::data(const QModelIndex &Index, int Role) const
{
    if (!Has(Index.row()))
        return {};
    const sHeading &Heading = At(Index.row());
    switch (Role) {
    case eLabel:
        return Heading.mLabel;
    case eLabelOneLine:
        return labelOneLineAt(Index.row());
    case eDepth:
        return Heading.mDepth;
    case eIsLeaf:
        return Heading.mBelow == 0;
    case eChildrenVisible:
        return Heading.mIsOpen;
    default:
        return {};
    }
}

QHash<int, QByteArray> cCheckBoxGridAxis::roleNames() const
{
    return {{eLabel, "label"},
            {eLabelOneLine, "labelOneLine"},
            {eDepth, "depth"},
            {eIsLeaf, "isLeaf"},
            {eChildrenVisible, "childrenVisible"}};
}
