#pragma once
// What the family's main window asks of an online service. The service registers under the name of its menu group:
//
//     static const TWebDienstRegistration Registration("mpOris", [](const QString &folder) { ... });

#include <QHash>
#include <QString>
#include <functional>

// Of one event folder.
struct TWebDienstStatus {
  bool HasSettings = false;
  bool IsAssigned = false;                            // the event has a number in the service
  bool HasInstallation = false, IsTestSystem = false; // Eventor only
};

class TWebDienstRegistration
{
public:
  using TReader = std::function<TWebDienstStatus(const QString &eventFolder)>;
  TWebDienstRegistration(const QString &group, const TReader &reader) { Readers().insert(group, reader); }
  static TWebDienstStatus Read(const QString &group, const QString &eventFolder)
  {
    const TReader reader = Readers().value(group);
    return reader && !eventFolder.isEmpty() ? reader(eventFolder) : TWebDienstStatus();
  }

private:
  static QHash<QString, TReader> &Readers()
  {
    static QHash<QString, TReader> readers;
    return readers;
  }
};
