#pragma once

#include "SwitchImages.h"

#include <map>
#include <memory>

class cSwitchImageFactoryInterface {
public:
    virtual ~cSwitchImageFactoryInterface() = default;

    virtual UBYTE GetDefaultNumberOfSwitchStates(QString Style) const = 0;
    /// The caller owns the images.
    virtual cSwitchImages *GetSwitchImages(QSize Size, QString Style) = 0;
};

/// Switches with two states, drawn by the graphics factory.
class cBasicSwitchImageFactory : public cSwitchImageFactoryInterface {
public:
    UBYTE GetDefaultNumberOfSwitchStates(QString Style) const override;
    cSwitchImages *GetSwitchImages(QSize Size, QString Style) override;
};

/// Keeps what the project's factory makes, so that all switches of one size and style share their images.
class cSwitchImageFactory {
public:
    /// Any thread. Deleting takes all images along: no switch may still show one.
    static cSwitchImageFactory *Instance();
    static void DeleteInstance();

    UBYTE GetDefaultNumberOfSwitchStates(const QString &Style) const;
    /// The images stay the factory's. GUI thread only, as what follows.
    const cSwitchImages *GetSwitchImages(QSize Size, const QString &Style);
    /// Null when none are kept.
    const cSwitchImages *GetSwitchImagesByKey(QSize Size, const QString &Style) const;
    /// Images that are replaced or forgotten live on, for the switches that show them.
    void SetSwitchImagesByKey(QSize Size, const QString &Style, std::unique_ptr<cSwitchImages> Images);
    void ClearCache() { mCache.clear(); }

private:
    std::map<std::tuple<int, int, QString>, const cSwitchImages *> mCache;
    std::vector<std::unique_ptr<cSwitchImages>> mOwned;
};

/// The factory that makes this program's switch images. Null before start-up, and after the pages have gone.
extern cSwitchImageFactoryInterface *gProjectSwitchImageFactory;
