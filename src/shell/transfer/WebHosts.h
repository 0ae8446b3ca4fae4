#pragma once
// The hosts of all web services that events work with, in one place. Those that are published are known; the section
// "Web" of the main ini file can name any other by the same key, or none. DoRequest tells the user of an empty one.
//
//     call.Host = GetWebHost("RocHost");

#include <QString>

QString GetWebHost(const QString &key);

inline bool KnowsWebHosts = true; // false in tests, so that none of them reaches a real service
