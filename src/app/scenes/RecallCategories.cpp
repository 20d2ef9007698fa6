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

cNodes If(bool Condition, cNodes Nodes)
{
    return Condition ? Nodes : cNodes();
}

/// Label has a %1 for the number, which counts from 1.
cNodes Numbered(const QString &Label, int Count, int FirstIndex = 0)
{
    cNodes Leaves;
    for (int Number = 0; Number < Count; ++Number)
        Leaves.push_back({Label.arg(Number + 1), FirstIndex + Number});
    return Leaves;
}

/// Leaves that are numbered from 1 on, under headings whose Label gets the first and the last number.
cNodes InBlocks(const QString &Label, const cNodes &Leaves, int Size = BLOCK)
{
    cNodes Blocks;
    int Counted = 0;
    for (const cNode &Leaf : Leaves) {
        if (Counted % Size == 0)
            Blocks.emplace_back();
        const int First = Counted / Size * Size + 1;
        Counted += Leaf.mCount;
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
            Leaves.push_back({Label.arg(QString::number(Channel.Number() + 1), Channel.Name()),
                              FirstIndex + Channel.Number(), Channel.IsLeft() ? 2 : 1});
        }
    }
    return Parent(All, InBlocks(Block, Leaves));
}

template <class tSection>
cNodes Crosspoints(cKnownChannels &Zones, const QString &Block, const QString &Label)
{
    return {Channels("All Ons", "Ons Zones %1-%2", "On %1: %2", Zones, tSection::eZoneOns),
            Channels("All Mutes", "Mutes Zones %1-%2", "Mute %1: %2", Zones, tSection::eZoneMutes),
            Channels("All XPoints", Block, Label, Zones, tSection::eZoneCrosspoints)};
}

cNode Remotes(const QString &Model, int Count, int FirstIndex)
{
    return Parent("All " + Model, InBlocks(Model + " %1-%2", Numbered(Model + " %1", Count, FirstIndex)));
}

cNode Preamps(const QString &Port)
{
    return Parent("All " + Port, InBlocks(Port + " %1-%2", Numbered("%1", PORT_PREAMPS), 2 * BLOCK));
}

cNode Items(cNodes Children)
{
    return Parent("All Items", std::move(Children));
}

/// For an axis that has nothing to choose from.
cNode Only(const QString &Label)
{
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
    return (Filter.*tSection)[Column + Row];
}

bool &OfZone(cFilter &Filter, int Column, int Row)
{
    return Column == ANC ? Filter.mANC[Row] : Filter.mMixes[Row][Column];
}

bool &OfOther(cFilter &Filter, int Column, int)
{
    return Column >= FIRST_AEC ? Filter.mExpanderControl[Column - FIRST_AEC] : Filter.mOther[Column];
}

} // namespace

