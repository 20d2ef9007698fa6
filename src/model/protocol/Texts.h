#pragma once

#include <QObject>

#include <string>

/// What a text can be: the unit keeps so many bytes of it, and these letters.
struct sTextLimits {
    Q_GADGET
    Q_PROPERTY(int bytes MEMBER mBytes CONSTANT)

public:
    enum eLetters {
        /// UTF-8: a letter such as "é" or "Ж" takes two bytes, others up to four.
        eAll,
        /// Latin-1: those of Western Europe, one byte each.
        eLatin1,
        /// Latin-1 without slashes: it stands in paths.
        eInPaths,
        /// Latin-1: to a digest all other letters are the same one.
        eInPasswords
    };

    int mBytes;
    eLetters mLetters = eAll;

    /// Why the unit can't keep the text as it is, in a sentence; else empty.
    Q_INVOKABLE QString fault(const QString &Text) const;
    /// As much of it as fits.
    Q_INVOKABLE QString kept(const QString &Text) const;
    /// The same as the unit gets it.
    std::string Bytes(const QString &Text) const;

private:
    bool Has(QChar Letter) const;
};

/// The texts that people give a unit. The unit's fields, and those of pages, have their limits from here.
class cTexts : public QObject {
    Q_OBJECT
    Q_PROPERTY(sTextLimits channelName MEMBER CHANNEL_NAME CONSTANT)
    Q_PROPERTY(sTextLimits sourceName MEMBER SOURCE_NAME CONSTANT)
    Q_PROPERTY(sTextLimits unitName MEMBER UNIT_NAME CONSTANT)
    Q_PROPERTY(sTextLimits presetName MEMBER PRESET_NAME CONSTANT)
    Q_PROPERTY(sTextLimits presetDescription MEMBER PRESET_DESCRIPTION CONSTANT)
    Q_PROPERTY(sTextLimits userName MEMBER USER_NAME CONSTANT)
    Q_PROPERTY(sTextLimits userComment MEMBER USER_COMMENT CONSTANT)
    Q_PROPERTY(sTextLimits password MEMBER PASSWORD CONSTANT)
    Q_PROPERTY(sTextLimits email MEMBER EMAIL CONSTANT)

public:
    /// Of an input, a zone or a group.
    static constexpr sTextLimits CHANNEL_NAME{8, sTextLimits::eLatin1};
    /// Of a source in a zone's selector.
    static constexpr sTextLimits SOURCE_NAME{16};
    /// Of a unit or a wall controller.
    static constexpr sTextLimits UNIT_NAME{16, sTextLimits::eInPaths};
    static constexpr sTextLimits PRESET_NAME{20};
    static constexpr sTextLimits PRESET_DESCRIPTION{300};
    static constexpr sTextLimits USER_NAME{16};
    static constexpr sTextLimits USER_COMMENT{154};
    static constexpr sTextLimits PASSWORD{16, sTextLimits::eInPasswords};
    /// Every text of the e-mail settings.
    static constexpr sTextLimits EMAIL{255};
};
