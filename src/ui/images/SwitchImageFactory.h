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
    static cSwitchImageFactory *Instance();

    UBYTE GetDefaultNumberOfSwitchStates(const QString &Style) const;
    /// The images stay the cache's, until the program ends. GUI thread only.
    const cSwitchImages *GetSwitchImages(QSize Size, const QString &Style);

private:
    std::map<std::tuple<int, int, QString>, std::unique_ptr<cSwitchImages>> mCache;
};

/// The factory that makes this program's switch images. Null before start-up, and after the pages have gone.
extern cSwitchImageFactoryInterface *gProjectSwitchImageFactory;