std::vector<sRecallCategory> RecallCategories(cPageContext &Context)
{
    const sModel Model = ModelOf(Context.mUnit);
    cChannelDirectory &Known = Context.mChannels;
    const cNode Inputs = Channels("All Inputs", "Inputs %1-%2", "%1: %2", Known.mInputs);
    const cNode Zones = Channels("All Zones", "Zones %1-%2", "%1: %2", Known.mZones);

    std::vector<sRecallCategory> Categories = {
        {"Input Processing",
         Items({{"Trim", sInput::eTrim},
                {"Stereo Image", sInput::eStereoImage},
                {"Gate", sInput::eGate},
                {"Inserts Attr", sInput::eInserts},
                {"PEQ", sInput::ePEQ},
                {"Compressor", sInput::eCompressor},
                {"Delay", sInput::eDelay},
                {"I/P Direct Out", sInput::eDirectOutput},
                {"Name & Colour", sInput::eNameAndColour}}),
         Inputs, OfRow<&cFilter::mInputs>},
        {"Input Mixing",
         Items(cNodes{{"Level", sInput::eLevel},
                      {"Mute", sInput::eMute},
                      {"Control Group Assigns", sInput::eControlGroups}} +
               Crosspoints<sInput>(Known.mZones, "XPoint Zones %1-%2", "XPt %1: %2")),
         Inputs, OfRow<&cFilter::mInputs>},
        {"Zone Processing",
         Items({{"Inserts Attr", sMix::eInserts},
                {"PEQ", sMix::ePEQ},
                {"GEQ/PEQ", sMix::eGEQ},
                {"Compressor", sMix::eCompressor},
                {"Delay", sMix::eDelay},
                {"Limiter", sMix::eLimiter},
                {"Name & Colour", sMix::eNameAndColour},
                {"Source Selector", sMix::eSourceSelector},
                {"ANC", ANC},
                {"Speaker\nProcessing", sMix::eSpeakerProcessing}}),
         Zones, OfZone, true,
         QObject::tr("Ticked or not, no preset changes a source selector or the levels of a crossover.")},
        {"Zone Mixing",
         Items(cNodes{{"Level", sMix::eLevel},
                      {"Mute", sMix::eMute},
                      {"Balance", sMix::eBalance},
                      {"Control Group Assigns", sMix::eControlGroups},
                      {"Priority Inputs", sMix::ePriorityInputs}} +
               Crosspoints<sMix>(Known.mZones, "To Zones %1-%2", "To %1: %2") +
               If(Model.mHasAEC,
                  {Parent("AEC Ons", Numbered("On AEC %1", AEC_CHANNELS, sMix::eEchoCancellerOns)),
                   Parent("AEC Mutes", Numbered("Mute AEC %1", AEC_CHANNELS, sMix::eEchoCancellerMutes)),
                   Parent("AEC Sends", Numbered("Send AEC %1", AEC_CHANNELS, sMix::eEchoCancellerSends))})),
         Zones, OfZone},
        {"Control Groups",
         Items({{"Level", sGroup::eLevel}, {"Mute", sGroup::eMute}, {"Name & Colour", sGroup::eNameAndColour}}),
         Channels("All Control Groups", "Ctrl Grps %1-%2", "%1: %2", Known.mGroups), OfRow<&cFilter::mGroups>},
        {"Unit Preamps", Only("Preamp"),
         Parent("All Unit Preamps", Numbered("Preamp %1", Context.mUnit.mNumberOfMicPres)),
         OfRow<&cFilter::mUnitMicPres>},
        {"Tether Preamps", Only("Tether Preamp"), Preamps("Tether"), OfRow<&cFilter::mTetherMicPres>, Model.mHasTether},
        {"I/O Port Preamps", Only("I/O Port Preamp"), Preamps("I/O Port"), OfRow<&cFilter::mIOPortMicPres>},
        {"IP Controllers", Only("Controller State"),
         Parent("All IP Controllers", {Remotes("Remo1", Model.mRemo1s, sRemotes::eRemo1),
                                       Remotes("Remo6", Model.mRemo6sAnd8s, sRemotes::eRemo6),
                                       Remotes("Remo8", Model.mRemo6sAnd8s, sRemotes::eRemo8)}),
         Of<&cFilter::mIPControllers>},
        {"GPIO Controllers",
         Items({Parent("All GPI", Numbered("GPI %1", GPIO_PINS, sGPIO::eInputs)),
                Parent("All GPO", Numbered("GPO %1", GPIO_PINS, sGPIO::eOutputs))}),
         Parent("All GPIO", Numbered("GPIO %1", GPIO_CONTROLLERS)), OfRow<&cFilter::mGPIOControllers>},
        {"Unit GPIO",
         Parent("All Unit GPIO", {Parent("All Unit GPI", Numbered("Unit GPI %1", UNIT_GPIO_PINS, sOther::eGPInputs)),
                                  Parent("All Unit GPO", Numbered("Unit GPO %1", UNIT_GPIO_PINS, sOther::eGPOutputs))}),
         Only("Unit GPIO"), Of<&cFilter::mOther>},
        {"I/O Patchbay",
         Items({{"Input Patchbay", sPatch::eInputPatch},
                {"Insert Patchbay", sPatch::eInsertPatch},
                {"Output Patchbay", sPatch::eOutputPatch}}),
         Only("I/O Patchbay"), Of<&cFilter::mChannelMapper>},
        {"Level Sensing Switches",
         Parent("All Level Switches", Numbered("Switch %1", LEVEL_SWITCHES, sOther::eLevelSensing)), Only("Setup"),
         Of<&cFilter::mOther>},
        {"Other",
         Items(cNodes{{"I/O Port Setup", sOther::eIOPort},
                      {"Output polarity", sOther::eOutputPolarity},
                      {"AMM", sOther::eAutoMicMixing},
                      {"Priority I/P Settings", sOther::ePriorityInputs}} +
               If(Model.mPanelButtons > 0, {{"Front Panel\nBrightness", sOther::eFrontPanelBrightness}}) +
               If(Model.mHasAEC, {Parent("All AEC", Numbered("AEC %1", AEC_CHANNELS, FIRST_AEC))})),
         Only("Other"), OfOther},
        {"Front Panel Controls", Parent("All", Numbered("Button %1", Model.mPanelButtons)),
         Parent("Switches and LEDs", {{"Switch", sOther::eFrontPanelSwitches}, {"LED", sOther::eFrontPanelLEDs}}),
         Of<&cFilter::mOther>, Model.mPanelButtons > 0},
    };
    std::erase_if(Categories, [](const sRecallCategory &Category) { return !Category.mIsPresent; });
    return Categories;
}

