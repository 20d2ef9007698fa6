/*
 * Words the warning for the user when the unit that answered has another name than the one asked
 * for.
 */
#include "DiscoveryObject.h"

#include "base/FormatText.h"
#include "zunet/transport/TestDottedIPAddress.h"

QString cDiscoveryObject::WrongUnitText() const
{
    const std::string Target = GetTarget();
    const QString Meant = QString::fromStdString(AsUTF8(Target));
    const QString Found = QString::fromStdString(AsUTF8(GetUnit().mUnitName));
    if (Target.empty() || IsStringADottedIPAddress(Target) || Meant == Found)
        return {};
    // Both names go in with one call, so a name that itself contains %2 stays as it is.
    return tr("%1 answered instead of %2. Unless %2 has just been renamed, both have the same IP address: disconnect "
              "one from the network, and give the other another address.")
        .arg(Found, Meant);
}
