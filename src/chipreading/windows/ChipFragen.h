#pragma once
// The questions about whose a read-out is. Cards may be stored while one of them is open. A failure shows its message
// and aborts.
//
//     const auto gezeigt = GetKennungen(ChipDB);
//     const TGewaehlt an = WaehleTeiln(this, FormEtappe);
//     if (an.IdNr > 0 && GibAuslesung(this, FormEtappe, gezeigt, idNr, an))
//       Refresh();

#include "chipreading/Lesung.h"
#include "chipreading/Zuordnung.h"

// A runner with his name, since his number may be somebody else's when something is stored for him.
struct TGewaehlt {
  int IdNr = -1; // cancelled
  QString Name;
};

// One of the stage's runners by his name or start number. Those who are most likely stand first.
TGewaehlt WaehleTeiln(QWidget *owner, int etappe, const MLText &titel = "Wem gehoert der Chip?",
                      const MLText &hinweis = {}, const QList<int> &zuerst = {});

// A runner without a read-out gets that of "von". For one who has one it asks whether to merge, to exchange or to leave
// it. Refuses when one of the two has another read-out than the window has shown. Answers what there is to tell about
// him, or nothing when nothing has changed.
std::optional<TLesung> GibAuslesung(QWidget *owner, int etappe, const QHash<int, TKennung> &gezeigt, int von,
                                    const TGewaehlt &an);

// A status belongs to him for whom it is set; only the user knows what it means for his team. To be asked before the
// entry in edit is posted, and followed in the batch of the post.
enum class TTeamFolge { Keine, HoertAuf, OhneIhn, WiederMitIhm };
TTeamFolge FrageNachTeam(QWidget *owner, const TTable &teiln, int neuerStatus, int etappe);
void FolgeTeam(TTeamFolge folge, TTable &teiln);

// Does a run count that was over before the event began? Only the user knows that a clock is wrong.
bool FrageObZaehlt(QWidget *owner, int etappe, const TLesung &lesung);
// The question of a card that lies with a reserve entry. The answer is that of GibAuslesung. With "istAnderer" the user
// may also say that its owner has lent it to somebody else.
std::optional<TLesung> FrageNachLaeufer(QWidget *owner, int etappe, const TLesung &lesung, bool *istAnderer = nullptr);
// The same where nobody has to be entered: the reserve entry becomes his, unless he is one of those who are entered and
// still out. The dialog begins with the given values and leaves the chosen ones there.
std::optional<TLesung> FrageNachAnmeldung(QWidget *owner, int etappe, const TLesung &lesung, TAnmeldung &anmeldung);
