#include "Texts.h"

#include "base/Fields.h"

QString sTextLimits::fault(const QString &Text) const
{
    const QString Kept = kept(Text);
    if (mLetters == eInPasswords) {
        const bool Holds = Kept == Text && std::ranges::all_of(Text, [this](QChar Letter) { return Has(Letter); });
        return Holds ? QString()
                     : QObject::tr("Use Latin letters, digits and signs: the unit takes all others for the same one.");
    }
    for (int i = 0; i < Text.size(); ++i) {
        if (!Has(Text[i]))
            return QObject::tr("The unit can't keep \"%1\" here.").arg(Text.mid(i, Text[i].isHighSurrogate() ? 2 : 1));
    }
    return Kept == Text ? QString() : QObject::tr("Too long: the unit keeps only \"%1\".").arg(Kept);
}

bool sTextLimits::Has(QChar Letter) const
{
    return mLetters == eAll || (Letter <= QChar(0xFF) && (mLetters != eInPaths || (Letter != '/' && Letter != '\\')));
}

QString sTextLimits::kept(const QString &Text) const
{
    return mLetters == eAll ? QString::fromStdString(Bytes(Text)) : Text.left(mBytes);
}

std::string sTextLimits::Bytes(const QString &Text) const
{
    if (mLetters == eAll)
        return CutText(Text.toStdString(), std::size_t(mBytes));
    return Text.toLatin1().left(mBytes).toStdString();
}
