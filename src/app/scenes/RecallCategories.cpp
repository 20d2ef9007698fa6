/*
 * Builds the grids of the recall scope and fills in flags that have no box. For each grid AllOf
 * makes two trees of leaves, from the known channels and the model's equipment. The indexes of a
 * column leaf and a row leaf go to the grid's flag function, which finds their flag in the filter,
 * so the indexes must suit that function. DeriveFlagsOfCrossovers works on the filter alone and
 * needs the zones' flags to be final.
 */
#include "RecallCategories.h"

#include "app/context/PageContext.h"

using namespace nZemUnitType;

namespace {

using cNode = cCheckBoxGridAxisNode;
using cNodes = std::vector<cNode>;
using cFilter = cUnitSceneSafesOrRecallFilter;
using sInput = sInputSceneSafeRecallFilter;
using sMix = sMixSceneSafeRecallFilter;
using sGroup = sGroupSceneSafeRecallFilter;
using sRemotes = sIPControllersSceneSafeRecallFilter;
using sGPIO = sGPIOControllerSceneSafeRecallFilter;
using sPatch = sChannelMapperSceneSafeRecallFilter;
using sOther = sOtherSceneSafeRecallFilter;

// A leaf's index is the entry of its flag. These two lie in other sections than the rest of their grids.
constexpr int ANC = 1000;
// May equal ANC, as the two serve different grids with different flag functions. The entries of
// mMixes and mOther must stay below 1000, or they would be taken for the other section.
constexpr int FIRST_AEC = 1000;

constexpr int AEC_CHANNELS = 12;
constexpr int LEVEL_SWITCHES = 10;
constexpr int GPIO_CONTROLLERS = std::extent_v<decltype(cFilter::mGPIOControllers)>;
constexpr int GPIO_PINS = 8;
constexpr int UNIT_GPIO_PINS = 2;
constexpr int PORT_PREAMPS = std::extent_v<decltype(cFilter::mIOPortMicPres)>;
constexpr int BLOCK = 8;

/// What differs between the models.
struct sModel {
    int mRemo1s;
    int mRemo6sAnd8s;
    int mPanelButtons;
    bool mHasTether;
    bool mHasAEC;
};

// The last set is for every type but the two that are named, so a new type gets 64 Remo1s, a
// tether and AEC unless it has a case here.
sModel ModelOf(const sConnectedUnit &Unit)
{
    return Unit.mType == ZEM_16_MOBBET   ? sModel{8, 2, 4, false, false}
           : Unit.mType == ZEM_32_TINDLE ? sModel{32, 8, 8, false, true}
                                         : sModel{64, 16, 0, true, true};
}

cNode Parent(const QString &Label, cNodes Children)
{
    return {.mLabel = Label, .mChildren = std::move(Children)};
}

cNodes operator+(cNodes First, const cNodes &Second)
{
    First.insert(First.end(), Second.begin(), Second.end());
    return First;
}

// The nodes are built in either case; the condition decides whether they are passed on.
cNodes If(bool Condition, cNodes Nodes)
{
    return Condition ? Nodes : cNodes();
}

/// Label has a %1 for the number, which counts from 1.
cNodes Numbered(const QString &Label, int Count, int FirstIndex = 0)
{
    // With a FirstIndex of 1000 and a Count of 12, the leaves are labelled 1 to 12 and have the
    // indexes 1000 to 1011. A Count of 0 gives no leaves.
    cNodes Leaves;
    for (int Number = 0; Number < Count; ++Number)
        Leaves.push_back({Label.arg(Number + 1), FirstIndex + Number});
    return Leaves;
}

/// Leaves that are numbered from 1 on, under headings whose Label gets the first and the last number.
cNodes InBlocks(const QString &Label, const cNodes &Leaves, int Size = BLOCK)
{
    cNodes Blocks;
    // Counts channels, not leaves, as a stereo leaf stands for two. A pair must not lie across the
    // border of two blocks: a new block opens only when the count is an exact multiple of Size.
    int Counted = 0;
    for (const cNode &Leaf : Leaves) {
        if (Counted % Size == 0)
            Blocks.emplace_back();
        const int First = Counted / Size * Size + 1;
        Counted += Leaf.mCount;
        // Written anew with each leaf, so the last one settles the upper number. Twelve single
        // leaves in blocks of 8 end up under 1-8 and 9-12: the ninth finds Counted at 8, which
        // makes First 9.
        Blocks.back().mLabel = Label.arg(First).arg(Counted);
        Blocks.back().mChildren.push_back(Leaf);
    }
    return Blocks;
}

/// The left channel of a pair stands for both. Label gets the number and the name.
cNode Channels(const QString &All, const QString &Block, const QString &Label, cKnownChannels &Known,
               int FirstIndex = 0)
{
    cNodes Leaves;
    for (const cKnownChannel &Channel : Known) {
        if (Channel.Exists() && !Channel.IsRight()) {
            // Channel numbers count from 0 and labels from 1: a pair on numbers 2 and 3 becomes
            // one leaf labelled 3, with the index FirstIndex + 2 and a count of 2. Both texts go
            // into one call of arg, so that a %1 in a channel's name is not replaced.
            Leaves.push_back({Label.arg(QString::number(Channel.Number() + 1), Channel.Name()),
                              FirstIndex + Channel.Number(), Channel.IsLeft() ? 2 : 1});
        }
    }
    return Parent(All, InBlocks(Block, Leaves));
}

// Serves inputs and mixes alike, since both sections have these three runs with an entry for each
// zone. The zone with number 4 has its On at eZoneOns + 4.
template <class tSection>
cNodes Crosspoints(cKnownChannels &Zones, const QString &Block, const QString &Label)
{
    return {Channels(QObject::tr("All Ons"), QObject::tr("Ons Zones %1-%2"), QObject::tr("On %1: %2"), Zones,
                     tSection::eZoneOns),
            Channels(QObject::tr("All Mutes"), QObject::tr("Mutes Zones %1-%2"), QObject::tr("Mute %1: %2"), Zones,
                     tSection::eZoneMutes),
            Channels(QObject::tr("All XPoints"), Block, Label, Zones, tSection::eZoneCrosspoints)};
}

// Labels start from 1 for each model while FirstIndex keeps the models apart in their common
// section. A Count of 2 gives a single block, 1-2.
cNode Remotes(const QString &Model, int Count, int FirstIndex)
{
    return Parent(QObject::tr("All %1").arg(Model),
                  InBlocks(Model + " %1-%2", Numbered(Model + " %1", Count, FirstIndex)));
}

cNode Preamps(const QString &Port)
{
    // Blocks of 16 here. The count comes from mIOPortMicPres but is used for the tether as well,
    // so mTetherMicPres must not have fewer sections.
    return Parent(QObject::tr("All %1").arg(Port), InBlocks(Port + " %1-%2", Numbered("%1", PORT_PREAMPS), 2 * BLOCK));
}

cNode Items(cNodes Children)
{
    return Parent(QObject::tr("All Items"), std::move(Children));
}

/// For an axis that has nothing to choose from.
cNode Only(const QString &Label)
{
    // The index 0 adds nothing to the other axis in Of, and chooses the first entry of each row's
    // section in OfRow.
    return {Label, 0};
}

/// A section for each row, an entry for each column.
template <auto tSections>
bool &OfRow(cFilter &Filter, int Column, int Row)
{
    return (Filter.*tSections)[Row][Column];
}

/// One section, whose entry is the sum of both.
template <auto tSection>
bool &Of(cFilter &Filter, int Column, int Row)
{
    // One axis gives the start of a run and the other the place in it: button 3 has the index 2,
    // and with the LED row it means entry eFrontPanelLEDs + 2. The entries of a run must therefore
    // be consecutive.
    return (Filter.*tSection)[Column + Row];
}

bool &OfZone(cFilter &Filter, int Column, int Row)
{
    // ANC has one flag for each mix in an array of its own, so the row alone finds it.
    return Column == ANC ? Filter.mANC[Row] : Filter.mMixes[Row][Column];
}

bool &OfOther(cFilter &Filter, int Column, int)
{
    return Column >= FIRST_AEC ? Filter.mExpanderControl[Column - FIRST_AEC] : Filter.mOther[Column];
}

} // namespace

