#pragma once

#include <QObject>
#include <QPainterPath>

/// A path that a backend computes and a page draws with PathPainterPath.
class QPainterPathWrapper : public QObject {
    Q_OBJECT

public:
    explicit QPainterPathWrapper(QObject *Parent = nullptr) : QObject(Parent) { }

    const QPainterPath &painterPath() const { return mPath; }
    /// Announces the path even when it is the same.
    void setPainterPath(const QPainterPath &Path)
    {
        mPath = Path;
        emit painterPathChanged();
    }

signals:
    void painterPathChanged();

private:
    QPainterPath mPath;
};
