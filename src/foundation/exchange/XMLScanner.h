#pragma once

#include <QByteArray>
#include <QString>

class TXMLImport;

// Reads an XML document and calls the events of a reader.
//
//     TXMLImportClub reader;
//     TVNXmlScanner scanner;
//     scanner.LoadFromFile(fileName);
//     if (!scanner.Execute(reader))
//       FehlerDlgAbort(this, "Fehlerhafte oder falsche XML-Datei");
class TVNXmlScanner
{
public:
  void LoadFromFile(const QString &fileName); // throws EFileError
  void LoadFromBytes(const QByteArray &document);

  // False for a document that is damaged, that was stopped, or that the reader refused by an exception at a tag that
  // begins or at the document type. Any other exception goes on to the caller. Calls the reader's Finalize at the end.
  bool Execute(TXMLImport &reader);
  bool StopParser = false; // set it during an event to end the run

private:
  QString FText, FEncoding;
};
