/*
 * Runs a mix's graphic equaliser and the intermediate through which one or two of them are edited.
 * A moved fader is only stored and marked; DesignMoved later designs the bands, writes those that
 * changed and tells the others, either on the next tick or before another kind of message is
 * handled. Whole settings go through Take, which compares them with the old ones and writes the
 * differences. The intermediate keeps a copy of the settings, passes changes on between its links
 * and hands the left equaliser's bands to the right one.
 */
#include "GraphicEQ.h"

#include "zunet/objects/SystemBuilder.h"

using namespace nGraphicEQ;

namespace {

constexpr UBYTE GEQ_VERSION1 = 1;
constexpr UWORD SENTINEL_BEGINNING = 14118;
constexpr UWORD SENTINEL_END = 45378;

// How long both paths stay closed after a change of the type.
constexpr int TICKS_OF_MUTE = 10;

// Written to the bands while the type is parametric, instead of the designed sections.
constexpr sBiquadWords FLAT_SECTION = {cFPGAAudioProc::UNITY, 0, 0, 0, 0};

} // namespace

sGraphicEQSettings::sGraphicEQSettings()
{
    mFaders.fill(GRAPHIC_EQ_FLAT);
    // Designed once, at the first construction, and copied from then on. The faders have to be
    // filled before, since the design reads them.
    static const tGraphicEQSections FLAT = DesignGraphicEQ(mFaders, GEQ_CONSTANT_Q);
    mSections = FLAT;
}

cGraphicEQUnit::cGraphicEQUnit(const std::string &Name, cGraphicEQDriver &Driver, cParametricEQ &ParametricEQ,
                               cNonVolatileStorageManager &Storage, bool LoadDefaults)
    : cUnitObject(Name, UWORD(STORED_FADER[BANDS].mId - PARAMETER_BASE), true), mDriver(Driver),
      mParametricEQ(ParametricEQ), mBlock(Storage, SENTINEL_BEGINNING, SENTINEL_END),
      mSettings(*mBlock.Take<sGraphicEQSettings>())
{
    // The settings refer to memory inside the stored block, so this assignment replaces the stored
    // values themselves.
    if (!mBlock.HoldsValues() || LoadDefaults)
        mSettings = {};
    mBlock.Keep();
    // Has to come before WriteMix, which is the first to read this flag.
    MendFlags(mSettings.mBypass);
    // The bands come before the parametric equaliser is enabled, because both use the same memory
    // and its bands have to be the last ones written.
    WriteBands();
    WriteMix();
    mParametricEQ.SetEnabled(IsParametric());
}

cGraphicEQUnit::~cGraphicEQUnit()
{
    Unregister();
}

void cGraphicEQUnit::WriteBands()
{
    for (UBYTE Band = 0; Band < NUMBER_OF_GRAPHIC_EQ_BANDS; ++Band)
        mDriver.UpdateCoefficients(Band, IsParametric() ? FLAT_SECTION : mSettings.mSections[Band]);
}

void cGraphicEQUnit::WriteMix()
{
    // The bypass counts for the graphic types only. A bypassed equaliser opens the dry path,
    // another one the wet path, and during the mute neither is open.
    const bool Bypass = mSettings.mBypass && !IsParametric();
    mDriver.SetPaths(Bypass, !Bypass && mTicksOfMute == 0);
}

