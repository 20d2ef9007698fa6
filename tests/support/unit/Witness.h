#pragma once

#include "zunet/objects/NetObject.h"

#include <map>
#include <unordered_map>

/// What objects tell: by name, the data of each parameter from the first. It is empty where nothing is told.
using tToldState = std::map<std::string, std::vector<std::string>>;

/// Subscribes to every parameter of every object of the unit in this process, and keeps what it was told last.
class cWitness : public cNetObject {
public:
    cWitness();
    ~cWitness() override;

    /// As a page would: the witness is not told it back.
    void Edit(const std::string &Object, UWORD Parameter, const std::string &Data);

    void EntrypointMessage(cZuNetMessage &Message) override;

    tToldState mState;

private:
    void Watch(UWORD Object, std::vector<std::string> &Values);

    std::unordered_map<UWORD, std::vector<std::string> *> mByHandle;
    bool mAccepted = false;
};