void DeriveFlagsOfCrossovers(cFilter &Filter, const sConnectedUnit &Unit, int Zones)
{
    if (Zones == 0)
        return;
    // Flag(Mix) is one item of each mix.
    const auto Derive = [&](auto Flag) {
        bool Any = false;
        for (int Mix = 0; Mix < Unit.mNumberOfMixes; ++Mix) {
            if (Mix < Zones)
                Any |= Flag(Mix);
            else
                Flag(Mix) = Any;
        }
    };
    const auto DeriveEntry = [&](int Entry) { Derive([&](int Mix) -> bool & { return Filter.mMixes[Mix][Entry]; }); };

    for (sInput &Input : std::span(Filter.mInputs, std::size_t(Unit.mNumberOfInputs))) {
        for (const int First : {sInput::eZoneCrosspoints, sInput::eZoneOns, sInput::eZoneMutes})
            Derive([&](int Mix) -> bool & { return Input[First + Mix]; });
    }
    for (int Entry = 0; Entry < sMix::eZoneCrosspoints; ++Entry)
        DeriveEntry(Entry);
    Derive([&](int Mix) -> bool & { return Filter.mANC[Mix]; });

    for (const int First : {sMix::eZoneCrosspoints, sMix::eZoneOns, sMix::eZoneMutes}) {
        bool Any = false;
        for (sMix &Zone : std::span(Filter.mMixes, std::size_t(Zones))) {
            Derive([&](int Mix) -> bool & { return Zone[First + Mix]; });
            Any |= std::count(&Zone[First], &Zone[First] + Zones, true) > 0;
        }
        for (int Mix = Zones; Mix < Unit.mNumberOfMixes; ++Mix)
            std::fill_n(&Filter.mMixes[Mix][First], Unit.mNumberOfMixes, Any);
    }

    for (const int First : {sMix::eEchoCancellerSends, sMix::eEchoCancellerOns, sMix::eEchoCancellerMutes}) {
        for (int Entry = First; Entry < First + AEC_CHANNELS; ++Entry) {
            DeriveEntry(Entry);
            // Without an echo canceller no zone has such a box that could be checked.
            for (int Mix = Zones; Mix < Unit.mNumberOfMixes; ++Mix)
                Filter.mMixes[Mix][Entry] &= ModelOf(Unit).mHasAEC;
        }
    }
}
