#pragma once

#include "zunet/objects/NetObject.h"

#include <map>

namespace CustomController {

/// Offers the name of each scene as a parameter, for custom controllers to show.
class cSceneNames : public cNetObject {
public:
    cSceneNames();
    ~cSceneNames() override { Unregister(); }

    /// The name as it is stored; empty when there is no such scene.
    static std::string GetSceneName(UWORD Scene);

    void EntrypointMessage(cZuNetMessage &Message) override;
    void UpdateNewObject(UWORD ConnectionId, UWORD Handle, UWORD DestinationMethod, UWORD SourceMethod) override;

private:
    /// The names that somebody has asked for.
    std::map<int, std::string> mNames;
};

} // namespace CustomController
