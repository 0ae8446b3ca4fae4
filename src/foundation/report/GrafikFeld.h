#pragma once

#include <QList>
#include <QString>

// A picture on every page of a report, or on every label. In whole millimetres from the corner of the paper or label;
// the height follows from the picture.
struct TGrafikFeld {
  QString Dateiname;
  int XPos = -1;
  int YPos = -1; // its lower edge
  int Breite = 0;
  bool IsEmitLabel = false; // takes the place of the read-out picture that a label output brings

  QString WritetoIniString() const;
  bool ReadFromIniString(const QString &text); // false at a number that is none
};

using TGrafikFeldListe = QList<TGrafikFeld>; // in the order of drawing
