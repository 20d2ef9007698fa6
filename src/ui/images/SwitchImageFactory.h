#pragma once

#include "SwitchImages.h"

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

/// The factory that makes this program's switch images. Null before start-up, and after the pages have gone.
extern cSwitchImageFactoryInterface *gProjectSwitchImageFactory;
