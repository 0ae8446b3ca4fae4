#pragma once
// The questions about whose a read-out is. Cards may be stored while one of them is open. A failure shows its message
// and aborts.
//
//     if (const int an = WaehleTeiln(this, FormEtappe); an > 0 && GibAuslesung(this, FormEtappe, idNr, an))
//       Refresh();

#include "chipreading/Lesung.h"
#include "chipreading/Zuordnung.h"

// One of the stage's runners by his name or start number; -1 = cancelled. Those who are most likely stand first.
int WaehleTeiln(QWidget *owner, int etappe, const MLText &titel = "Wem gehoert der Chip?", const MLText &hinweis = {},
                const QList<int> &zuerst = {});

// A runner without a read-out gets that of "von". For one who has one it asks whether to merge, to exchange or to leave
// it. Answers what there is to tell about him, or nothing when nothing has changed.
std::optional<TLesung> GibAuslesung(QWidget *owner, int etappe, int von, int an);

// A status belongs to him for whom it is set; only the user knows what it means for his team. To be asked before the
// entry in edit is posted, and followed in the batch of the post.
enum class TTeamFolge { Keine, HoertAuf, OhneIhn };
TTeamFolge FrageNachTeam(QWidget *owner, const TTable &teiln, int neuerStatus, int etappe);
void FolgeTeam(TTeamFolge folge, TTable &teiln);

// The question of a card that lies with a reserve entry. The answer is that of GibAuslesung. With "istAnderer" the user
// may also say that its owner has lent it to somebody else.
std::optional<TLesung> FrageNachLaeufer(QWidget *owner, int etappe, const TLesung &lesung, bool *istAnderer = nullptr);
// The same where nobody has to be entered: the reserve entry becomes his, unless he is one of those who are entered and
// still out. The dialog begins with the given values and leaves the chosen ones there.
std::optional<TLesung> FrageNachAnmeldung(QWidget *owner, int etappe, const TLesung &lesung, TAnmeldung &anmeldung);
