#pragma once
// Finds the native texts in C++ sources: the literals that stand where the type MLText is declared.
//
//     void AddMenuItem(const QString &name, const MLText &caption);   AddMenuItem("miKlassen", "Klassen");
//     struct TMenuDef { QString Name; MLText Caption; };              const TMenuDef Items[] = {{"miClubs", "Clubs"}};
//     MLText TKlassenForm::Title() const                              { return "Klassen"; }
//
// It knows no more of C++ than that takes.

#include "language/SourceTokens.h"

#include <QHash>

struct TNativeText {
  QString Text, File;
  int Line = 0;
  bool IsPart = false; // joined to others by "+", so that no translation can ever be found for it
};

class TNativeTexts
{
public:
  // All files first, then the texts of each.
  void Learn(const QList<TToken> &tokens);
  QList<TNativeText> Find(const QList<TToken> &tokens, const QString &fileName) const;

private:
  friend class TSourceWalk;

  // What a declared type means for the literals of its value.
  struct TUse {
    bool Native = false;
    QString Struct;      // one whose members are known
    bool IsList = false; // of such values
    bool IsKnown() const { return Native || !Struct.isEmpty(); }
  };
  struct TMember {
    QString Name;
    QList<TToken> Type;
  };

  void LearnStruct(const QList<TToken> &tokens, int start, const QString &name);
  void LearnFunctions(const QList<TToken> &tokens, bool lambdas = false);
  TUse UseOf(const QList<TToken> &type) const;
  TUse MemberUse(const QString &structName, int index) const;
  // What the function that is called here takes for each argument, by the overload that fits their first tokens best.
  QList<TUse> ParameterUses(const QString &function, const QList<TToken> &arguments) const;
  TUse FieldUse(const QString &name) const;

  QHash<QString, QList<TMember>> FStructs;
  QHash<QString, QList<TToken>> FListAliases;             // using TItems = QList<TItem>
  QHash<QString, QList<TToken>> FFields;                  // of classes and structs
  QHash<QString, QList<QList<QList<TToken>>>> FFunctions; // overloads, their parameters, the type of each
};