// Channel names, pairs and the channels that exist are copied into the labels and leaves as they
// are now. A change in the directory does not reach categories that have been made already.
std::vector<sRecallCategory> sRecallCategory::AllOf(cPageContext &Context)
{
    const sModel Model = ModelOf(Context.mUnit);
    cChannelDirectory &Known = Context.mChannels;
    const cNode Inputs = Channels(tr("All Inputs"), tr("Inputs %1-%2"), "%1: %2", Known.mInputs);
    const cNode Zones = Channels(tr("All Zones"), tr("Zones %1-%2"), "%1: %2", Known.mZones);

    // Each entry gives label, columns, rows and flag function, then optionally presence and note.
    // Swapping columns and rows does no harm with Of, which adds them, but makes OfRow pick a
    // wrong section.
    std::vector<sRecallCategory> Categories = {
        {tr("Input Processing"),
         Items({{tr("Trim"), sInput::eTrim},
                {tr("Stereo Image"), sInput::eStereoImage},
                {tr("Gate"), sInput::eGate},
                {tr("Inserts Attr"), sInput::eInserts},
                {tr("PEQ"), sInput::ePEQ},
                {tr("Compressor"), sInput::eCompressor},
                {tr("Delay"), sInput::eDelay},
                {tr("I/P Direct Out"), sInput::eDirectOutput},
                {tr("Name & Colour"), sInput::eNameAndColour}}),
         Inputs, OfRow<&cFilter::mInputs>},
        {tr("Input Mixing"),
         Items(cNodes{{tr("Level"), sInput::eLevel},
                      {tr("Mute"), sInput::eMute},
                      {tr("Control Group Assigns"), sInput::eControlGroups}} +
               Crosspoints<sInput>(Known.mZones, tr("XPoint Zones %1-%2"), tr("XPt %1: %2"))),
         Inputs, OfRow<&cFilter::mInputs>},
        {tr("Zone Processing"),
         Items({{tr("Inserts Attr"), sMix::eInserts},
                {tr("PEQ"), sMix::ePEQ},
                {tr("GEQ/PEQ"), sMix::eGEQ},
                {tr("Compressor"), sMix::eCompressor},
                {tr("Delay"), sMix::eDelay},
                {tr("Limiter"), sMix::eLimiter},
                {tr("Name & Colour"), sMix::eNameAndColour},
                {tr("Source Selector"), sMix::eSourceSelector},
                {tr("ANC"), ANC},
                {tr("Speaker\nProcessing"), sMix::eSpeakerProcessing}}),
         Zones, OfZone, true, tr("Ticked or not, no preset holds source selectors, or Level and Invert of ways.")},
        {tr("Zone Mixing"),
         Items(cNodes{{tr("Level"), sMix::eLevel},
                      {tr("Mute"), sMix::eMute},
                      {tr("Balance"), sMix::eBalance},
                      {tr("Control Group Assigns"), sMix::eControlGroups},
                      {tr("Priority Inputs"), sMix::ePriorityInputs}} +
               Crosspoints<sMix>(Known.mZones, tr("To Zones %1-%2"), tr("To %1: %2")) +
               If(Model.mHasAEC,
                  {Parent(tr("AEC Ons"), Numbered(tr("On AEC %1"), AEC_CHANNELS, sMix::eEchoCancellerOns)),
                   Parent(tr("AEC Mutes"), Numbered(tr("Mute AEC %1"), AEC_CHANNELS, sMix::eEchoCancellerMutes)),
                   Parent(tr("AEC Sends"), Numbered(tr("Send AEC %1"), AEC_CHANNELS, sMix::eEchoCancellerSends))})),
         Zones, OfZone},
        {tr("Control Groups"),
         Items({{tr("Level"), sGroup::eLevel},
                {tr("Mute"), sGroup::eMute},
                {tr("Name & Colour"), sGroup::eNameAndColour}}),
         Channels(tr("All Control Groups"), tr("Ctrl Grps %1-%2"), "%1: %2", Known.mGroups), OfRow<&cFilter::mGroups>},
        {tr("Unit Preamps"), Only(tr("Preamp")),
         Parent(tr("All Unit Preamps"), Numbered(tr("Preamp %1"), Context.mUnit.mNumberOfMicPres)),
         OfRow<&cFilter::mUnitMicPres>},
        {tr("Tether Preamps"), Only(tr("Tether Preamp")), Preamps(tr("Tether")), OfRow<&cFilter::mTetherMicPres>,
         Model.mHasTether},
        {tr("I/O Port Preamps"), Only(tr("I/O Port Preamp")), Preamps(tr("I/O Port")), OfRow<&cFilter::mIOPortMicPres>},
        {tr("IP Controllers"), Only(tr("Controller State")),
         Parent(tr("All IP Controllers"), {Remotes(tr("Remo1"), Model.mRemo1s, sRemotes::eRemo1),
                                           Remotes(tr("Remo6"), Model.mRemo6sAnd8s, sRemotes::eRemo6),
                                           Remotes(tr("Remo8"), Model.mRemo6sAnd8s, sRemotes::eRemo8)}),
         Of<&cFilter::mIPControllers>},
        {tr("GPIO Controllers"),
         Items({Parent(tr("All GPI"), Numbered(tr("GPI %1"), GPIO_PINS, sGPIO::eInputs)),
                Parent(tr("All GPO"), Numbered(tr("GPO %1"), GPIO_PINS, sGPIO::eOutputs))}),
         Parent(tr("All GPIO"), Numbered(tr("GPIO %1"), GPIO_CONTROLLERS)), OfRow<&cFilter::mGPIOControllers>},
        {tr("Unit GPIO"),
         Parent(tr("All Unit GPIO"),
                {Parent(tr("All Unit GPI"), Numbered(tr("Unit GPI %1"), UNIT_GPIO_PINS, sOther::eGPInputs)),
                 Parent(tr("All Unit GPO"), Numbered(tr("Unit GPO %1"), UNIT_GPIO_PINS, sOther::eGPOutputs))}),
         Only(tr("Unit GPIO")), Of<&cFilter::mOther>},
        {tr("I/O Patchbay"),
         Items({{tr("Input Patchbay"), sPatch::eInputPatch},
                {tr("Insert Patchbay"), sPatch::eInsertPatch},
                {tr("Output Patchbay"), sPatch::eOutputPatch}}),
         Only(tr("I/O Patchbay")), Of<&cFilter::mChannelMapper>},
        {tr("Level Sensing Switches"),
         Parent(tr("All Level Switches"), Numbered(tr("Switch %1"), LEVEL_SWITCHES, sOther::eLevelSensing)),
         Only(tr("Setup")), Of<&cFilter::mOther>},
        {tr("Other"),
         Items(cNodes{{tr("I/O Port Setup"), sOther::eIOPort},
                      {tr("Output polarity"), sOther::eOutputPolarity},
                      {tr("AMM"), sOther::eAutoMicMixing},
                      {tr("Priority I/P Settings"), sOther::ePriorityInputs}} +
               If(Model.mPanelButtons > 0, {{tr("Front Panel\nBrightness"), sOther::eFrontPanelBrightness}}) +
               If(Model.mHasAEC, {Parent(tr("All AEC"), Numbered(tr("AEC %1"), AEC_CHANNELS, FIRST_AEC))})),
         Only(tr("Other")), OfOther},
        {tr("Front Panel Controls"), Parent(tr("All"), Numbered(tr("Button %1"), Model.mPanelButtons)),
         Parent(tr("Switches and LEDs"),
                {{tr("Switch"), sOther::eFrontPanelSwitches}, {tr("LED"), sOther::eFrontPanelLEDs}}),
         Of<&cFilter::mOther>, Model.mPanelButtons > 0},
    };
    // Grids that the model lacks are built like the others and dropped here. A model without panel
    // buttons, for one, loses the Front Panel Controls, whose column heading would have no leaves.
    std::erase_if(Categories, [](const sRecallCategory &Category) { return !Category.mIsPresent; });
    return Categories;
}

