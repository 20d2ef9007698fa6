#pragma once

#include <map>
#include <memory>
#include <string>

/// A connection that is opened for short errands, and ends with the last of them. Under the poll lock.
class cTemporaryConnection {
public:
    /// The program, wall controllers and others need connections, too.
    static bool IsRoom() { return mAll.size() < MOST; }
    /// Before the first seek behind that host. Null when the host is connected for another reason.
    static std::shared_ptr<cTemporaryConnection> To(const std::string &Host);

    explicit cTemporaryConnection(const std::string &Host) : mHost(Host) { }
    ~cTemporaryConnection();

private:
    static constexpr std::size_t MOST = 16;
    static inline std::map<std::string, std::weak_ptr<cTemporaryConnection>> mAll;
    const std::string mHost;
};

/// An errand to that host: while there is one, the connection stays. Under the poll lock.
class cErrand {
public:
    explicit cErrand(const std::string &Host) : mConnection(cTemporaryConnection::To(Host)) { }

private:
    const std::shared_ptr<cTemporaryConnection> mConnection;
};
