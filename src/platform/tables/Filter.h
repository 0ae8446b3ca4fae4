#pragma once
// The filter texts of the program:
//     KatNr=5 | TeamIdNr= -5 | MldKen1=true | ClubNr<>Null | DBIdNr='A17' | TeamIdNr is not NULL | Boardnumber=
//     (KatNr=5) and ((ClubNr=3) OR (ClubNr=0))
// Words in any case. Null equals only Null and differs from every value; a comparison without a value has no records.

#include "platform/tables/Store.h"
#include "platform/tables/Table.h"

class TFilter
{
public:
  TFilter() = default;
  TFilter(TStore &store, const QString &text, const QList<TFilterTerm> &terms); // EDatabaseError for a faulty text
  bool IsEmpty() const { return FRoot.Parts.empty(); }
  bool Passes(const TCell *cells) const { return Passes(FRoot, cells); }

  // A comparison that each record passes, for the choice of an index.
  struct TEquality {
    int Field;
    TCell Value;
  };
  const std::vector<TEquality> &Equalities() const { return FEqualities; }

private:
  friend class TFilterParser;
  enum class TKind { All, Any, Equal, Differs, Below, AtMost, Above, AtLeast, Never };
  struct TNode {
    TKind Kind = TKind::All;
    std::vector<TNode> Parts; // of All and Any
    int Field = -1;
    TFieldType Type = TFieldType::Int32;
    TCell Value;
  };
  static bool Passes(const TNode &node, const TCell *cells);
  static TNode Compare(TStore &store, const QString &field, const QString &op, const QVariant &value);
  void FindEqualities(const TNode &node);

  TNode FRoot;
  std::vector<TEquality> FEqualities;
};