void cGraphicEQUnit::Take(const sGraphicEQSettings &New)
{
    // From here on IsParametric() tells about the new type; the previous one is known from Old
    // only.
    const sGraphicEQSettings Old = std::exchange(mSettings, New);
    if (New.mType != Old.mType) {
        // The parametric equaliser writes its bands over the flat ones.
        if (!IsParametric())
            mParametricEQ.SetEnabled(false);
        // Needed in both directions: on the way in the bands become flat, on the way out the
        // graphic sections replace what the parametric equaliser left in the shared memory.
        // Between two graphic types the comparison below is enough.
        if (IsParametric() || Old.mType == GEQ_PARAMETRIC)
            WriteBands();
        if (IsParametric())
            mParametricEQ.SetEnabled(true);
        // A bypassed equaliser is heard through the dry path and a parametric one is not muted
        // here, so neither needs the countdown.
        mTicksOfMute = New.mBypass || IsParametric() ? 0 : TICKS_OF_MUTE;
        // ActionTick counts the mute down, and it may have paused the ticks. Without this the wet
        // path would stay closed.
        ResumeTicks();
    }
    // While the type is parametric the memory belongs to the other equaliser, so changed sections
    // are kept but not written.
    for (UBYTE Band = 0; Band < NUMBER_OF_GRAPHIC_EQ_BANDS && !IsParametric(); ++Band) {
        if (New.mSections[Band] != Old.mSections[Band])
            mDriver.UpdateCoefficients(Band, New.mSections[Band]);
    }
    if (New.mType != Old.mType || New.mBypass != Old.mBypass)
        WriteMix();
}

void cGraphicEQUnit::TakeAndInform(const sGraphicEQSettings &New)
{
    Take(New);
    InformEverybody(SETTINGS.mId, mSettings);
}

void cGraphicEQUnit::LoadDefaultsAndInform()
{
    sGraphicEQSettings Defaults;
    Defaults.mType = mSettings.mType;
    TakeAndInform(Defaults);
}

void cGraphicEQUnit::Reset()
{
    TakeAndInform({});
}

void cGraphicEQUnit::SetTempBypass(bool On)
{
    // The dry path is open then, and closing the wet one would have no effect.
    if (mSettings.mBypass)
        return;
    mTicksOfMute = On && !IsParametric() ? TICKS_OF_MUTE : 0;
    // Also right when the mute ends early: the next tick finds nothing to do and pauses again.
    ResumeTicks();
    WriteMix();
}

void cGraphicEQUnit::EntrypointMessage(cZuNetMessage &Message)
{
    if (const auto Band = STORED_FADER.IndexOf(Message.mMethod)) {
        if (const auto Fader = UnpackParameter(*this, Message, FORM_WORD)) {
            mSettings.mFaders[std::size_t(*Band)] = UWORD(*Fader);
            // Fader 3 sets bit 3, which is 0x8. Several moves before a tick, of one fader or many,
            // thus cost a single design.
            mMoved |= 1u << *Band;
            ResumeTicks();
        }
        // Nobody is told yet; DesignMoved sends the fader together with its new section.
        return;
    }
    // Whoever asks now would get the new faders with the old sound.
    DesignMoved();
    if (const auto Band = STORED_BAND.IndexOf(Message.mMethod)) {
        SetBand(UBYTE(*Band), Message);
        return;
    }
    // Changes are made to a copy, so that Take can compare it with the present settings and a
    // message that cannot be unpacked changes nothing.
    sGraphicEQSettings New = mSettings;
    switch (Message.mMethod) {
    case BYPASS.mId:
    case TYPE.mId: {
        const auto Value = UnpackParameter(*this, Message, Message.mMethod == BYPASS.mId ? FORM_FLAG : FORM_BYTE);
        if (!Value)
            return;
        if (Message.mMethod == BYPASS.mId)
            New.mBypass = *Value;
        else
            New.mType = UBYTE(*Value);
        break;
    }
    case SETTINGS.mId:
        if (!UnpackRecord(*this, Message, New))
            return;
        break;
    default:
        cUnitObject::EntrypointMessage(Message);
        return;
    }
    Take(New);
    InformOtherObjects(Message);
}