// Zones are the mixes below Zones, and the crossover mixes follow them up to mNumberOfMixes. Flags
// between zones are read and left as they are; those that involve a crossover mix are overwritten.
void DeriveFlagsOfCrossovers(cFilter &Filter, const sConnectedUnit &Unit, int Zones)
{
    // Without zones there is nothing to derive from: Any would stay false and clear the flags of
    // all mixes.
    if (Zones == 0)
        return;
    // Flag(Mix) is one item of each mix.
    const auto Derive = [&](auto Flag) {
        // Complete before it is first used, because the zones have the lower numbers. With 3
        // zones, 5 mixes and a flag set for the second zone alone, the fourth and fifth mix get it
        // too.
        bool Any = false;
        for (int Mix = 0; Mix < Unit.mNumberOfMixes; ++Mix) {
            if (Mix < Zones)
                Any |= Flag(Mix);
            else
                Flag(Mix) = Any;
        }
    };
    const auto DeriveEntry = [&](int Entry) { Derive([&](int Mix) -> bool & { return Filter.mMixes[Mix][Entry]; }); };

    // Each input is treated by itself, and so is each of its three runs: an On to some zone does
    // not bring the Mute of a crossover mix along.
    for (sInput &Input : std::span(Filter.mInputs, std::size_t(Unit.mNumberOfInputs))) {
        for (const int First : {sInput::eZoneCrosspoints, sInput::eZoneOns, sInput::eZoneMutes})
            Derive([&](int Mix) -> bool & { return Input[First + Mix]; });
    }
    // Relies on the items that don't depend on another mix standing before eZoneCrosspoints. One
    // that is added behind it needs a derivation of its own.
    for (int Entry = 0; Entry < sMix::eZoneCrosspoints; ++Entry)
        DeriveEntry(Entry);
    Derive([&](int Mix) -> bool & { return Filter.mANC[Mix]; });

    // Here both sides can be a crossover mix. First the zones' rows get their crossover columns,
    // then the crossover rows are filled as a whole. With 3 zones, 5 mixes and one tick from the
    // first zone to the second, the first row gains columns 4 and 5, rows 4 and 5 are set
    // throughout, and rows 2 and 3 stay clear.
    for (const int First : {sMix::eZoneCrosspoints, sMix::eZoneOns, sMix::eZoneMutes}) {
        bool Any = false;
        for (sMix &Zone : std::span(Filter.mMixes, std::size_t(Zones))) {
            Derive([&](int Mix) -> bool & { return Zone[First + Mix]; });
            // Looks at the columns of zones alone, across all rows of zones, since a crossover row
            // stands for any of them.
            Any |= std::count(&Zone[First], &Zone[First] + Zones, true) > 0;
        }
        for (int Mix = Zones; Mix < Unit.mNumberOfMixes; ++Mix)
            std::fill_n(&Filter.mMixes[Mix][First], Unit.mNumberOfMixes, Any);
    }

    for (const int First : {sMix::eEchoCancellerSends, sMix::eEchoCancellerOns, sMix::eEchoCancellerMutes}) {
        for (int Entry = First; Entry < First + AEC_CHANNELS; ++Entry) {
            // By channel: a tick for AEC 2 in any zone reaches the crossover mixes for AEC 2 and
            // not for AEC 3.
            DeriveEntry(Entry);
            // Without an echo canceller no zone has such a box that could be checked.
            for (int Mix = Zones; Mix < Unit.mNumberOfMixes; ++Mix)
                Filter.mMixes[Mix][Entry] &= ModelOf(Unit).mHasAEC;
        }
    }
}
