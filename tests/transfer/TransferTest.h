/*
 * Shared base for the transfer cases: a loopback server, certificates made out to a foreign name,
 * and input files written to the Local folder.
 */
#pragma once

#include "foundation/settings/AppCfg.h"
#include "kit/ServerKit.h"
#include "kit/WindowKit.h"
#include "platform/files/Paths.h"

class TTransferTest : public TAppTest, protected TLoopbackServer
{
protected:
  QString NewCertificate() const { return MakeCertificate(Folder("Server"), "somebody.example"); }

  QString LocalFile(const QString &name, const QByteArray &content) const
  {
    const QString file = JoinPath(Folder("Local"), name);
    WriteFileAtomic(file, content);
    return file;
  }

  TTolvaAppCfg Cfg;
};