/// What the left equaliser of a stereo pair has designed.
void cGraphicEQUnit::SetBand(UBYTE Band, const cZuNetMessage &Message)
{
    // The message carries the fader and then the section's words. Both are read into locals, so a
    // short message is dropped before it has altered anything.
    cFieldReader Reader(Message.mData.get(), Message.mLength);
    UWORD Fader = 0;
    sBiquadWords Section;
    Reader.Field(Fader, Section);
    if (!Reader.Complete()) {
        TraceShortMessage(Message);
        return;
    }
    mSettings.mFaders[Band] = Fader;
    mSettings.mSections[Band] = Section;
    // A parametric equaliser keeps the band for later but leaves the shared memory alone.
    if (!IsParametric())
        mDriver.UpdateCoefficients(Band, Section);
    // Listeners to single faders and to sections use other methods than the one that brought the
    // band, so they are told separately.
    InformEverybody(STORED_FADER[Band].mId, Fader);
    InformEverybody(SECTION.mId, sGraphicEQSection{Band, Section});
    InformOtherObjects(Message);
}

void cGraphicEQUnit::DesignMoved()
{
    // While the type is parametric the marks stay set, and the design follows once a graphic type
    // is back.
    if (!mMoved || IsParametric())
        return;
    // All bands are designed anew, since each fader also alters the corrected gains of its
    // neighbours.
    const tGraphicEQSections Sections = DesignGraphicEQ(mSettings.mFaders, mSettings.mType);
    for (UBYTE Band = 0; Band < NUMBER_OF_GRAPHIC_EQ_BANDS; ++Band) {
        // Compared before the new section is stored, or no difference would ever be found.
        const bool NewSection = Sections[Band] != mSettings.mSections[Band];
        mSettings.mSections[Band] = Sections[Band];
        if (NewSection)
            mDriver.UpdateCoefficients(Band, Sections[Band]);
        // A band that was moved is announced even if its section came out the same, because its
        // fader value is news. A band that was not moved is announced when a neighbour has changed
        // its section.
        if (NewSection || mMoved >> Band & 1) {
            InformEverybody(STORED_BAND[Band].mId, mSettings.mFaders[Band], Sections[Band]);
            InformEverybody(SECTION.mId, sGraphicEQSection{Band, Sections[Band]});
        }
    }
    // Cleared after the loop, which still reads the marks.
    mMoved = 0;
}

void cGraphicEQUnit::ActionTick()
{
    DesignMoved();
    // Started at 10, the count reaches 0 on the tenth tick, and only then is the path opened
    // again.
    if (mTicksOfMute > 0 && --mTicksOfMute == 0)
        WriteMix();
    // Ticks stop only when neither a design nor a mute is pending; whatever starts one has to call
    // ResumeTicks.
    if (!mMoved && mTicksOfMute == 0)
        PauseTicks();
}

void cGraphicEQUnit::UpdateNewObject(UWORD ConnectionId, UWORD Handle, UWORD DestinationMethod, UWORD SourceMethod)
{
    if (SourceMethod == SETTINGS.mId)
        SendValues(ConnectionId, Handle, DestinationMethod, mSettings);
    else
        cUnitObject::UpdateNewObject(ConnectionId, Handle, DestinationMethod, SourceMethod);
}

void cGraphicEQUnit::GetStatus(cFieldWriter &Status) const
{
    Status.Field(GEQ_VERSION1);
    // In status records bypass and type follow the bands, while messages have them first.
    // SetStatus has to read with the same form and version.
    sGraphicEQSettings::Fields(mSettings, Status, sGraphicEQSettings::STATUS);
}

void cGraphicEQUnit::SetStatus(const cZuNetMessage &Status, bool)
{
    sGraphicEQSettings New;
    // A record of another version, or one equal to the present settings, causes neither writing
    // nor messages.
    if (UnpackStatus(Status, GEQ_VERSION1, "Version number mismatch", New, sGraphicEQSettings::STATUS) &&
        New != mSettings)
        TakeAndInform(New);
}

