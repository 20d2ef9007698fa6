#pragma once

#include <QAbstractListModel>

/// A heading of a grid of check boxes, with those below it.
struct cCheckBoxGridAxisNode {
    /// May hold a line feed.
    QString mLabel;
    /// A leaf stands for mCount things of its builder's, numbered from mIndex on: two for a stereo pair.
    int mIndex = -1;
    int mCount = 1;
    std::vector<cCheckBoxGridAxisNode> mChildren = {};
};

/// The rows or the columns of a grid: a tree whose branches open and close. As a list it has the headings that show.
/// At first the root is open and all else closed.
class cCheckBoxGridAxis : public QAbstractListModel {
    Q_OBJECT

public:
    /// The leaves below a heading, by their places in Leaves().
    struct sSpan {
        int mFirst = 0;
        int mEnd = 0;
    };
    struct sLeaf {
        int mIndex;
        int mCount;
    };

    explicit cCheckBoxGridAxis(const cCheckBoxGridAxisNode &Root);

    const std::vector<sLeaf> &Leaves() const { return mLeaves; }
    bool Has(int Place) const { return Place >= 0 && Place < rowCount(); }
    sSpan SpanAt(int Place) const { return At(Place).mSpan; }
    /// Its branches keep their own states. Nothing happens to a leaf, or outside the list.
    void ToggleOpen(int Place);
    Q_INVOKABLE QString labelOneLineAt(int Place) const;

    int rowCount(const QModelIndex & = {}) const override { return int(mShown.size()); }
    QVariant data(const QModelIndex &Index, int Role) const override;
    QHash<int, QByteArray> roleNames() const override;

private:
    struct sHeading {
        QString mLabel;
        int mDepth = 0;
        bool mIsOpen = false;
        sSpan mSpan = {};
        /// How many of the headings that follow are below it.
        int mBelow = 0;
    };

    void Add(const cCheckBoxGridAxisNode &Node, int Depth);
    std::vector<int> ShownHeadings() const;
    const sHeading &At(int Place) const { return mHeadings[std::size_t(mShown[std::size_t(Place)])]; }

    /// Each before those below it.
    std::vector<sHeading> mHeadings;
    std::vector<sLeaf> mLeaves;
    std::vector<int> mShown;
};
