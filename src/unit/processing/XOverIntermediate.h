#pragma once

#include "ParametricEQ.h"

#include "model/protocol/XOver.h"

/// What the pages edit for the crossover of one zone or of a stereo pair: a frequency for each point where two ways
/// meet, and the slopes of its two sides. The cuts themselves are the outer bands of the ways' equalisers.
class cXOverIntermediate : public cNetObject {
public:
    /// The paths of the ways' equalisers, from the lowest way on, and those of the right zone of a stereo pair.
    cXOverIntermediate(const std::string &Name, const std::vector<std::string> &Equalisers,
                       const std::vector<std::string> &RightEqualisers = {});
    ~cXOverIntermediate() override;

    void EntrypointMessage(cZuNetMessage &Message) override;
    void UpdateNewObject(UWORD ConnectionId, UWORD Handle, UWORD DestinationMethod, UWORD SourceMethod) override;

private:
    /// A slope, a frequency or the bypass, from a page.
    void Edit(cZuNetMessage &Message);
    void TakeWay(int Way, const sParametricSettings &Settings);
    /// Designs the two bands of one side of a point.
    void SendCut(int Slope);

    std::array<UBYTE, 2 * nXOver::MOST_POINTS> mSlopes;
    std::array<UWORD, nXOver::MOST_POINTS> mFrequencies;
    bool mBypass = false;
    const int mNumberOfWays;
};