cGraphicEQDriver::cGraphicEQDriver(const std::string &Name, cNonVolatileStorageManager &Storage,
                                   cFPGAAudioProc &Processor, const sAddresses &Addresses, cParametricEQ &ParametricEQ,
                                   bool LoadDefaults)
    : mProcessor(Processor), mAddresses(Addresses)
{
    // The equaliser writes its bands and paths in its constructor, so processor and addresses must
    // already be set.
    CreateAudioObject<cGraphicEQUnit>(Name, *this, ParametricEQ, Storage, LoadDefaults);
}

void cGraphicEQDriver::SetPaths(bool Dry, bool Wet)
{
    mProcessor.WriteCoefficientMemory(mAddresses.mDry, Dry ? cFPGAAudioProc::UNITY : 0);
    mProcessor.WriteCoefficientMemory(mAddresses.mWet, Wet ? cFPGAAudioProc::UNITY : 0);
}

cGraphicEqIntermediate::cGraphicEqIntermediate(const std::string &Name, const std::string &Left,
                                               const std::string &Right)
    : cNetObject(Name, OF_ZONE.mParameters)
{
    const auto Link = [](const std::string &Source, UWORD SourceMethod, const std::string &Destination,
                         UWORD DestinationMethod, bool BothWays = false, bool Sync = false) {
        gSystemBuilder->AddLinkCommandToList({.mSourceParam = SourceMethod,
                                              .mDestParam = DestinationMethod,
                                              .mSourcePath = Source,
                                              .mDestinationPath = Destination,
                                              .mSync = Sync},
                                             BothWays);
    };
    for (UWORD Band = 0; Band < NUMBER_OF_GRAPHIC_EQ_BANDS; ++Band)
        Link(Left, STORED_FADER[Band].mId, Name, FADER[Band].mId, true);
    Link(Left, BYPASS.mId, Name, BYPASS.mId, true);
    Link(Left, TYPE.mId, Name, TYPE.mId, true);
    // One way only, because sections are designed by the equaliser and never edited here.
    Link(Left, SECTION.mId, Name, SECTION.mId);
    // Without a right equaliser there is no pair, and the bands need not be passed on.
    if (!Right.empty()) {
        for (UWORD Band = 0; Band < NUMBER_OF_GRAPHIC_EQ_BANDS; ++Band) {
            // The right equaliser gets fader and section together by way of this object, and so
            // does not have to design them itself.
            Link(Left, STORED_BAND[Band].mId, Name, BAND[Band].mId);
            Link(Name, BAND[Band].mId, Right, STORED_BAND[Band].mId);
        }
        Link(Name, BYPASS.mId, Right, BYPASS.mId);
        Link(Name, TYPE.mId, Right, TYPE.mId);
        Link(Name, SETTINGS.mId, Right, SETTINGS.mId);
    }
    Link(Left, SETTINGS.mId, Name, SETTINGS.mId, false, true);
}

cGraphicEqIntermediate::~cGraphicEqIntermediate()
{
    Unregister();
}

void cGraphicEqIntermediate::InformOthers(const cZuNetMessage &Cause, UWORD Method, auto Value)
{
    cZuNetMessage Message;
    Message.SetValues(Value);
    // With the connection and source of the cause, the new message looks as if it came from the
    // same sender, which InformOtherObjects then leaves out.
    Message.mConnectionId = Cause.mConnectionId;
    Message.mSource = Cause.mSource;
    Message.mMethod = Method;
    InformOtherObjects(Message);
}

