/*
 * Keeps the last raw bytes of each mirrored parameter and passes messages on to whoever is linked
 * to it. The constructor queues the links with the left and right blocks and fills the mirror with
 * defaults; from then on EntrypointMessage replaces the bytes and UpdateNewObject answers new
 * subscribers from them. Parameters that are not mirrored go to the base class.
 */
#include "LinkedIntermediate.h"

#include "zunet/objects/SystemBuilder.h"

#include <algorithm>

cLinkedIntermediate::cLinkedIntermediate(const std::string &Name, const std::string &Left, const std::string &Right,
                                         const sSettingsTable &Table, std::span<const sUnitSetting> OnlyLeft,
                                         UWORD ExtraParameters)
    : cNetObject(Name, UWORD(Table.mInformOrder.size() + OnlyLeft.size() + ExtraParameters))
{
    // These get no link to the right block, which is how it keeps its own values.
    for (const sUnitSetting &Setting : OnlyLeft)
        Mirror(Setting, Left);
    for (const UBYTE Index : Table.mInformOrder) {
        const sUnitSetting &Setting = Table.mSettings[Index];
        // The right block first, so that it gets what the left one tells when that is linked.
        if (!Right.empty())
            gSystemBuilder->AddLinkCommandToList({.mSourceParam = Setting.mParameter,
                                                  .mDestParam = Setting.mParameter,
                                                  .mSourcePath = Name,
                                                  .mDestinationPath = Right});
        Mirror(Setting, Left);
    }
}

cLinkedIntermediate::~cLinkedIntermediate()
{
    // Done here, while the overrides and mMirrored still exist; both are gone by the time the base
    // class is destroyed.
    Unregister();
}

void cLinkedIntermediate::Mirror(const sUnitSetting &Setting, const std::string &Left)
{
    // This pass has no buffer and only counts the bytes, which gives the size for the second one.
    // That size stays the least length EntrypointMessage accepts.
    cFieldWriter Counter;
    WriteParameter(Counter, Setting.mForm, Setting.mDefault);
    std::vector<UBYTE> Data(Counter.Offset());
    cFieldWriter Writer(Data.data(), Data.size());
    WriteParameter(Writer, Setting.mForm, Setting.mDefault);
    mMirrored.push_back({Setting.mParameter, std::move(Data)});
    gSystemBuilder->AddLinkCommandToList({.mSourceParam = Setting.mParameter,
                                          .mDestParam = Setting.mParameter,
                                          .mSourcePath = Left,
                                          .mDestinationPath = GetName(),
                                          .mSync = true},
                                         true);
}

// The pointer leads into the vector, so it holds only as long as no entry is added; that happens
// in the constructor alone.
cLinkedIntermediate::sMirrored *cLinkedIntermediate::Find(UWORD Parameter)
{
    const auto Found = std::find_if(mMirrored.begin(), mMirrored.end(),
                                    [&](const sMirrored &Entry) { return Entry.mParameter == Parameter; });
    return Found == mMirrored.end() ? nullptr : &*Found;
}

void cLinkedIntermediate::EntrypointMessage(cZuNetMessage &Message)
{
    sMirrored *Mirrored = Find(Message.mMethod);
    if (!Mirrored) {
        cNetObject::EntrypointMessage(Message);
        return;
    }
    if (Message.mLength < Mirrored->mData.size()) {
        TraceTooShort(*this, Message);
        return;
    }
    // Bytes beyond the parameter's size are not kept, but the message is passed on as it came.
    std::copy_n(Message.mData.get(), Mirrored->mData.size(), Mirrored->mData.begin());
    InformOtherObjects(Message);
}

void cLinkedIntermediate::UpdateNewObject(UWORD ConnectionId, UWORD Handle, UWORD DestinationMethod, UWORD SourceMethod)
{
    const sMirrored *Mirrored = Find(SourceMethod);
    if (!Mirrored) {
        cNetObject::UpdateNewObject(ConnectionId, Handle, DestinationMethod, SourceMethod);
        return;
    }
    // The left block is not asked: a subscriber that comes before any value gets the default.
    mSendMessage.SetLength(UWORD(Mirrored->mData.size()));
    std::copy(Mirrored->mData.begin(), Mirrored->mData.end(), mSendMessage.mData.get());
    SendTo(ConnectionId, Handle, DestinationMethod);
}
