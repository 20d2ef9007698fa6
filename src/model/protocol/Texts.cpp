/*
 * Cuts typed text to what a field of the unit holds and words the complaint when something would
 * be lost. Spelling comes first, then cutting, and a complaint arises where the cut text differs
 * from the spelt one. Cutting leaves forbidden letters such as slashes in place; only the check
 * for faults reports them.
 */
#include "Texts.h"

#include "base/Fields.h"

namespace {

/// A copied name may have "é" as an "e" and an accent. Latin-1 has only the whole letter.
QString Spelt(const QString &Text, sTextLimits::eLetters Letters)
{
    const bool IsLatin1Name = Letters == sTextLimits::eLatin1 || Letters == sTextLimits::eInPaths;
    // Passwords stay as typed, so an "e" with a separate accent, which lies above 0xFF, is
    // refused.
    return IsLatin1Name ? Text.normalized(QString::NormalizationForm_C) : Text;
}

} // namespace

QString sTextLimits::fault(const QString &Typed) const
{
    const QString Text = Spelt(Typed, mLetters);
    const QString Kept = kept(Text);
    if (mLetters == eInPasswords) {
        const bool Holds = Kept == Text && std::ranges::all_of(Text, [this](QChar Letter) { return Has(Letter); });
        return Holds ? QString()
                     : QObject::tr("Use Latin letters, digits and signs: the unit takes all others for the same one.");
    }
    // Letters are checked before length, so a text with both faults hears of the letter first.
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
    // Each Latin-1 letter is one byte, so counting letters suffices: with 8 bytes "Loudspeaker"
    // becomes "Loudspea".
    return mLetters == eAll ? QString::fromStdString(Bytes(Text)) : Spelt(Text, mLetters).left(mBytes);
}

std::string sTextLimits::Bytes(const QString &Text) const
{
    if (mLetters == eAll)
        return CutText(Text.toStdString(), std::size_t(mBytes));
    return Spelt(Text, mLetters).toLatin1().left(mBytes).toStdString();
}