void cGraphicEqIntermediate::EntrypointMessage(cZuNetMessage &Message)
{
    // Passed through without being stored; the same fader and section also arrive here by their
    // own methods.
    if (BAND.IndexOf(Message.mMethod)) {
        InformOtherObjects(Message);
        return;
    }
    if (const auto Band = FADER.IndexOf(Message.mMethod)) {
        if (const auto Fader = UnpackParameter(*this, Message, FORM_WORD)) {
            mSettings.mFaders[std::size_t(*Band)] = UWORD(*Fader);
            InformOtherObjects(Message);
        }
        return;
    }
    switch (Message.mMethod) {
    case BYPASS.mId:
        if (const auto Bypass = UnpackParameter(*this, Message, FORM_FLAG)) {
            mSettings.mBypass = *Bypass;
            InformOtherObjects(Message);
        }
        break;
    case TYPE.mId:
        if (const auto Type = UnpackParameter(*this, Message, FORM_BYTE)) {
            mSettings.mType = UBYTE(*Type);
            InformOtherObjects(Message);
        }
        break;
    case SETTINGS.mId:
        if (sGraphicEQSettings New; UnpackRecord(*this, Message, New)) {
            Take(New, Message);
            InformOtherObjects(Message);
        }
        break;
    case SECTION.mId: {
        sGraphicEQSection Section;
        // The band number comes from the message and is used as an index below, so it is checked
        // first.
        if (!UnpackRecord(*this, Message, Section) || Section.mBand >= NUMBER_OF_GRAPHIC_EQ_BANDS)
            return;
        // An unchanged section is not passed on, which spares the graphs a needless redraw.
        if (std::exchange(mSettings.mSections[Section.mBand], Section.mWords) != Section.mWords) {
            InformOtherObjects(Message);
            InformEverybody(GRAPH_CHANGED.mId, UBYTE(0));
        }
        break;
    }
    default:
        cNetObject::EntrypointMessage(Message);
    }
}

void cGraphicEqIntermediate::Take(const sGraphicEQSettings &New, const cZuNetMessage &Cause)
{
    // The copy is replaced before anybody is told, so whoever asks in response gets the new
    // values.
    const sGraphicEQSettings Old = std::exchange(mSettings, New);
    for (UBYTE Band = 0; Band < NUMBER_OF_GRAPHIC_EQ_BANDS; ++Band) {
        if (New.mFaders[Band] != Old.mFaders[Band])
            InformOthers(Cause, FADER[Band].mId, New.mFaders[Band]);
        if (New.mSections[Band] != Old.mSections[Band])
            InformEverybody(SECTION.mId, sGraphicEQSection{Band, New.mSections[Band]});
    }
    if (New.mBypass != Old.mBypass)
        InformOthers(Cause, BYPASS.mId, New.mBypass);
    if (New.mType != Old.mType)
        InformOthers(Cause, TYPE.mId, New.mType);
    // Sent once after all bands rather than for each. The type alone does not count, as the curve
    // follows from the sections and the bypass.
    if (New.mSections != Old.mSections || New.mBypass != Old.mBypass)
        InformEverybody(GRAPH_CHANGED.mId, UBYTE(0));
}

void cGraphicEqIntermediate::UpdateNewObject(UWORD ConnectionId, UWORD Handle, UWORD DestinationMethod,
                                             UWORD SourceMethod)
{
    if (const auto Band = FADER.IndexOf(SourceMethod)) {
        SendValues(ConnectionId, Handle, DestinationMethod, mSettings.mFaders[std::size_t(*Band)]);
        return;
    }
    switch (SourceMethod) {
    case BYPASS.mId:
        SendValues(ConnectionId, Handle, DestinationMethod, mSettings.mBypass);
        break;
    case TYPE.mId:
        SendValues(ConnectionId, Handle, DestinationMethod, mSettings.mType);
        break;
    case SECTION.mId:
        // A message holds the section of one band with its number, so a new listener needs one for
        // each band.
        for (UBYTE Band = 0; Band < NUMBER_OF_GRAPHIC_EQ_BANDS; ++Band)
            SendValues(ConnectionId, Handle, DestinationMethod, sGraphicEQSection{Band, mSettings.mSections[Band]});
        break;
    case GRAPH_CHANGED.mId:
        // The value has no meaning; the message itself is the signal.
        SendValues(ConnectionId, Handle, DestinationMethod, UBYTE(0));
        break;
    default:
        cNetObject::UpdateNewObject(ConnectionId, Handle, DestinationMethod, SourceMethod);
    }
}
